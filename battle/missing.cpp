// Stand-ins for what is being written: each ends the program. Real definitions take their place by themselves.

asm(".weak _ZN11GameManager17OpenDiceInfoPopupESt17basic_string_viewIcSt11char_traitsIcEER9Characterf\n_ZN11GameManager17OpenDiceInfoPopupESt17basic_string_viewIcSt11char_traitsIcEER9Characterf:\n ud2");   // GameManager::OpenDiceInfoPopup(std::basic_string_view<char, std::char_traits<cha
asm(".weak _ZN11GameManager18CloseDiceInfoPopupEv\n_ZN11GameManager18CloseDiceInfoPopupEv:\n ud2");   // GameManager::CloseDiceInfoPopup()
asm(".weak _ZN11GameManager8DiceFXOnE4Nodeii\n_ZN11GameManager8DiceFXOnE4Nodeii:\n ud2");   // GameManager::DiceFXOn(Node, int, int)
asm(".weak _ZN12SoundManager15PlayDoubleVoiceE9SoundType\n_ZN12SoundManager15PlayDoubleVoiceE9SoundType:\n ud2");   // SoundManager::PlayDoubleVoice(SoundType)
asm(".weak _ZN12SoundManager18ClearAudioClipPoolEv\n_ZN12SoundManager18ClearAudioClipPoolEv:\n ud2");   // SoundManager::ClearAudioClipPool()
asm(".weak _ZN12SoundManager19PlaySoundStartPointE9SoundTypef\n_ZN12SoundManager19PlaySoundStartPointE9SoundTypef:\n ud2");   // SoundManager::PlaySoundStartPoint(SoundType, float)
asm(".weak _ZN12SoundManager23BGMFadeInOutSoundChangeE9SoundTypef\n_ZN12SoundManager23BGMFadeInOutSoundChangeE9SoundTypef:\n ud2");   // SoundManager::BGMFadeInOutSoundChange(SoundType, float)
asm(".weak _ZN12SoundManager4PlayE9SoundType\n_ZN12SoundManager4PlayE9SoundType:\n ud2");   // SoundManager::Play(SoundType)
asm(".weak _ZN13ProcessButton13getCastleBuffESt17basic_string_viewIcSt11char_traitsIcEEi\n_ZN13ProcessButton13getCastleBuffESt17basic_string_viewIcSt11char_traitsIcEEi:\n ud2");   // ProcessButton::getCastleBuff(std::basic_string_view<char, std::char_traits<char>
asm(".weak _ZN13ProcessButton25GetGuardianAddAbilityStatEii\n_ZN13ProcessButton25GetGuardianAddAbilityStatEii:\n ud2");   // ProcessButton::GetGuardianAddAbilityStat(int, int)
asm(".weak _ZN13ProcessButton27ShowIdleMonsterRewardEffectE4Node\n_ZN13ProcessButton27ShowIdleMonsterRewardEffectE4Node:\n ud2");   // ProcessButton::ShowIdleMonsterRewardEffect(Node)
asm(".weak _ZN8tutorial5holdsEv\n_ZN8tutorial5holdsEv:\n ud2");   // tutorial::holds()
asm(".weak _ZN8tutorial6mergedER9CharacterRi\n_ZN8tutorial6mergedER9CharacterRi:\n ud2");   // tutorial::merged(Character&, int&)
asm(".weak _ZN8tutorial8lifeLostEv\n_ZN8tutorial8lifeLostEv:\n ud2");   // tutorial::lifeLost()
asm(".weak _ZN8tutorial8mayMergeEi\n_ZN8tutorial8mayMergeEi:\n ud2");   // tutorial::mayMerge(int)
asm(".data\n.weak _ZTIv\n.balign 8\n_ZTIv:\n.zero 512\n.text");   // typeinfo for void
