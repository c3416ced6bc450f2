// The fields of accounts, and numbers used in accounts and tables. All of these are stored: never change one.
#pragma once

namespace wire {

// The numbers of an account.
enum class ST_characterdata_int {
  money, crystal, grade, trophy, wincount, losecount, highTrophy, highWave, deck1_1 = 10, deck1_2, deck1_3,
  deck1_4, deck1_5, deck2_1, deck2_2, deck2_3, deck2_4, deck2_5, deck3_1, deck3_2, deck3_3, deck3_4, deck3_5,
  currentSelectDeckPage, invenindex_dice = 30, SendFAQCount, bantype, postboxcount, StoreDiscount, isVipPass,
  isPremiunmBattleMode, isPremiumEmoticon, guildindex, waitingguildindex, dailyQuestPoint,
  dailyQuestResetAbleCount, vip, card, CurrentRunePlane, composeStone, emoticon1, emoticon2, emoticon3,
  emoticon4, emoticon5, TotalWarCount, TotalWarEnterDia, coop_enter, coop_enter_Max, isBurning,
  selectedCastleType, BattleSkin, RandomTotalWarCount, RandomTotalWarEnterDia, fortressTicket, tutorialindex,
  SpecialReSetFlag, MonthReSetFlag, MonthAttendance, BigRuneInvenCount, storeMultiBuy, FireEssence,
  WindEssence, castleLv, greatHallLv, PenaltyMaterial, CheckBanPenalty, StoreDiscount2, StoreDiscount3,
  StoreDiscount4, premiumPlus, premiumPlusCheck, highCombatPower, CastleGoldLv, curguidequestindex,
  curguidequestvalue, PvPCount, PVP_WinStreak, PVP_LoseStreak, achieve_runeEquip, achieve_runeCombine,
  achieve_runeDiscombine, DailyHelpBoxMax, currentPunitiveDeck, punitiveWarStage, Group, DailyAdvertisingMax,
  UserReviewCount, dailyChargePoint, hiddenHeroCoolItem1, hiddenHeroCoolItem2, hiddenHeroCoolItem3,
  ContinueChargePoint, ContinueChargeCheck, missionWinCount, MissionExp, checkFirstBilling, SeasonHighWave,
  RoyalPassRewardCheck, SeasonHighTrophy, billingChargePoint, ContinueChargetype, MissionLevel, BraveMark,
  ElementalBuff_Fire_S_Rate_Goods, ElementalBuff_Fire_M_Rate_Goods, ElementalBuff_Fire_L_Rate_Goods,
  ElementalBuff_Water_S_Rate_Goods, ElementalBuff_Water_M_Rate_Goods, ElementalBuff_Water_L_Rate_Goods,
  ElementalBuff_Fire_S_Goods, ElementalBuff_Fire_M_Goods, ElementalBuff_Fire_L_Goods,
  ElementalBuff_Water_S_Goods, ElementalBuff_Water_M_Goods, ElementalBuff_Water_L_Goods,
  BraveMarkBuff_S_Goods, BraveMarkBuff_M_Goods, BraveMarkBuff_L_Goods, CoopMark, CoopMarkBuff_S_Goods,
  CoopMarkBuff_M_Goods, CoopMarkBuff_L_Goods, AddCoopEnter, FriendInviteCount_Mento, FriendInviteCount_Menti,
  selecttest, buyCoopEnterCount, cridamage, awakenMeterial, VipBenefit_LimitStoreRefrash,
  VipBenefit_DailyStoreRefrash, UserSkinGetIndex, checkChatflag, Chatflag, ElementalBuff_Fire_S_Rate,
  ElementalBuff_Fire_M_Rate, ElementalBuff_Fire_L_Rate, ElementalBuff_Water_S_Rate,
  ElementalBuff_Water_M_Rate, ElementalBuff_Water_L_Rate, ElementalBuff_Fire_S, ElementalBuff_Fire_M,
  ElementalBuff_Fire_L, ElementalBuff_Water_S, ElementalBuff_Water_M, ElementalBuff_Water_L, BraveMarkBuff_S,
  BraveMarkBuff_M, BraveMarkBuff_L, CoopMarkBuff_S, CoopMarkBuff_M, CoopMarkBuff_L, ChoiceBoxPiece, RewardBox,
  RateBox_GoldRange, RateBox_DiaRange, FreeGacha, cardboxpoint, SummonBox_Legend, SummonBox_Legend_Piece, duelsWon,
  max = 500,
};

// The texts of an account.
enum class ST_characterdata_string {
  nickname, createtime, lastconnecttime, lastdailyrewardtime, tutorialdata, tutorialsavedata, totaldatemoney,
  couponlist, girlpiecelist, dailycharge, dailyQuestInfo, dailyMission, authkey, premiumStore, dailyStore,
  trophyreward, vipTrophyReward, binary_billing, binary_GuildStore, dailyQuestReward, runePlaneData,
  emoticonData, HallofFameRewardIndex, temp, IdleRewardTime, buySkinData, GoldStoreData, SpecialIdleTime,
  PremiumVipPass, everydaySummonPackageTime, MissionStoreReward, CombatPower, LoginConnect, SpecialEvent,
  MonthlyEvent, RankingEvent, StoreSaleTime, StoreSaleTime2, StoreSaleTime3, StoreSaleTime4, adsCoolTime,
  CombatPowerReward, FreePackageState, FreePackage, firstPacakge, totalPrice, premiumCoopTime,
  runeAutoSetting, punitiveDeck, TutorialProcessData, punitiveGuardian, punitiveSpecialAbility,
  summonHiddenHero, availableCountHiddenHero, GroupSetDay, orderPacakge, SummonPackageTime,
  availableTimeHiddenHero, Continuecharge, DailyTribe, SeasonData, UserSeasonData, ContinuechargeCheck,
  Dispatching, MissionTime, RemainDipatch, RemainDipatchHero, RemainDipatchTime, vipFreereward, vipSalereward,
  DiceSkinData, GuildCharge, SpecialStore, FriendInviteData, FriendInviteMentoData, FriendInvite_MentiEndDay,
  HallofFameCoopKey, MasteryData, openweekcardboxCool, RoyalPassSeasonNoticeReward, max = 100,
};

// The fields of a player's dice, runes, skins and guardians. The id is the kind, the key identifies a single item.
enum class ST_Inventory_Dice {
  id, index, diceClass, exp, criticalDamage, diceNormalDamage, tribe, awake, hiddenConditionIndex,
  equipSkinId, period, temp7, temp8, temp9, temp10, max, key = index,
};
enum class ST_Inventory_BigRune { id, index, level, equip, buffType1, buffType2, buffType3, Lock, max, key = index };
enum class ST_Inventory_Rune { id, count, Lock, max, key = id };
enum class ST_Inventory_SkinDice { ID, DICE_INDEX, SKIN_LEVEL, EXP, EQUIP, UserGetIndex, TEMP2, TEMP3, max, key = ID };
enum class ST_Inventory_GuardianInfo {
  ID, EVOLUTION, EQUIP_EVOLUTION1, EQUIP_EVOLUTION2, EQUIP_EVOLUTION3, EQUIP_TYPE1, EQUIP_TYPE2,
  EQUIP_TYPE3, EQUIP_LEVEL1, EQUIP_LEVEL2, EQUIP_LEVEL3, SPECAILSKILL1, SPECAILSKILL2, SPECAILSKILL3,
  TEMP1, TEMP2, TEMP3, max, key = ID,
};

// The types of rewards and prices; the rows of GoodsInfoTemplate.
enum class goodsType {
  none, gold, dia, card, dice, dice_random, box, primeumPass, cooperate10, primeumEmoticon, guildpoint,
  guildExp, guildmypoint, composeStone, emoticon, rune, trophy, fortressTicket, specialIdle, missionstore,
  bigRune, FireEssence, windEssence, PenaltyMaterial, premiumPlus, completePackage, hiddenHeroCoolItem1,
  hiddenHeroCoolItem2, hiddenHeroCoolItem3, BraveMark, SkinDice, ElementalBuff_Fire_S_Rate,
  ElementalBuff_Fire_M_Rate, ElementalBuff_Fire_L_Rate, ElementalBuff_Water_S_Rate,
  ElementalBuff_Water_M_Rate, ElementalBuff_Water_L_Rate, ElementalBuff_Fire_S, ElementalBuff_Fire_M,
  ElementalBuff_Fire_L, ElementalBuff_Water_S, ElementalBuff_Water_M, ElementalBuff_Water_L, BraveMarkBuff_S,
  BraveMarkBuff_M, BraveMarkBuff_L, CoopMark, CoopMarkBuff_S, CoopMarkBuff_M, CoopMarkBuff_L, AddCoopEnter,
  selecttest, awakenMeterial, periodDice, periodDiceRandom, ChoiceBoxPiece, RewardBox, RateBox_GoldRange,
  RateBox_DiaRange, max,
};

// The events that quests count.
enum class DailyQuestIndex_ {
  dailyAttendance = 1, Play, cooperatePlay, battlePlay, battleWin, OpenBox, withDice, makeSeven, wave,
  WithhumanDeck, WithunhumanDeck, GetRune, ComeposeRune, EquipRune, NomarlMonster, MediumMonster, BigMonster,
  BossMonster, GetCharacter, ClessArrive, QuestClear, HideFort, GuildJoin, GoldUse, DiaUse, LoginConnect,
  trophy, makestar, critical, playHall, playCastle, getMonthEvent, getSpecialEvent, changeHero, heroLevelUp,
  powerreward, decomposeRune, getIdle, upgradeCastle, upgradeHall, dailysummonreward, dailydiareward,
  continueWin, gradeLimitWin, BraveMark, CoopMark, normaldamage, cridamage, runedamage,
};

// The rows of SystemDataTemplate.
enum class systemDataTemplateID_ {
  none, DiceClassInitValue, UserInfoChangePrice, PublicEffectfx, DailyReward, StoreGold1, StoreGold2,
  StoreGold3, packageMultiple, createGuild, guildAttendance, RuneTypeTile, RuneTypeIcon, randomtotalwarSP,
  coopSetting, burningCoolTIme, MentalBox, worldmapContentsLv, worldmapContentsLv2, changeGuildName,
  burningReward, cardBox, iceSlowMax, totalSlowMax, attackSpeedMax, ActMax, specialskilladdcount,
  BattleIdle_MonsterHPCount, ChainSicker_Knockback, totalWarEnter, RandomtotalWarEnter, storebanner1,
  storebanner2, storebanner3, storebanner4, Rune_ResolveCount, CombatPower_LevelUp, CombatPower_Critical,
  CombatPower_RuneGrade, CombatPower_BigRune, CombatPower_BigRuneRainforce, CombatPower_CastleLevel,
  CombatPower_UserTrophy, CombatPower_UserClass, openCoop, BigRuneTypeTile, BigRuneRankUpRate,
  BigRuneRankUpGold, BigRuneRankUpAddRate, BigRuneRankUpMinusGold, BigRuneRankUpComposeStoneMax,
  dailyFAQCount, FlameAttackRangeData, RuneComposeStoneMax, WinStreakMax, DailySummonAndGrowPackageIndex,
  runecomposegrade, PackagePopupOnOff, normalRuneSpecialSkillAdd1, normalRuneSpecialSkillAdd2,
  normalRuneSpecialSkillAdd3, normalRuneSpecialSkillAdd4, normalRuneSpecialSkillAdd5,
  normalRuneSpecialSkillAdd6, BigRuneSpecialSkillAdd1, BigRuneSpecialSkillAdd2, BigRuneSpecialSkillAdd3,
  BigRuneSpecialSkillAdd4, BigRuneSpecialSkillAdd5, BigRuneSpecialSkillAdd6, RankingMax, caslteAttackDefault,
  BanPenalty, TutorialReward, DefaultCharacterCriticalRate, pvpAddGold, premiumPlusCount, storepopup1,
  storepopup2, storepopup3, storepopup4, straight_CriticalDamage_Ratio, Flame_MaxExpRange_Duration,
  zeroStore1, zeroStore2, zeroStore3, FreePackageOpen, autoBattle_Time, autoBattle_Gold, autoBattle_Castle,
  firstPack, CardRewardClassLimit, battleresult, dailyQuest, autoset, TutorialBattle_Balance, LazerAttackData,
  SpecialSkillBallance, ads, PunitiveWar, pingpong, HadverSpecialLightSword, GroupLimit,
  BootyGoodsTexturePath, SpreaderData, DailyAdvertisingMax, orderPacakge, ReviewEvent, firstBillingReward,
  Probabilityinformation, CurrentLobbySound, BossSpawnRate, trophyBase, BalrogAttackRangeData,
  GainBraveMarkCountAtWin, ElementalBuffValue, MaxDamage, FrameRateLimitOnOff, FriendInvite, PVP_RageMode,
  mentoUrl, possibleAwakenLv, adminevent, premiumstorerate, coopBossFirstSkillCoolTimeForRound, MonsterHPSync,
  Coop_RageMode, AwakeSiro_Data, FieldRuneSpawnNextExp, Gacha, SocietyMax, MulticardBox,
  RoyalPassSeasonNoticeReward, max,
};

}  // namespace wire
