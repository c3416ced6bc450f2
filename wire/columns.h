// The columns of the game's 78 tables, and the table of each. Game and server use these names to read cells.
#pragma once

#include "account.h"

namespace wire::columns {

// TABLE turns each entry of tables.def into one enumerator and ignores its rows, columns and kept
// values. The enumerators count from 0 in the order of that list, so moving an entry renumbers the
// tables between its old place and its new one. TABLE is undefined again afterwards, so that the
// list can be included elsewhere with another meaning.
enum class Table {
#define TABLE(name, rows, columns, kept) name,
#include "tables.def"
#undef TABLE
};

using wire::systemDataTemplateID_;  // the rows of SystemDataTemplate: the tunable values

// The enumerators count from 0, so each is the place of its column: id is 0, damage1 is 10, and
// max, after the last column, is 231, the number of columns. A new column must go in where it
// stands in the table, because it shifts all that follow. The four skill blocks are laid out alike
// with 30 columns each: a type, 20 values, then 9 for power-up and star grade. So skill1_type + 30
// is skill2_type: 61 + 30 = 91.
enum class diceTemplate_ {
  id, use, icon, name, name_key, classmin, classmax, grade, type, target, damage1, damage2, damage3,
  damage4, damage5, damage6, damage7, damage8, damage9, damage10, damage11, damage12, damage13, damage14,
  damage15, damage16, damage17, damage18, damage19, damage20, damage_powerupvalue, damage_stargradeUpType,
  damage_stargradeUpValue1, damage_stargradeUpValue2, damage_stargradeUpValue3, damage_stargradeUpValue4,
  damage_stargradeUpValue5, damage_stargradeUpValue6, damage_stargradeUpValue7, attackspeed1,
  attackspeed2, attackspeed3, attackspeed4, attackspeed5, attackspeed6, attackspeed7, attackspeed8,
  attackspeed9, attackspeed10, attackspeed11, attackspeed12, attackspeed13, attackspeed14, attackspeed15,
  attackspeed16, attackspeed17, attackspeed18, attackspeed19, attackspeed20, attackspeed_powerupvalue,
  attackspeed_stargradeUpValue, skill1_type, skill1_value1, skill1_value2, skill1_value3, skill1_value4,
  skill1_value5, skill1_value6, skill1_value7, skill1_value8, skill1_value9, skill1_value10,
  skill1_value11, skill1_value12, skill1_value13, skill1_value14, skill1_value15, skill1_value16,
  skill1_value17, skill1_value18, skill1_value19, skill1_value20, skill1_powerupvalue,
  skill1_stargradeUpType, skill1_stargradeUpValue1, skill1_stargradeUpValue2, skill1_stargradeUpValue3,
  skill1_stargradeUpValue4, skill1_stargradeUpValue5, skill1_stargradeUpValue6, skill1_stargradeUpValue7,
  skill2_type, skill2_value1, skill2_value2, skill2_value3, skill2_value4, skill2_value5, skill2_value6,
  skill2_value7, skill2_value8, skill2_value9, skill2_value10, skill2_value11, skill2_value12,
  skill2_value13, skill2_value14, skill2_value15, skill2_value16, skill2_value17, skill2_value18,
  skill2_value19, skill2_value20, skill2_powerupvalue, skill2_stargradeUpType, skill2_stargradeUpValue1,
  skill2_stargradeUpValue2, skill2_stargradeUpValue3, skill2_stargradeUpValue4, skill2_stargradeUpValue5,
  skill2_stargradeUpValue6, skill2_stargradeUpValue7, skill3_type, skill3_value1, skill3_value2,
  skill3_value3, skill3_value4, skill3_value5, skill3_value6, skill3_value7, skill3_value8, skill3_value9,
  skill3_value10, skill3_value11, skill3_value12, skill3_value13, skill3_value14, skill3_value15,
  skill3_value16, skill3_value17, skill3_value18, skill3_value19, skill3_value20, skill3_powerupvalue,
  skill3_stargradeUpType, skill3_stargradeUpValue1, skill3_stargradeUpValue2, skill3_stargradeUpValue3,
  skill3_stargradeUpValue4, skill3_stargradeUpValue5, skill3_stargradeUpValue6, skill3_stargradeUpValue7,
  skill4_type, skill4_value1, skill4_value2, skill4_value3, skill4_value4, skill4_value5, skill4_value6,
  skill4_value7, skill4_value8, skill4_value9, skill4_value10, skill4_value11, skill4_value12,
  skill4_value13, skill4_value14, skill4_value15, skill4_value16, skill4_value17, skill4_value18,
  skill4_value19, skill4_value20, skill4_powerupvalue, skill4_stargradeUpType, skill4_stargradeUpValue1,
  skill4_stargradeUpValue2, skill4_stargradeUpValue3, skill4_stargradeUpValue4, skill4_stargradeUpValue5,
  skill4_stargradeUpValue6, skill4_stargradeUpValue7, condition_type, desc, skill_desc, effect_damage_RGB,
  action_fx, fx, missileprefabname, missilespeed, rate, SpecialSkill_action_fx, SpecialSkill_Exp,
  SpecialSkill_projectile, tribe, Sound_FX01, Sound_FX02, Sound_FX03, SpecailSkill_Desc,
  SpecialSkillDamage, SpecialSkillDamage_ClassupValue, SpecailSkill_Type01, SpecailSkill_Value01,
  SpecailSkill_Type02, SpecailSkill_Value02, SpecailSkill_Type03, SpecailSkill_Value03, SpecialSkillExp,
  DpsLever1, DpsLever2, DpsLever3, DpsLever4, DpsLever5, DpsLever6, DpsLever7, DpsLever8, DpsLever9,
  DpsLever10, DpsLever11, DpsLever12, DpsLever13, DpsLever14, DpsLever15, DpsLever16, DpsLever17,
  DpsLever18, DpsLever19, DpsLever20, Awake, AiType, SkinIndex, SkinUse, max,
};

// Max_SP, at 26, is a column like the others, while max, at 46, only marks the end. id and
// MonsterID are two separate columns, so a lookup has to compare the one that its number came
// from.
enum class monsterTemplate_ {
  id, MonsterID, MonsterGroup, icon, type, name, name_key, HPRatio, speed, IceSlowMax, TotalSlowMax,
  HumanDamageMin, HumanDamageMax, UnHumanDamageMin, UnHumanDamageMax, DieImmunP, HpRaioImmun,
  DefensiveDecreaseImmun, MoveSpeedImmun, PositionChangeImmun, InstallImmun, PoisonImmun, ParalysisImmun,
  Default_DropSP, SP_Interval_Wave, Wave_Increase_SP, Max_SP, Spawn_Interval_Second,
  NextSpawnDecreaseTime, MaxNextSpawnDecreaseTime, SpawnWave, Spawn_Increase_HP, HpUpWave, HpUpXWave,
  AfterFiftyWaveBossSpawn, NextSpawnXHP, fx_casting, fx_skill, SkillStartDelayTime, Cooldown, castingTime,
  Actiontime, SkillCountMax1, SkillCountMax2, SkillCountMax3, HPBar, max,
};

enum class monsterGeneratorTemplate_ {
  id, Mode, WaveValue, DefaultWaveTime, DecreaseWaveTime, MaxDecreaseWaveTime, MonsterGroupId,
  StartSpawnMonsterID, StartSpawnMonsterTime, DefaultHp, Next_Wave_Increase_HP,
  WaveSpawnGeneralMonsterCount, max,
};

enum class upgradeCostTemplate_ {
  id, Grade, DiceClass, UpgradeGoldCost, UpgradeDiceCost, max,
};

// These are the columns, while systemDataTemplateID_ names the rows; reading a tunable value takes
// one of each. value1 to value6 have the places 2 to 7, so value1 + n reaches them for n from 0 to
// 5.
enum class systemDataTemplate_ {
  id, desc, value1, value2, value3, value4, value5, value6, max,
};

enum class criDmg_by_upgradeTemplate_ {
  id, Increase_criDmg, max,
};

enum class UserClassDataTemplate_ {
  id, NeedNextTrophy, addvipTrophy, mentalBox, cardBox, land, below, sky, max,
};

enum class DailyQuestRewardTemplate_ {
  id, Title, Title_key, Desc, MaxCount, GoldReward, CrystalReward, CardReward, dailyPoint, group,
  playType, needvalue, max,
};

enum class GoodsInfoTemplate_ {
  id, goodsid, icon, texture, type, value, value2, name, name_key, linkintdata, trophyRewardIcon,
  trophyRewardIconInLobby, eventtype, inventype, descKey, sortOrder, group, useType, max,
};

// This enum has no tableOf entry below, so it does not convert to a Column and has no operator+. A
// place has to be taken with a cast: key is 0 and the languages are 1 to 3. The end is spelled Max
// here, max in many other enums and MAX in CapsuleGacha_, so a template cannot rely on one name
// for it.
enum class StringTable_ {
  key, korean, english, japanese, Max,
};

enum class soundtemplate_ {
  index, type, folder, filename, desc, max,
};

// A price and its origin price are 4 columns apart in both pairs: price and originprice at 4 and
// 8, price2 and originprice2 at 5 and 9.
enum class billingTemplate_ {
  id, type, name, name_key, price, price2, rewardType, rewardValue, originprice, originprice2, temp1,
  binarybilling, temp2, valueper, background, MaxBuyCount, desckey, uniqueRewardtype, uniqueRewardvalue,
  chargePoint, buytype, max,
};

// The four values and their four rates have the same order, so normalValue + 4 is normalrate, 9 +
// 4 = 13, and likewise for the other three grades. The three rune blocks have 5 columns each,
// which makes the third type runetype1 + 2 * 5: 19 + 10 = 29, runetype3. Inserting a column inside
// one block only would break both steps.
enum class boxTemplate_ {
  id, icon, name, name_key, isAddGrade, gold, dia, goldrate, diarate, normalValue, rareValue, uniqueValue,
  legendValue, normalrate, rarerate, uniquerate, legendrate, fixedDice, isBigRune1, runetype1, runegrade1,
  runevalue1, fixedrune1, isBigRune2, runetype2, runegrade2, runevalue2, fixedrune2, isBigRune3,
  runetype3, runegrade3, runevalue3, fixedrune3, compose, meterial, effectX, effectY, trophyRewardIcon,
  firstsale, saleMin, secondconstantsale, skinnormalValue, skinrareValue, skinuniqueValue,
  skinlegendValue, fixedskin, temp1, max,
};

enum class randomStoreTemplate_ {
  id, rewardtype, rewardvalue, countmin, countmax, priceType, priceValue, isMultpleByValue, rate, group,
  needGrade, max,
};

enum class StoreTemplate_ {
  id, tab, UIType, linkindex, isUseData, linkTemplate, prefebs, pricetype, pricevalue, saleint,
  salestring, max,
};

enum class StoreTabTemplate_ {
  id, tab, prefab, tabName, tabName_key, BG, NameBg, getprefab, max,
};

// The vip reward stands 2 columns after the plain one, type for type and value for value:
// rewardtype is 3 and vipRewardType is 5.
enum class trophyReward_ {
  id, isVip, Score, rewardtype, rewardvalue, vipRewardType, vipRewardValue, act, page, iconinfo, group,
  max,
};

enum class guildlevel_ {
  index, needguildpoint, attendance, memberMax, max,
};

enum class guildstore_ {
  Index, name, name_key, pricetype, pricevalue, rewardtype, rewardvalue, MaxCount, LimitGuildLevel, max,
};

enum class dailyQusetGageRewardTemplate_ {
  id, requiredPoint, requiredVIP, gold, dia, card, max,
};

enum class RuneTemplate_ {
  Index, Name, Name_key, Type1, Type2, Grade, Attack, Critical, Speed, Icon, Desc, rate, Compare, power,
  max,
};

enum class RuneComposeTemaplate_ {
  Index, Grade, NeedComposeStone, NeedGold, AddGold, Rate, AddRuneRate, AddComposeStoneRate, type, max,
};

enum class emoticon_ {
  id, icon, name, soundIndex, desc, isAnim, max,
};

enum class HallofFameTemplate_ {
  index, type, grade, need, goldReward, diaReward, rewardcount, desc, max,
};

enum class guildemblem_ {
  Index, icon, pricetype, pricevalue, max,
};

// Rewards are pairs of rt and rv, so the place of the nth rt is 2 + 2 * (n - 1): the sixth is at
// 12, its rv at 13. With no tableOf entry below, this enum neither converts to a Column nor has
// operator+; such steps need casts to int and back.
enum class totalwarReward_ {
  index, wave, rt1, rv1, rt2, rv2, rt3, rv3, rt4, rv4, rt5, rv5, rt6, rv6, max,
};

// The star columns follow one another from 2, so OneStarExp + (stars - 1) finds the right one: for
// 4 stars 2 + 3 = 5, FourStarExp. Zero stars would give SpecialSkillNeedExp, which is a different
// kind of column.
enum class SpecialSkillExpTemplate_ {
  Index, SpecialSkillNeedExp, OneStarExp, TwoStarExp, ThreeStarExp, FourStarExp, FiveStarExp, SixStarExp,
  Max,
};

// Two numbered groups touch here: three LastHPRGB columns at 3 to 5, then fifteen HPBarRGB columns
// at 6 to 20. A step of 3 from LastHPRGB1 already lands on HPBarRGB1, so an index into either
// group has to stay within that group's own size.
enum class MonsterHPBarTemaplate_ {
  Index, HPBarSeparate, HPBarCount, LastHPRGB1, LastHPRGB2, LastHPRGB3, HPBarRGB1, HPBarRGB2, HPBarRGB3,
  HPBarRGB4, HPBarRGB5, HPBarRGB6, HPBarRGB7, HPBarRGB8, HPBarRGB9, HPBarRGB10, HPBarRGB11, HPBarRGB12,
  HPBarRGB13, HPBarRGB14, HPBarRGB15, Max,
};

// Each BuffValue has its BuffLvAddValue 3 columns later: for the second buff value, 4 + 3 = 7,
// BuffLvAddValue2.
enum class BigRuneBuffTypeTemplate_ {
  Index, BuffType, BuffGrade, BuffValue1, BuffValue2, BuffValue3, BuffLvAddValue1, BuffLvAddValue2,
  BuffLvAddValue3, desc, Max,
};

enum class GoldStoreTemplate_ {
  Index, name, name_key, pricetype, pricevalue, rewardtype, rewardvalue, buytype, maxbuy, classlimit, max,
};

enum class BigRuneTemplate_ {
  Index, Name, Name_key, Type, Grade, BuffType1, BuffType2, BuffType3, Icon, Desc, Rate, power, max,
};

enum class BigRuneEnhanceTemaplate_ {
  Index, Grade, Level, NeedGold, Rate, max,
};

enum class MissionStoreTemplate_ {
  index, selltype, name, missiontype, linkdata, missionvalue, rewardtype, rewardvalue, checkLast,
  checkQuest, max,
};

enum class EventQuestTemplate_ {
  id, eventtype, questtype, questvalue, needvalue, day, group, rewardtype, rewardvalue, desc,
  LinkRankingIndex, max,
};

enum class EventRankingTemplate_ {
  id, type, Title, Title_Key, Dsec, Resource_Path, StartDay, EndDay, RewardDay, QuestGroup, isGroup,
  banner, max,
};

// The ten rewards are pairs from place 4 on, so the nth type is rt1 + 2 * (n - 1) and its value is
// the next column. For the seventh, 4 + 12 = 16 is rt7 and 17 is rv7.
enum class EventRankingRewardTemplate_ {
  id, type, StartRank, EndRank, rt1, rv1, rt2, rv2, rt3, rv3, rt4, rv4, rt5, rv5, rt6, rv6, rt7, rv7, rt8,
  rv8, rt9, rv9, rt10, rv10, max,
};

enum class CastleEnchant_ {
  id, castletype, grade, materialtype, materialvalue, bufftype, buffvalue, isMax, sprite, max,
};

enum class CombatPowerRewardTemplate_ {
  Index, CombatPower, RewardType, RewardValue, NameKey, max,
};

enum class castleBuff_ {
  index, bufftype, wave, desc, max,
};

enum class runeDecomposition_ {
  Index, grade, needGold, type, rateindex, max,
};

enum class castleGold_ {
  index, castleLv, greatHallLv, addper, max,
};

enum class GuideQuest_ {
  index, type, questtype, questvalue, rewardtype, rewardvalue, desc, needvalue, max,
};

// Rewards are triples here, not pairs: rt, rv and rc. The step is therefore 3, and the fourth
// begins at rt1 + 9, 1 + 9 = 10. Code written for the tables of pairs would read the wrong cells.
enum class CompletePackage_ {
  index, rt1, rv1, rc1, rt2, rv2, rc2, rt3, rv3, rc3, rt4, rv4, rc4, rt5, rv5, rc5, rt6, rv6, rc6, desc,
  subdesc, maindesc, combi, temp1, max,
};

enum class WaveBalance_ {
  index, MonsterSpawnDelayTime, Max,
};

enum class AI_MatchingBalance_ {
  index, UserClass, AI_MatchItv, AI_MatchPenalty, LoseStreakCount, LosePenalty, AI_Level, max,
};

enum class SpawnOnRuneCorrect_ {
  index, probability, max,
};

enum class UserAutoSetting_ {
  index, DefaultDelayTime, FirstSummonCount, FastSummonCount, FastSummonCount_Delay, Summon_Delay,
  Combine_Delay, PowUp_Delay, TotalDealyTimeRatio, JokerAIOn, WaitingActionMode, Max,
};

enum class AddRewardTeamBattle_ {
  Index, BuffHeroCount, AddRewardValue, max,
};

enum class AccumulateBilling_ {
  index, needbilling1, needbilling2, temp1, temp2, temp3, max,
};

enum class AwakeHeroTemplate_ {
  Index, OriginIndex, TargetIndex, CostType, CostValue, max,
};

enum class GuardianTemplate_ {
  index, name, icon, type, grade, target, damage, attackSpeed, critical, effect_damage_RGB, action_fx,
  effect_fx, missilePrefab, missileSpeed, specialSkill_action_fx, specialSKill_exp,
  specialSkill_projectile, sound_fx01, sound_fx02, sound_fx03, buyType, buyPrice, max,
};

// The first material has no number in its name, but it still pairs up with the second:
// materialType + 2 is materialType2, 5 + 2 = 7, and the same step leads from materialValue to
// materialValue2.
enum class GuardianEnchant_ {
  index, guardianIndex, equipType, startLevel, endLevel, materialType, materialValue, materialType2,
  materialValue2, lvUpDamage, lvUpAttackSpeed, lvUpCritical, evolution, temp1, max,
};

enum class PunitiveWarReward_ {
  index, Stage, rt1, rv1, rt2, rv2, rt3, rv3, max,
};

// Several names recur from monsterTemplate_ at other places: Cooldown is 10 here and 39 there. As
// the enums are scoped, one cannot stand in for the other without a cast.
enum class PunitiveWarMonster_ {
  index, MonsterID, icon, name, MonsterType, DefaultHP, DefaultSpeed, fx_casting, fx_skill,
  BossSkillStartDelayTime, Cooldown, castingTime, ActionTime, SkillCountMax1, SkillCountMax2,
  SkillCountMax3, HPBar, max,
};

enum class PunitiveWarStage_ {
  index, Stage, StageTime, SpawnMonsterID, SpawnMonsterCount, HP, Speed, StartSpawnTime,
  SpawnIntervalSecond, max,
};

// The three materials are pairs of Id and Lv from place 3 on, so materialHero1Id + 2 * 2 is
// materialHero3Id: 3 + 4 = 7.
enum class HiddenHeroCondition_ {
  id, hiddenHero, displayIndex, materialHero1Id, materialHero1Lv, materialHero2Id, materialHero2Lv,
  materialHero3Id, materialHero3Lv, basecontract, maxcontract, use, max,
};

// The ten rewards are pairs that start at place 6, so the nth type is rewardtype1 + 2 * (n - 1):
// for the tenth, 6 + 18 = 24, and its value is at 25.
enum class DailyCharge_ {
  index, todayindex, type, needbilling, titlekey, desckey, rewardtype1, rewardvalue1, rewardtype2,
  rewardvalue2, rewardtype3, rewardvalue3, rewardtype4, rewardvalue4, rewardtype5, rewardvalue5,
  rewardtype6, rewardvalue6, rewardtype7, rewardvalue7, rewardtype8, rewardvalue8, rewardtype9,
  rewardvalue9, rewardtype10, rewardvalue10, max,
};

// The layout equals that of DailyCharge_ except at place 5, which is typeCount here and desckey
// there. The rewards have the same places in both, so a column added to one of them before
// rewardtype1 ends that match.
enum class ContinueCharge_ {
  index, todayindex, type, needbilling, titlekey, typeCount, rewardtype1, rewardvalue1, rewardtype2,
  rewardvalue2, rewardtype3, rewardvalue3, rewardtype4, rewardvalue4, rewardtype5, rewardvalue5,
  rewardtype6, rewardvalue6, rewardtype7, rewardvalue7, rewardtype8, rewardvalue8, rewardtype9,
  rewardvalue9, rewardtype10, rewardvalue10, max,
};

enum class RewardBoardTemplate_ {
  Index, Type, Level, Group, Grade, Title, Desc, Class, Tribe_type, Tribe_Grade, Tribe_level, Time,
  Reward_Type, Reward_value, Exp, max,
};

enum class RewardBoardLvTemplate_ {
  Index, Level, Need_exp, Maxgroup, max,
};

// Two layouts meet in this table. The rewards are pairs of rt and rv, and each free one stands 8
// columns before its counterpart: freert1 at 3, rt1 at 11. The nine benefits are instead grouped
// by kind: all values, then all value types, then all descriptions. The parts of one benefit are
// thus 9 apart, which for the third gives 24, 33 and 42.
enum class vip_ {
  Index, vip, point, freert1, freerv1, freert2, freerv2, freert3, freerv3, freert4, freerv4, rt1, rv1,
  rt2, rv2, rt3, rv3, rt4, rv4, pricetype, price, originprice, BenefitValue1, BenefitValue2,
  BenefitValue3, BenefitValue4, BenefitValue5, BenefitValue6, BenefitValue7, BenefitValue8, BenefitValue9,
  BenefitValueType1, BenefitValueType2, BenefitValueType3, BenefitValueType4, BenefitValueType5,
  BenefitValueType6, BenefitValueType7, BenefitValueType8, BenefitValueType9, BenefitDesc1, BenefitDesc2,
  BenefitDesc3, BenefitDesc4, BenefitDesc5, BenefitDesc6, BenefitDesc7, BenefitDesc8, BenefitDesc9, max,
};

enum class periodPackage_ {
  Index, start, end, titlekey, desckey, icon, background, goods_frame, effect_id, billingindex1,
  billingindex2, billingindex3, diceIndex, specialtype, specialvalue, specialdesc, DescURL, max,
};

// The names temp1 to temp7 say nothing about the cells, so the meaning of each has to be taken
// from the code that reads it before a column is changed.
enum class HiddenHeroSoul_ {
  Index, temp1, temp2, temp3, temp4, temp5, temp6, temp7, max,
};

// Each of the six columns that has an Up counterpart is directly followed by it, so one step
// further finds it: AttackValue at 5, AttackValueUp at 6. The temp columns begin with temp3, so
// temp3 + 1 is temp4.
enum class SkinDiceTemplate_ {
  Index, LinkHeroId, Name, NameKey, AttackType, AttackValue, AttackValueUp, ASpeedValue, ASpeedValueUp,
  SkinGrade, Icon, IconEffect_Fx, PublicType, CriticalDamage, CriticalDamage_Up, SpecialSkillDamage,
  SpecialSkillDamage_Up, Tribetype, TribeAttack, TribeAttack_Up, TribeAttackSpeed, TribeAttackSpeed_Up,
  rate, SkinRelease, SkinUse, temp3, temp4, temp5, Max,
};

enum class SkinEnhanceTemplate_ {
  Index, Grade, Level, ExpCount, CostType, CostValue, CostType_2, CostValue_2, CombatPower, max,
};

// The five rewards are pairs from place 6, and the last value, rv5, is at 15, right before max.
enum class GuildChargeTemplate_ {
  index, dailyindex, type, needCount, title, desc, rt1, rv1, rt2, rv2, rt3, rv3, rt4, rv4, rt5, rv5, max,
};

enum class SpecialStoreTemplate_ {
  Index, Name, Name_Key, PriceType, PriceValue, RewardType, RewardValue, BuyType, MaxBuy, Desc, temp1,
  max,
};

enum class SelectTemplate_ {
  id, type, typeCount, rewardgoods, rewardvalue, rewardcount, desc, max,
};

enum class FriendInviteTemplate_ {
  Index, Type, Group, Level, QuestValue, Title, Desc, RewardType, Reward_value, LimitValue, LinkIndex,
  max,
};

enum class MasteryPointTemplate_ {
  Index, NeedCombatPower, Max,
};

enum class MasteryTemplate_ {
  Index, Name, Name_Key, MasteryLine, MaxPoint, MasteryType, MasteryValue, MasteryIcon, MasteryDesc_Key,
  OpenCriDmg, Max,
};

enum class MasterySpecialTemplate_ {
  Index, Name, Name_Key, MasterySpecialDesc_Key, Value1, Value2, Value3, Value4, Max,
};

enum class DailyStoreTemplate_ {
  Index, Type, StartDate, EndDate, BillingID, Icon, ShowEffect, max,
};

// count1 and countvalue1 form a pair, and the second pair is 2 columns further, at 8 and 9. The
// reward columns rt and rv occur once, so they have no number.
enum class CapsuleGacha_ {
  Index, namekey, probinfo, startdate, enddate, gradeprob, count1, countvalue1, count2, countvalue2, rt,
  rv, MAX,
};

// GachaIndex is a column apart from the row's own Index, so several rows can carry the same
// GachaIndex.
enum class CapsuleGachaItem_ {
  Index, GachaIndex, Grade, RewardType, RewardValue, RewardCount, Rate, Special, max,
};

// Numbers that the cells of some columns contain.
enum class MasteryNormalType_ {
  // Atk is 0, so a 0 is a real type here and cannot serve as a mark for none. Max is 4, the number
  // of types, and not a type itself.
  Atk, AtkSpd, CriRate, CriDmg, Max,
};

// The order gives the numbers, from 0 for FirstSummonThreeStar to 7 for StargradeAddDmg_5_To_7. A
// new type belongs right before Max; anywhere else it would change the meaning of numbers already
// in the cells.
enum class MasterySpecialType_ {
  FirstSummonThreeStar, FirstActiveSkillFree, StartOwnSP, CombineAddSP, EarnSpOverTime, AddSP_KillWithCri,
  StargradeAddDmg_1_To_4, StargradeAddDmg_5_To_7, Max,
};

// Counting starts at 1, so random is 4 and 0 has no name. Unlike the two enums above there is no
// end marker to loop up to.
enum class target_type_ {
  first = 1, notExistDebuff, maxhp, random,
};

// Only 1 and 4 have names. The enum is stored as an int, so casting a cell with another number is
// valid and gives a value equal to neither; a switch over it needs a default.
enum class goodsinfotypes_ {
  select = 1, unit = 4,
};

// Links a column enum to its table at compile time. This general form is an empty optional, so an
// enum without an entry below fails the requires clauses and does not convert to a Column, instead
// of pointing at a wrong table. Each entry is written out because the names do not always match,
// and it must come before the first use of tableOf for its enum.
template <class Typed>
inline constexpr std::optional<Table> tableOf;
template <>
inline constexpr std::optional<Table> tableOf<diceTemplate_> = Table::DiceTemplate;
template <>
inline constexpr std::optional<Table> tableOf<monsterTemplate_> = Table::MonsterTemplate;
template <>
inline constexpr std::optional<Table> tableOf<monsterGeneratorTemplate_> = Table::MonsterGeneratorTemplate;
template <>
inline constexpr std::optional<Table> tableOf<upgradeCostTemplate_> = Table::UpgradeCostTemplate;
template <>
inline constexpr std::optional<Table> tableOf<systemDataTemplate_> = Table::SystemDataTemplate;
template <>
inline constexpr std::optional<Table> tableOf<criDmg_by_upgradeTemplate_> = Table::CriDmg_by_UpgradeTemplate;
template <>
inline constexpr std::optional<Table> tableOf<UserClassDataTemplate_> = Table::UserClassDataTemplate;
template <>
inline constexpr std::optional<Table> tableOf<DailyQuestRewardTemplate_> = Table::DailyQuestRewardTemplate;
template <>
inline constexpr std::optional<Table> tableOf<GoodsInfoTemplate_> = Table::GoodsInfoTemplate;
template <>
inline constexpr std::optional<Table> tableOf<soundtemplate_> = Table::soundtemplate;
template <>
inline constexpr std::optional<Table> tableOf<billingTemplate_> = Table::billingTemplate;
template <>
inline constexpr std::optional<Table> tableOf<boxTemplate_> = Table::boxTemplate;
template <>
inline constexpr std::optional<Table> tableOf<randomStoreTemplate_> = Table::randomStoreTemplate;
template <>
inline constexpr std::optional<Table> tableOf<StoreTemplate_> = Table::StoreTemplate;
template <>
inline constexpr std::optional<Table> tableOf<StoreTabTemplate_> = Table::StoreTabTemplate;
// The table's name is longer than the enum's, as with emoticon_ and AccumulateBilling_ below, so
// the name of one cannot be derived from the other.
template <>
inline constexpr std::optional<Table> tableOf<trophyReward_> = Table::trophyRewardTemplate;
template <>
inline constexpr std::optional<Table> tableOf<guildlevel_> = Table::guildlevel;
template <>
inline constexpr std::optional<Table> tableOf<guildstore_> = Table::guildstore;
template <>
inline constexpr std::optional<Table> tableOf<dailyQusetGageRewardTemplate_> = Table::dailyQusetGageRewardTemplate;
template <>
inline constexpr std::optional<Table> tableOf<RuneTemplate_> = Table::RuneTemplate;
template <>
inline constexpr std::optional<Table> tableOf<RuneComposeTemaplate_> = Table::RuneComposeTemaplate;
template <>
inline constexpr std::optional<Table> tableOf<emoticon_> = Table::EmoticonTemplate;
template <>
inline constexpr std::optional<Table> tableOf<HallofFameTemplate_> = Table::HallofFameTemplate;
template <>
inline constexpr std::optional<Table> tableOf<guildemblem_> = Table::guildemblem;
template <>
inline constexpr std::optional<Table> tableOf<SpecialSkillExpTemplate_> = Table::SpecialSkillExpTemplate;
template <>
inline constexpr std::optional<Table> tableOf<MonsterHPBarTemaplate_> = Table::MonsterHPBarTemaplate;
template <>
inline constexpr std::optional<Table> tableOf<BigRuneBuffTypeTemplate_> = Table::BigRuneBuffTypeTemplate;
template <>
inline constexpr std::optional<Table> tableOf<GoldStoreTemplate_> = Table::GoldStoreTemplate;
template <>
inline constexpr std::optional<Table> tableOf<BigRuneTemplate_> = Table::BigRuneTemplate;
// Here the table has the shorter name, without the ending of the enum.
template <>
inline constexpr std::optional<Table> tableOf<BigRuneEnhanceTemaplate_> = Table::BigRuneEnhance;
template <>
inline constexpr std::optional<Table> tableOf<MissionStoreTemplate_> = Table::MissionStoreTemplate;
template <>
inline constexpr std::optional<Table> tableOf<EventQuestTemplate_> = Table::EventQuestTemplate;
template <>
inline constexpr std::optional<Table> tableOf<EventRankingTemplate_> = Table::EventRankingTemplate;
template <>
inline constexpr std::optional<Table> tableOf<EventRankingRewardTemplate_> = Table::EventRankingRewardTemplate;
template <>
inline constexpr std::optional<Table> tableOf<CastleEnchant_> = Table::CastleEnchant;
template <>
inline constexpr std::optional<Table> tableOf<CombatPowerRewardTemplate_> = Table::CombatPowerTemplate;
template <>
inline constexpr std::optional<Table> tableOf<castleBuff_> = Table::castleBuff;
template <>
inline constexpr std::optional<Table> tableOf<runeDecomposition_> = Table::RuneDecomposition;
template <>
inline constexpr std::optional<Table> tableOf<castleGold_> = Table::castleGold;
template <>
inline constexpr std::optional<Table> tableOf<GuideQuest_> = Table::GuideQuest;
template <>
inline constexpr std::optional<Table> tableOf<CompletePackage_> = Table::CompletePackage;
template <>
inline constexpr std::optional<Table> tableOf<WaveBalance_> = Table::WaveBalance;
// The two names also differ in spelling; the right side must match the entry in tables.def.
template <>
inline constexpr std::optional<Table> tableOf<AI_MatchingBalance_> = Table::AI_MatchBalanace;
template <>
inline constexpr std::optional<Table> tableOf<SpawnOnRuneCorrect_> = Table::SpawnOnRuneCorrect;
template <>
inline constexpr std::optional<Table> tableOf<UserAutoSetting_> = Table::UserAutoSetting;
template <>
inline constexpr std::optional<Table> tableOf<AddRewardTeamBattle_> = Table::AddRewardTeamBattle;
template <>
inline constexpr std::optional<Table> tableOf<AccumulateBilling_> = Table::AccumulateBillingTemplate;
template <>
inline constexpr std::optional<Table> tableOf<AwakeHeroTemplate_> = Table::AwakeHeroTemplate;
template <>
inline constexpr std::optional<Table> tableOf<GuardianTemplate_> = Table::GuardianTemplate;
template <>
inline constexpr std::optional<Table> tableOf<GuardianEnchant_> = Table::GuardianEnchant;
template <>
inline constexpr std::optional<Table> tableOf<PunitiveWarReward_> = Table::PunitiveWarReward;
template <>
inline constexpr std::optional<Table> tableOf<PunitiveWarMonster_> = Table::PunitiveWarMonster;
template <>
inline constexpr std::optional<Table> tableOf<PunitiveWarStage_> = Table::PunitiveWarStage;
template <>
inline constexpr std::optional<Table> tableOf<HiddenHeroCondition_> = Table::HiddenHeroCondition;
template <>
inline constexpr std::optional<Table> tableOf<DailyCharge_> = Table::DailyCharge;
template <>
inline constexpr std::optional<Table> tableOf<ContinueCharge_> = Table::ContinueCharge;
template <>
inline constexpr std::optional<Table> tableOf<RewardBoardTemplate_> = Table::RewardBoardTemplate;
template <>
inline constexpr std::optional<Table> tableOf<RewardBoardLvTemplate_> = Table::RewardBoardLvTemplate;
template <>
inline constexpr std::optional<Table> tableOf<vip_> = Table::viptemplate;
template <>
inline constexpr std::optional<Table> tableOf<periodPackage_> = Table::periodPackage;
template <>
inline constexpr std::optional<Table> tableOf<HiddenHeroSoul_> = Table::HiddenHeroSoul;
template <>
inline constexpr std::optional<Table> tableOf<SkinDiceTemplate_> = Table::SkinDiceTemplate;
// The table's name has Dice in it and the enum's has not.
template <>
inline constexpr std::optional<Table> tableOf<SkinEnhanceTemplate_> = Table::SkinDiceEnhanceTemplate;
template <>
inline constexpr std::optional<Table> tableOf<GuildChargeTemplate_> = Table::GuildChargeTemplate;
template <>
inline constexpr std::optional<Table> tableOf<SpecialStoreTemplate_> = Table::SpecialStoreTemplate;
template <>
inline constexpr std::optional<Table> tableOf<SelectTemplate_> = Table::SelectTemplate;
template <>
inline constexpr std::optional<Table> tableOf<FriendInviteTemplate_> = Table::FriendInviteTemplate;
template <>
inline constexpr std::optional<Table> tableOf<MasteryPointTemplate_> = Table::MasteryPointTemplate;
template <>
inline constexpr std::optional<Table> tableOf<MasteryTemplate_> = Table::MasteryTemplate;
template <>
inline constexpr std::optional<Table> tableOf<MasterySpecialTemplate_> = Table::MasterySpecialTemplate;
template <>
inline constexpr std::optional<Table> tableOf<DailyStoreTemplate_> = Table::DailyStoreTemplate;
template <>
inline constexpr std::optional<Table> tableOf<CapsuleGacha_> = Table::CapsuleGacha;
template <>
inline constexpr std::optional<Table> tableOf<CapsuleGachaItem_> = Table::CapsuleGachaItem;

// Any column of any table.
struct Column {
  // Kept beside the place because the place alone is ambiguous: 4 is price in billingTemplate_ and
  // type in GoodsInfoTemplate_.
  Table table;
  // Counts from 0, as the enums do. It is not compared with the table's max, so whoever computes a
  // place keeps it in range.
  int place;

  constexpr Column(Table table, int place) : table(table), place(place) {}
  // Not explicit on purpose of use: a function with a Column parameter can be given
  // billingTemplate_::price directly and receives the billing table with place 4. The requires
  // clause keeps out enums without a table, such as StringTable_ and target_type_, and also plain
  // numbers.
  template <class Typed>
    requires(tableOf<Typed>.has_value())
  constexpr Column(Typed column) : Column(*tableOf<Typed>, int(column)) {}
};

// Returns a later column of the same table: damage1 + 4 is damage5.
constexpr Column operator+(Column column, int further) { return {column.table, column.place + further}; }
// Keeps the enum's own type, where the overload above would turn the sum into a Column. For an
// enum this one is the better match, since it needs no conversion, so the result still fits code
// that takes only that enum.
template <class Typed>
  requires(tableOf<Typed>.has_value())
constexpr Typed operator+(Typed column, int further) {
  // Scoped enums have no arithmetic, hence the casts: damage1 + 4 is 10 + 4 = 14, damage5. The sum
  // may leave a numbered group unnoticed: damage1 + 20 is damage_powerupvalue.
  return Typed(int(column) + further);
}

}  // namespace wire::columns
