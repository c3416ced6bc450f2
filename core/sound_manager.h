// Music, effects and voices by number.
#pragma once

// 1 to 29 music, 32 the click, 30 to 199 effects, 200 to 999 voices, 1000 to 1999 the second set of voices.
enum class SoundType {
  None, BGM_Title, BGM_Lobby, BGM_Battle, BGM_Medusa, BGM_Knight, BGM_Beholder, BGM_Magician,
  BGM_Minotaur, BGM_Carrol, BGM_Max = 30, SE_FromTitleToLobby, SE_ButtonClick, SE_Reward,
  SE_ItemEvolution, Buttion01, Buttion02, Buttion03, Buttion04, SE_GageUping, SE_RewardItem,
  SE_RewardAllItem, SE_Coin, Button10, Button11, Button12, Button13, Button14, Button15,
  SE_Dice_CrimyChange, SE_Dice_DarkCrimyChange, SE_MineBoom, SE_Siren, DeckUpgrade, DeckChange,
  CollectionClick, Coin_Spread, Coin_Gether, Dia_Spread, Dia_Gether, Deck_CastleBuff_Sound,
  Click_Button_GrandCastle, Click_Button_GreatHall, Class_Up, Class_Down, Battle_Start,
  Battle_Boss_Respawn, Battle_Special_Charge, Battle_Dice_Combine, Battle_Minion_Die, Battle_Boss_Drop,
  Battle_Win, Battle_Lose, Battle_RuneSetting, Battle_RuneEquip, Battle_HeartBreak, Battle_PowerUp,
  DiceSetting_Critical, SE_BoxDrop, SE_BoxOpen, SE_CombatPower, SE_NormalGhach, SE_LegendGhach,
  SE_FirstCoopBoxDrop, SE_GuildJoin, SE_StageOpen, SE_TrophyGain, Battle_SpecialSkill_KeyDown,
  SE_LockOpen, Battle_Reward_WinStreak, SE_TrophyGain_Gether, SE_Rune_LevelUp, SE_Rune_Failed,
  SE_Rune_Success, SE_GetRoyalPass, SE_GetKeyInQuest, SE_BattleRewardOpen, SE_Character_Spwan,
  SE_CastleUpgrade, SE_NextAct_Page, BossSelect, BeholderSummons, BeholderLaser, BeholderCasting,
  MedusaStoneWall, MedusaFlash, MinotaurQuake, MagicianMeteor, MagicianHealing, MagicianPuri, KnightDash,
  KnightSword, Shot_Normal = 120, Shot_Blizzard, Shot_Chain, Shot_Coin, Shot_Electricity, Shot_Fire01,
  Shot_Fire02, Shot_Gun, Shot_Ice, Shot_Lazer, Shot_Missile, Shot_Mushroom, Shot_Poison, Shot_Sniper,
  Shot_Splat, Shot_Stone, Shot_Sword01, Shot_Sword02, Shot_Thingun, Shot_Trump, Shot_Wind01, Shot_Wind02,
  Shot_Wind03, Shot_Wind04, Set_Chain, Set_Mine, Set_Mushroom, Set_Sword, Buff_Elfspeed_Up,
  Buff_Exp_Sp_Charge, Chain_Electricity, Set_ThornAttack, SE_Mythghacha, SE_DirectKill, SE_Bomber,
  SE_MasteryClick, SE_HeroGhach, Battle_RuneSetting2, SE_HeroGhachOne, SE_HeroGhachTen,
  SE_HeroGhach_CapsuleClick, SE_HeroGhachOneGet, SE_SiroAttack, Temp3, SE_Max = 200, Voice_ShowUp_Medusa,
  Voice_ShowUp_Knight, Voice_ShowUp_Beholder, Voice_ShowUp_Magician, Voice_ShowUp_Minotaur,
  Voice_Die_Medusa, Voice_Die_Knight, Voice_Die_Beholder, Voice_Die_Magician, Voice_Die_Minotaur,
  Voice_Skill_Medusa1, Voice_Skill_Medusa2, Voice_Skill_Medusa3, Voice_Skill_Medusa4, Voice_Skill_Medusa5,
  Voice_Skill_Knight1, Voice_Skill_Knight2, Voice_Skill_Knight3, Voice_Skill_Knight4, Voice_Skill_Knight5,
  Voice_Skill_Beholder1, Voice_Skill_Beholder2, Voice_Skill_Beholder3, Voice_Skill_Beholder4,
  Voice_Skill_Beholder5, Voice_Skill_Magician1, Voice_Skill_Magician2, Voice_Skill_Magician3,
  Voice_Skill_Magician4, Voice_Skill_Magician5, Voice_Skill_Minotaur1, Voice_Skill_Minotaur2,
  Voice_Skill_Minotaur3, Voice_Skill_Minotaur4, Voice_Skill_Minotaur5, Voice_Dice_Start = 300,
  Voice_firelizard, Voice_electric_eel, Voice_falcon, Voice_witch_toad, Voice_ice_troll,
  Voice_ancient_warrior, Voice_Eleven, Voice_Strainghdt, Voice_skunky, Voice_sp_supply,
  Voice_elf_commander, Voice_thorn_fairy, Voice_Kugullin, Voice_wargoods, Voice_praying_priest,
  Voice_mimic, Voice_elf_archer, Voice_reaper, Voice_portal, Voice_photo_cannon, Voice_doppelganger,
  Voice_spores, Voice_thor, Voice_bloody, Voice_leeds, Voice_Yamamoto, Voice_golem, Voice_Asic,
  Voice_dragon, Voice_Stunky, Voice_Spinks, Voice_Joker, Voice_holy_knight, Voice_hell_reaper,
  Voice_Maximus, Voice_ice_queen, Voice_space_matter, Voice_summoner, Voice_archon, Voice_assassin,
  Voice_ChainChunk, Voice_Anubis, Voice_devil_summoner, Voice_wind_spirit, Voice_ChaBaki, Voice_dark_elf,
  Voice_Kengi, Voice_gods_tears, Voice_ZhugeLiang, Voice_moti, Voice_Awake_dragon, Voice_Awake_stunky,
  Voice_Awake_spinks, Voice_Awake_joker, Voice_Awake_holy_knight, Voice_Awake_hell_reaper,
  Voice_Awake_Maximus, Voice_Awake_ice_queen, Voice_Awake_space_matter, Voice_Awake_summoner,
  Voice_Awake_archon, Voice_Awake_assassin, Voice_Awake_ChainChunk, Voice_Awake_Anubis,
  Voice_Awake_devil_summoner, Voice_Awake_wind_spirit, Voice_Awake_ChaBaki, Voice_Awake_dark_elf,
  Voice_Awake_Kengi, Voice_Awake_gods_tears, Voice_Awake_ZhugeLiang, Voice_Awake_moti, Voice_hella,
  Voice_balrog, Voice_screamHell, Voice_rete, Voice_Siro, Voice_Awake_Siro, Voice_SpecailSkill_Start =
  400, Voice_SpecailSkill_firelizard, Voice_SpecailSkill_electric_eel, Voice_SpecailSkill_falcon,
  Voice_SpecailSkill_witch_toad, Voice_SpecailSkill_ice_troll, Voice_SpecailSkill_ancient_warrior,
  Voice_SpecailSkill_Eleven, Voice_SpecailSkill_Strainghd, Voice_SpecailSkill_skunky,
  Voice_SpecailSkill_sp_supply, Voice_SpecailSkill_elf_commander, Voice_SpecailSkill_thorn_fairy,
  Voice_SpecailSkill_Kugullin, Voice_SpecailSkill_wargoods, Voice_SpecailSkill_praying_priest,
  Voice_SpecailSkill_mimic, Voice_SpecailSkill_elf_archer, Voice_SpecailSkill_reaper,
  Voice_SpecailSkill_portal, Voice_SpecailSkill_photo_cannon, Voice_SpecailSkill_doppelganger,
  Voice_SpecailSkill_spores, Voice_SpecailSkill_thor, Voice_SpecailSkill_bloody, Voice_SpecailSkill_leeds,
  Voice_SpecailSkill_Yamamoto, Voice_SpecailSkill_golem, Voice_SpecailSkill_Asic,
  Voice_SpecailSkill_dragon, Voice_SpecailSkill_Stunky, Voice_SpecailSkill_Spinks,
  Voice_SpecailSkill_Joker, Voice_SpecailSkill_holy_knight, Voice_SpecailSkill_hell_reaper,
  Voice_SpecailSkill_Maximus, Voice_SpecailSkill_ice_queen, Voice_SpecailSkill_space_matter,
  Voice_SpecailSkill_summoner, Voice_SpecailSkill_archon, Voice_SpecailSkill_assassin,
  Voice_SpecailSkill_ChainChunk, Voice_SpecailSkill_Anubis, Voice_SpecailSkill_devil_summoner,
  Voice_SpecailSkill_wind_spirit, Voice_SpecailSkill_ChaBaki, Voice_SpecailSkill_dark_elf,
  Voice_SpecailSkill_Kengi, Voice_SpecailSkill_gods_tears, Voice_SpecailSkill_ZhugeLiang,
  Voice_SpecailSkill_moti, Voice_Emoticon_Dragon = 500, Voice_Emoticon_Joker, Voice_Emoticon_Spinks,
  Voice_Emoticon_Thorn_fairy, Voice_Emoticon_Hamster, Voice_Emoticon_Nonono, Voice_Emoticon_Dameta,
  Voice_Emoticon_Button, Voice_Emoticon_End = 510, Voice_Max = 1000, GirlVoice_Start, GirlVoice_Max =
  2000, max,
};

namespace SoundManager {

void Play(SoundType type);                        // on the sources of its range; numbers without a sound are silent
inline void Play(int number) { Play(SoundType(number)); }
void Play(SoundType type, float delay);           // after so much game time
void PlayOnce(SoundType type);                    // an effect, unless it plays already
void PlayDoubleVoice(SoundType type);             // a voice that may overlap itself
void PlaySoundStartPoint(SoundType type, float startPoint);   // an effect from a second on
void BGMFadeInOutSoundChange(SoundType type, float speed = 0.1f);
void StopBGM();
void SetLobbySound();
void SetVolue_BGM(float volume);
void SetVolue_FX(float volume);
void ClearAudioClipPool();

// Sounds that are there before any download.
void PlayResourcesLoad(std::string_view path, float volume);
void PlayResourcesMusic(std::string_view path);

}  // namespace SoundManager
