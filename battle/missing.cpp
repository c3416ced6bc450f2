// Stand-ins for what is being written: each ends the program. Real definitions take their place by themselves.

asm(".weak _Z22BossHPIncreaseReaction4Nodeb\n_Z22BossHPIncreaseReaction4Nodeb:\n ud2");   // BossHPIncreaseReaction(Node, bool)
asm(".weak _ZN11GameManager14ReceiveDataTCPESt17basic_string_viewIcSt11char_traitsIcEE\n_ZN11GameManager14ReceiveDataTCPESt17basic_string_viewIcSt11char_traitsIcEE:\n ud2");   // GameManager::ReceiveDataTCP(std::basic_string_view<char, std::char_traits<char> 
asm(".weak _ZN13ProcessButton27ShowIdleMonsterRewardEffectE4Node\n_ZN13ProcessButton27ShowIdleMonsterRewardEffectE4Node:\n ud2");   // ProcessButton::ShowIdleMonsterRewardEffect(Node)
asm(".weak _ZN14missilemanager5closeEv\n_ZN14missilemanager5closeEv:\n ud2");   // missilemanager::close()
asm(".weak _ZN15CollisionObject4initEbilbii\n_ZN15CollisionObject4initEbilbii:\n ud2");   // CollisionObject::init(bool, int, long, bool, int, int)
asm(".weak _ZN17ObjectPoolManager14AddMonsterListEb3RefI7MonsterE\n_ZN17ObjectPoolManager14AddMonsterListEb3RefI7MonsterE:\n ud2");   // ObjectPoolManager::AddMonsterList(bool, Ref<Monster>)
asm(".weak _ZN17ObjectPoolManager14SetActiveCheckE4Nodeb\n_ZN17ObjectPoolManager14SetActiveCheckE4Nodeb:\n ud2");   // ObjectPoolManager::SetActiveCheck(Node, bool)
asm(".weak _ZN17ObjectPoolManager16ClearMonsterPoolEv\n_ZN17ObjectPoolManager16ClearMonsterPoolEv:\n ud2");   // ObjectPoolManager::ClearMonsterPool()
asm(".weak _ZN17ObjectPoolManager16GetMonsterPrefabEbib\n_ZN17ObjectPoolManager16GetMonsterPrefabEbib:\n ud2");   // ObjectPoolManager::GetMonsterPrefab(bool, int, bool)
asm(".weak _ZN17ObjectPoolManager17DeleteMonsterListEb3RefI7MonsterE\n_ZN17ObjectPoolManager17DeleteMonsterListEb3RefI7MonsterE:\n ud2");   // ObjectPoolManager::DeleteMonsterList(bool, Ref<Monster>)
asm(".weak _ZN17ObjectPoolManager9GetPrefabESt17basic_string_viewIcSt11char_traitsIcEE4Nodeib\n_ZN17ObjectPoolManager9GetPrefabESt17basic_string_viewIcSt11char_traitsIcEE4Nodeib:\n ud2");   // ObjectPoolManager::GetPrefab(std::basic_string_view<char, std::char_traits<char>
asm(".weak _ZN17ObjectPoolManager9GetPrefabESt17basic_string_viewIcSt11char_traitsIcEE4Vec2ibb\n_ZN17ObjectPoolManager9GetPrefabESt17basic_string_viewIcSt11char_traitsIcEE4Vec2ibb:\n ud2");   // ObjectPoolManager::GetPrefab(std::basic_string_view<char, std::char_traits<char>
asm(".weak _ZN19SpecialSkillManager23OnFreeSpecialSkillReadyEbb\n_ZN19SpecialSkillManager23OnFreeSpecialSkillReadyEbb:\n ud2");   // SpecialSkillManager::OnFreeSpecialSkillReady(bool, bool)
asm(".weak _ZN19SpecialSkillManager25FireSpecialSkillCoroutineEbi\n_ZN19SpecialSkillManager25FireSpecialSkillCoroutineEbi:\n ud2");   // SpecialSkillManager::FireSpecialSkillCoroutine(bool, int)
asm(".weak _ZN19SpecialSkillManager33SpecialSkillStackCountUpCoroutineEbi4Vec2ifb\n_ZN19SpecialSkillManager33SpecialSkillStackCountUpCoroutineEbi4Vec2ifb:\n ud2");   // SpecialSkillManager::SpecialSkillStackCountUpCoroutine(bool, int, Vec2, int, flo
asm(".weak _ZN19SpecialSkillManager7releaseEv\n_ZN19SpecialSkillManager7releaseEv:\n ud2");   // SpecialSkillManager::release()
asm(".weak _ZN7Monster12Skill_UpdateEv\n_ZN7Monster12Skill_UpdateEv:\n ud2");   // Monster::Skill_Update()
asm(".weak _ZN7Monster16BossCastleAttackEv\n_ZN7Monster16BossCastleAttackEv:\n ud2");   // Monster::BossCastleAttack()
asm(".weak _ZN7Monster8endSkillEv\n_ZN7Monster8endSkillEv:\n ud2");   // Monster::endSkill()
asm(".weak _ZN8tutorial5holdsEv\n_ZN8tutorial5holdsEv:\n ud2");   // tutorial::holds()
asm(".weak _ZN8tutorial6mergedER9CharacterRi\n_ZN8tutorial6mergedER9CharacterRi:\n ud2");   // tutorial::merged(Character&, int&)
asm(".weak _ZN8tutorial8lifeLostEv\n_ZN8tutorial8lifeLostEv:\n ud2");   // tutorial::lifeLost()
asm(".weak _ZN8tutorial8mayMergeEi\n_ZN8tutorial8mayMergeEi:\n ud2");   // tutorial::mayMerge(int)
asm(".weak _ZN9Character10lateUpdateEv\n_ZN9Character10lateUpdateEv:\n ud2");   // Character::lateUpdate()
asm(".weak _ZN9Character11checkBalrogEv\n_ZN9Character11checkBalrogEv:\n ud2");   // Character::checkBalrog()
asm(".weak _ZN9Character11checkarchonEv\n_ZN9Character11checkarchonEv:\n ud2");   // Character::checkarchon()
asm(".weak _ZN9Character13checkTungguriEv\n_ZN9Character13checkTungguriEv:\n ud2");   // Character::checkTungguri()
asm(".weak _ZN9Character13siroBuffCheckEv\n_ZN9Character13siroBuffCheckEv:\n ud2");   // Character::siroBuffCheck()
asm(".weak _ZN9Character14checkGodsTearsEv\n_ZN9Character14checkGodsTearsEv:\n ud2");   // Character::checkGodsTears()
asm(".weak _ZN9Character15actionbuffCheckEb\n_ZN9Character15actionbuffCheckEb:\n ud2");   // Character::actionbuffCheck(bool)
asm(".weak _ZN9Character16ResetAttackSpeedEv\n_ZN9Character16ResetAttackSpeedEv:\n ud2");   // Character::ResetAttackSpeed()
asm(".weak _ZN9Character19CharacterTransCheckEi\n_ZN9Character19CharacterTransCheckEi:\n ud2");   // Character::CharacterTransCheck(int)
asm(".weak _ZN9Character19actionbuffcheck4bayEi\n_ZN9Character19actionbuffcheck4bayEi:\n ud2");   // Character::actionbuffcheck4bay(int)
asm(".weak _ZN9Character6onAwayEb\n_ZN9Character6onAwayEb:\n ud2");   // Character::onAway(bool)
asm(".weak _ZN9Character6updateEv\n_ZN9Character6updateEv:\n ud2");   // Character::update()
asm(".data\n.weak _ZTI15CollisionObject\n.balign 8\n_ZTI15CollisionObject:\n.zero 512\n.text");   // typeinfo for CollisionObject
asm(".data\n.weak _ZTV15CollisionObject\n.balign 8\n_ZTV15CollisionObject:\n.zero 512\n.text");   // vtable for CollisionObject
