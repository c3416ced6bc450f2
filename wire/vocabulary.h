// The numbers that game, servers and tables share. They stand in messages and stored accounts: never change one.
#pragma once

namespace wire {

// What an HTTP request asks for, and the first field of every answer.
enum class PACKETTYPE {
  // A name without a number gets the previous one plus 1, starting at 0. A name inserted in the
  // middle therefore moves the names after it, up to the next one with a fixed number.
  PT_none, PT_GET_USERDATA, PT_checktime, PT_GET_SERVERLIST, PT_BAN, PT_GET_GAMEDATA, PT_GET_SET_NICK_UNIQUE,
  PT_GET_SET_NICK_UNIQUE_AUTO, PT_getpostbox, PT_GetStatforTime, PT_buyitem, PT_sellitem, PT_ServerLog,
  // PT_GetPVPRankingData is 16 and the next name is fixed at 19, so 17 and 18 have no name.
  // Without the fixed number, PT_advertising_checkinit and all names after it would drop by two.
  PT_Totalpacket, PT_GuestLogin, PT_GameCenterLink, PT_GetPVPRankingData, PT_advertising_checkinit = 19,
  PT_getpostboxlist, PT_ReddotLobbyCheck, PT_ReddotWorldCheck, PT_ProcessRune, PT_WinRate_Reset,
  PT_CombatPower_Refesh, PT_CombatPower_Reward, PT_PUNITIVE, PT_ProcessGuardian, PT_ProcessMastery,
  PT_UseInventoryItem,
};

// The first value of a PT_Totalpacket request.
enum class Totalpacket_type {
  // This list has no fixed numbers at all, so an insertion here would shift everything down to the
  // last name.
  None, buydice, changedicedeck, DiceUpgrade, DiceUpgradeCheat, BattleReward, ChangeDeckpage,
  OnClickDailyQuestButton, BattleDebugLog, BattleUserStreamData, SetBattleInfo, OpenChestBox, buyDailyStore,
  OpenCardBox, buyGold, saleReset, GetTrophyReward, GetVipTrophyReward, questClear, GetGuildInfo, createguild,
  getmyguildinfo, getguildmembers, joinGuild, agreeJoinGuild, SetguildmembersData, buyGuildStore,
  BattleRewardMulti, ResetQuest, GetBattleRecord, getrune, equipEmoticon, startRandomTotalWar, noticemessage,
  CheckNoticeMessage, BattleRewardCard, GetHallofFameMain, GetHallofFameType, GetHallofFameRewardData,
  GetHallofFameReward, CoopTicketUpdate, buyPremiumEmoticon, selectCastle, changeGuildInfo,
  BattleRewardTotalWar, GetCurrentIdleRewardAmount, GetCurrentIdleReward, GetIdleReward, addBossMonster,
  getBossEventInfo, getBossEventReward, ChatReport, ChangeBattleSkin, buyBattleSkin, EnterChatRoom,
  // killmonster is 56 here but 4 in Totalpacket_type_battle. The enums are scoped, so both can use
  // the name, but once cast to int nothing tells the two apart.
  GetRewardMissionStore, killmonster, processTutorial, EventQuestReward, FindAI, OpenEventQuest, SendFAQ,
  FAQ_Reddot, GetFAQ, SendFAQChat, GetFAQChat, SetFAQChatReading, SetFAQChatFinish, GetEventRankinList,
  GetEventRankinReward, getTempBattleReward, UpgradeCastle, changedicedeckInBuff, getBuffList, getTCPIP,
  getReturnPackage, getGuideQuest, getTutorialCardReward, changeDiceBuff, BattleRewardCardAddReward,
  AwakeDice, GetEventRankinList_Group, WakeHiddenHero, UseHiddenHero, AttendReviewEvent, getDailyChargeReward,
  UseHiddenHeroCoolItem, getContinueChargeReward, getChargeInfo, registcoupon, ExpirationHiddenHero,
  missionInfo, missionReward, remainMissionReward, getVipFreeReward, buyVipSaleRewward, ChangeSkinDice,
  SkinDiceUpgrade, GuildCharge, SetlobbyChat, GuildChargeReward, buySpecial, ProcessFriendInvite,
  processSociety, InitStore, checkReconnect, changedicedeckInFriend, buyRuradOrozStore, checkPeriodDice,
  // SetGraphicsTier is 113 and no max follows it, so code that needs the upper end of the range
  // has to name the last request itself.
  processGacha, OpenCardBoxSpecial, GetRoyalPassSeasonData, GetRoyalPassSeasonReward, SetGraphicsTier,
};

// The first value of a command on a TCP connection.
enum class Totalpacket_type_battle {
  // Commands and the server's messages are numbered separately, even where their names agree:
  // combinemonster is 5 here and 6 in BT_battle.
  None, MatchReq, EnterPVPRoom, ActionButton, killmonster, combinemonster, PowerUp, FireSpecialSkill,
  MatchCancel, settingtime, BossRespawn, BuffUp_SP, pt_pause, pt_streamdata, healthCheck, pt_gameRestart,
  pt_ReconnectPVPRoom, pt_SetDelayTime, MatchMultiReq, EnterMultiRoom, pt_SendEmoticon, killmonsterMulti,
  pt_giveUpPvp, pt_checkPartnerAllKill, pt_CreateFriendRoom, pt_FriendMatchCancel, pt_JoinFriendRoom,
  pt_settingSeed, pt_waitForStart, pt_waitForStart_coop, pt_Logout, pt_CreateFriendRoom_Chat,
  pt_FriendMatchCancel_Chat, pt_MonsterHPCheckSum, pt_streamdataForSync, pt_RejectFriendRoom,
  pt_waitForStartSync, pt_MakeRoomBattleServer, pt_joinRoomBattleServer, pt_changeRoomState,
  pt_installSubMissile, pt_removeSubMissile, pt_sync, pt_StreamMonstersHPData, pt_PrepareWaveStart,
  pt_PrepareBossSpawn, pt_ReturnBackground, pt_BackGroundCountOver, pt_MakeBackGround, pt_MonsterTeleport,
  pt_DamageMeterInfo_Req, pt_PingCheck, pt_Pong, pt_battleChat, pt_PingCheckMatch, pt_PingCheckChat,
  // pt_CopySpawnRune is 57, and the chat commands start at a fixed 100. Names added right before
  // pt_EnterChatRoom can use 58 to 99 without moving the chat commands.
  pt_PingCheckBattle, pt_CopySpawnRune, pt_EnterChatRoom = 100, pt_SendChat, pt_ExitChatRoom,
  pt_getFixedChatRoomList, pt_EndChatGameRoom, pt_changeChatRoom, pt_UpdateChat, pt_SendFriendChat,
  pt_SendFriendinvite, pt_JoinChatRoom, pt_RejectFriendinvite, pt_RefreshFriend, pt_UpdateFriendList,
  // Max is 115, one more than the last command, and grows with each command added directly before
  // it.
  pt_SetUserState, pt_UpdateLobbyReddot, Max,
};

// The records in the body of an HTTP answer.
enum class BT_ {
  // 0 is a real record here, not a "none", so a zero can't stand for a missing kind.
  characterdata_int, characterdata_string, characterdata_inventory_Dice, rankingdata, characterdata_time,
  // The first block ends at 5 and the next is fixed at 10, which leaves 6 to 9 without names.
  characterdata_delpostbox, updateuserinfo = 10, updatestat, updatedeckinfo, updateinvenitem, updatepostbox,
  // updatemax is no count: the name before it is 15. It isn't a border between updates and other
  // records either, since updateserverlist comes after it as 109.
  updatesendtotalpacket, updatemax = 100, changeui, showReaction, messagebox, redpointPostbox, destroyui,
  askpopup, reactionreward, updatefulldata, updateserverlist, updateuserdata, updateusercridamage,
  // The name before UpdateLocalPush is 111, so 112 to 174 have no names. A range check against max
  // alone would let these numbers through.
  UpdateLocalPush = 175, messagebox_TextKey, updateAdminRealTimeCDNVersion, FAQList, FAQChatList,
  DestroyObject, UpdateStore, UpdateQuest, UpdateReddot, guildinfos, recordinfos,
  characterdata_inventory_Rune, updateUserRunePlane, updateUserRuneInven, EnterRandomTotalWar,
  UpdateUserHallofFameData, UpdateHallofFame, UpdateHallofFameTypeRank, UpdateHallofFameIndexUser,
  UpdateHallofFameReward, UpdateBossEventInfo, UpdateBattleIdle, characterdata_inventory_BigRune,
  // EnterChatRoom is 198 here and 100 in BT_battle, so a number means something only together with
  // the kind of connection it came from.
  EnterChatRoom, UpdateMissionStorePopUp, UpdateEventQuest, EnterPVP_AI, UpdateActLobby, rankingeventdata,
  SimpleTextMessage, UpgradeUserCastle, UpdateBuffinfo, UpdateRewardList, SetTCPIP, UpdateFreePackage,
  TutorialOpenEvent, UpdateGuideQuest, UpdateChangeDiceBuff, UpdateUserPunitiveDeck,
  characterdata_inventory_Punitive, PunitiveWarReward, rankingeventdata_Group, UpdateHiddenHero, SendNotice,
  characterdata_inventory_Guardian, updatechargepopup, updateHiddenHeroExtension, setDateTimeDiff,
  updatevippopup, updatereachVip, updateperiodpopup, characterdata_inventory_SkinDice, updateLobbyChat,
  AddBattleResultGridItem, NoticeDot, updateSociety, UpdatePeriodDiceEnd, characterdata_inventory_SpecialBox,
  // max is 235, one past UpdateGachaInfoData. Unlike updatemax, it has no fixed number and moves
  // when a record is added before it.
  UpdateGacha, UpdateGachaInfoData, max,
};

// The messages that a TCP server sends.
enum class BT_battle {
  // Starts at 1, so a 0 names no message.
  startpvp = 1, newCharacter, updateCharacter, ChangeState, monsterkill, combinemonster, UIUpdatesp,
  updatepvpstate, spawnmonster, roomUID, HeartBreak, powerup, fireSpcialSkill, matchcancel,
  settingdiceinfoPVP, settingtimePVP, settingdiceinfoMulti, settingtimeMulti, settingseed, bossRespawn,
  bossRespawnMulti, pause, restart, streamdatareq, streamdata, streamdataUser, streamdataMonster,
  streamdataMissile, releasePause, clearPoolData, setRoomInfoPvP, setRoomInfoMulti, changeUI,
  ReconnectPVPRoom, resetStreamData, setBattleInfo, pauseReq, healthCheckAck, startMulti, ChangeMultiState,
  sendEmoticon, setWaveCount, giveUp, matchCancelFriend, createFriendMatchRoom, server_error,
  messageBox_textKey, Logout, UpdateChat, streamDataForSyncReq, settingseedForSync, goBattleServer,
  Logout_Match, ShowMatchWaitingPopUp, updateBossTime, makeSolo, streamdataSubMissile,
  streamdataSubMissileCombine, installsubmissile, removesubmissile, settingBossHP, streamdataMonster_Exist,
  streamdataTotalTime, streamMonstersHPData, setFriendMatch, EnemyBackground, MakeTitleScene, releaseWillDie,
  MonsterTeleport, CreateDamageMeterInfoPopUp, CopySpawnRune, initwavedata, pong, ping,
  // pongBattle is 79 and 80 to 99 have no names. The chat messages start at 100, as the chat
  // commands do in Totalpacket_type_battle.
  streamdataTotalTime_Speed, sendBattleChat, pongMatch, pongChat, pongBattle, EnterChatRoom = 100, ChatData,
  ChatRoomList, SendChatBattle, StartPVP_AI, StartMulti_AI, sendFriendChat, sendFriendChatWebServer,
  // Some numbers equal those of the matching command, such as 108 for sendFriendinvite and
  // pt_SendFriendinvite. Others don't: sendFriendChat is 106 and pt_SendFriendChat is 107. One
  // enum can't be cast to the other.
  sendFriendinvite, sendFriendinviteWebServer, rejectFriendinvite, refreshFriend, setFriendState,
};

// What a showReaction record plays.
enum class ReactionType {
  // The list starts with a real reaction at 0, so a zero value doesn't mean that nothing plays.
  date, dateonenight, levelup, lvgradeup, killingtimecontent_search, afterevolution, gogirlfriend, viplevelup,
  cardgradeup, sound, ChaosMake, diceclassup, userclassup, dicemessagebox, openchest, buystore, buygoods,
  EquipRune, rewardGainEffect, openRuneBoxInTotalWar, combatPower, buyDiaPopup, NotEnoughDiaPopupDelete,
  buyGoldPopup, combatPowerReturnServer, PackageButtonEffectInLobby, AwakeDice, ReviewPopup, OpenEventPopup,
  // openGacha is 32 and max is 33; a new reaction goes between them and takes the 33.
  SkinLevelUpgrade, RuradOrozStore, UseInventory, openGacha, max,
};

// The numbers of an account.
enum class ST_characterdata_int {
  // highWave is 7 and the decks start at a fixed 10, so 8 and 9 have no names.
  money, crystal, grade, trophy, wincount, losecount, highTrophy, highWave, deck1_1 = 10, deck1_2, deck1_3,
  // Each deck takes five numbers in a row, so slot s of deck d is 10 + 5 * (d - 1) + (s - 1):
  // deck2_3 is 17 and deck3_5 is 24. This holds only while the fifteen names stay together in this
  // order.
  deck1_4, deck1_5, deck2_1, deck2_2, deck2_3, deck2_4, deck2_5, deck3_1, deck3_2, deck3_3, deck3_4, deck3_5,
  // currentSelectDeckPage is 25 and invenindex_dice is fixed at 30. The four numbers between them
  // are too few for another deck of five.
  currentSelectDeckPage, invenindex_dice = 30, SendFAQCount, bantype, postboxcount, StoreDiscount, isVipPass,
  isPremiunmBattleMode, isPremiumEmoticon, guildindex, waitingguildindex, dailyQuestPoint,
  // The emoticons run on into the next line without a gap, so emoticon n is 45 + n, from 46 to 50.
  dailyQuestResetAbleCount, vip, card, CurrentRunePlane, composeStone, emoticon1, emoticon2, emoticon3,
  emoticon4, emoticon5, TotalWarCount, TotalWarEnterDia, coop_enter, coop_enter_Max, isBurning,
  selectedCastleType, BattleSkin, RandomTotalWarCount, RandomTotalWarEnterDia, fortressTicket, tutorialindex,
  SpecialReSetFlag, MonthReSetFlag, MonthAttendance, BigRuneInvenCount, storeMultiBuy, FireEssence,
  // StoreDiscount is 34, but StoreDiscount2 to StoreDiscount4 are 73 to 75. Counting on from the
  // first one would hit isVipPass, 35.
  WindEssence, castleLv, greatHallLv, PenaltyMaterial, CheckBanPenalty, StoreDiscount2, StoreDiscount3,
  StoreDiscount4, premiumPlus, premiumPlusCheck, highCombatPower, CastleGoldLv, curguidequestindex,
  curguidequestvalue, PvPCount, PVP_WinStreak, PVP_LoseStreak, achieve_runeEquip, achieve_runeCombine,
  achieve_runeDiscombine, DailyHelpBoxMax, currentPunitiveDeck, punitiveWarStage, Group, DailyAdvertisingMax,
  UserReviewCount, dailyChargePoint, hiddenHeroCoolItem1, hiddenHeroCoolItem2, hiddenHeroCoolItem3,
  ContinueChargePoint, ContinueChargeCheck, missionWinCount, MissionExp, checkFirstBilling, SeasonHighWave,
  RoyalPassRewardCheck, SeasonHighTrophy, billingChargePoint, ContinueChargetype, MissionLevel, BraveMark,
  // The buffs stand here twice, first with _Goods from 110 and again without it from 141. Up to
  // BraveMarkBuff_L the second name is 31 further on: ElementalBuff_Water_S_Goods is 119 and
  // ElementalBuff_Water_S is 150.
  ElementalBuff_Fire_S_Rate_Goods, ElementalBuff_Fire_M_Rate_Goods, ElementalBuff_Fire_L_Rate_Goods,
  ElementalBuff_Water_S_Rate_Goods, ElementalBuff_Water_M_Rate_Goods, ElementalBuff_Water_L_Rate_Goods,
  ElementalBuff_Fire_S_Goods, ElementalBuff_Fire_M_Goods, ElementalBuff_Fire_L_Goods,
  ElementalBuff_Water_S_Goods, ElementalBuff_Water_M_Goods, ElementalBuff_Water_L_Goods,
  // CoopMark, 125, stands between the two groups of mark buffs but has no counterpart in the
  // second block. From here on the distance is therefore 30, not 31: CoopMarkBuff_S_Goods is 126
  // and CoopMarkBuff_S is 156.
  BraveMarkBuff_S_Goods, BraveMarkBuff_M_Goods, BraveMarkBuff_L_Goods, CoopMark, CoopMarkBuff_S_Goods,
  CoopMarkBuff_M_Goods, CoopMarkBuff_L_Goods, AddCoopEnter, FriendInviteCount_Mento, FriendInviteCount_Menti,
  selecttest, buyCoopEnterCount, cridamage, awakenMeterial, VipBenefit_LimitStoreRefrash,
  VipBenefit_DailyStoreRefrash, UserSkinGetIndex, checkChatflag, Chatflag, ElementalBuff_Fire_S_Rate,
  ElementalBuff_Fire_M_Rate, ElementalBuff_Fire_L_Rate, ElementalBuff_Water_S_Rate,
  ElementalBuff_Water_M_Rate, ElementalBuff_Water_L_Rate, ElementalBuff_Fire_S, ElementalBuff_Fire_M,
  ElementalBuff_Fire_L, ElementalBuff_Water_S, ElementalBuff_Water_M, ElementalBuff_Water_L, BraveMarkBuff_S,
  BraveMarkBuff_M, BraveMarkBuff_L, CoopMarkBuff_S, CoopMarkBuff_M, CoopMarkBuff_L, ChoiceBoxPiece, RewardBox,
  RateBox_GoldRange, RateBox_DiaRange, FreeGacha, cardboxpoint, SummonBox_Legend, SummonBox_Legend_Piece,
  // Fixed far above the last name, which is 166, so new numbers don't move it. It is a limit, not
  // the count of names.
  max = 500,
};

// The texts of an account.
enum class ST_characterdata_string {
  nickname, createtime, lastconnecttime, lastdailyrewardtime, tutorialdata, tutorialsavedata, totaldatemoney,
  couponlist, girlpiecelist, dailycharge, dailyQuestInfo, dailyMission, authkey, premiumStore, dailyStore,
  trophyreward, vipTrophyReward, binary_billing, binary_GuildStore, dailyQuestReward, runePlaneData,
  emoticonData, HallofFameRewardIndex, temp, IdleRewardTime, buySkinData, GoldStoreData, SpecialIdleTime,
  PremiumVipPass, everydaySummonPackageTime, MissionStoreReward, CombatPower, LoginConnect, SpecialEvent,
  // Unlike the discounts, the four sale times are neighbours, 36 to 39. The first has no digit, so
  // StoreSaleTime2 is 37.
  MonthlyEvent, RankingEvent, StoreSaleTime, StoreSaleTime2, StoreSaleTime3, StoreSaleTime4, adsCoolTime,
  CombatPowerReward, FreePackageState, FreePackage, firstPacakge, totalPrice, premiumCoopTime,
  runeAutoSetting, punitiveDeck, TutorialProcessData, punitiveGuardian, punitiveSpecialAbility,
  summonHiddenHero, availableCountHiddenHero, GroupSetDay, orderPacakge, SummonPackageTime,
  availableTimeHiddenHero, Continuecharge, DailyTribe, SeasonData, UserSeasonData, ContinuechargeCheck,
  Dispatching, MissionTime, RemainDipatch, RemainDipatchHero, RemainDipatchTime, vipFreereward, vipSalereward,
  DiceSkinData, GuildCharge, SpecialStore, FriendInviteData, FriendInviteMentoData, FriendInvite_MentiEndDay,
  // The last text is 79 and max is fixed at 100, which leaves 80 to 99 for new texts.
  HallofFameCoopKey, MasteryData, openweekcardboxCool, RoyalPassSeasonNoticeReward, max = 100,
};

// What rewards and prices are made of; the rows of GoodsInfoTemplate.
enum class goodsType {
  // These are not the numbers of ST_characterdata_int, though many names recur: trophy is 16 here
  // and 3 there, composeStone is 13 here and 45 there.
  none, gold, dia, card, dice, dice_random, box, primeumPass, cooperate10, primeumEmoticon, guildpoint,
  guildExp, guildmypoint, composeStone, emoticon, rune, trophy, fortressTicket, specialIdle, missionstore,
  bigRune, FireEssence, windEssence, PenaltyMaterial, premiumPlus, completePackage, hiddenHeroCoolItem1,
  // From ElementalBuff_Fire_S_Rate, 31, to AddCoopEnter, 50, the order is that of the _Goods block
  // in ST_characterdata_int, exactly 79 lower: 31 goes with 110, CoopMark's 46 with 125, and 50
  // with 129. BraveMark, just before, is already outside this pattern with 29 and 109.
  hiddenHeroCoolItem2, hiddenHeroCoolItem3, BraveMark, SkinDice, ElementalBuff_Fire_S_Rate,
  ElementalBuff_Fire_M_Rate, ElementalBuff_Fire_L_Rate, ElementalBuff_Water_S_Rate,
  ElementalBuff_Water_M_Rate, ElementalBuff_Water_L_Rate, ElementalBuff_Fire_S, ElementalBuff_Fire_M,
  ElementalBuff_Fire_L, ElementalBuff_Water_S, ElementalBuff_Water_M, ElementalBuff_Water_L, BraveMarkBuff_S,
  BraveMarkBuff_M, BraveMarkBuff_L, CoopMark, CoopMarkBuff_S, CoopMarkBuff_M, CoopMarkBuff_L, AddCoopEnter,
  // The fixed distance ends here: selecttest is 51, and 132 in ST_characterdata_int, because the
  // two counts of friend invites come before it there.
  selecttest, awakenMeterial, periodDice, periodDiceRandom, ChoiceBoxPiece, RewardBox, RateBox_GoldRange,
  RateBox_DiaRange, max,
};

// What quests count.
enum class DailyQuestIndex_ {
  // Counts from 1, so 0 names no quest.
  dailyAttendance = 1, Play, cooperatePlay, battlePlay, battleWin, OpenBox, withDice, makeSeven, wave,
  WithhumanDeck, WithunhumanDeck, GetRune, ComeposeRune, EquipRune, NomarlMonster, MediumMonster, BigMonster,
  BossMonster, GetCharacter, ClessArrive, QuestClear, HideFort, GuildJoin, GoldUse, DiaUse, LoginConnect,
  trophy, makestar, critical, playHall, playCastle, getMonthEvent, getSpecialEvent, changeHero, heroLevelUp,
  powerreward, decomposeRune, getIdle, upgradeCastle, upgradeHall, dailysummonreward, dailydiareward,
  // CoopMark is 46 both here and in goodsType, but BraveMark is 45 here and 29 there. One equal
  // number doesn't make the lists interchangeable.
  continueWin, gradeLimitWin, BraveMark, CoopMark, normaldamage, cridamage, runedamage,
};

// The rows of SystemDataTemplate.
enum class systemDataTemplateID_ {
  none, DiceClassInitValue, UserInfoChangePrice, PublicEffectfx, DailyReward, StoreGold1, StoreGold2,
  StoreGold3, packageMultiple, createGuild, guildAttendance, RuneTypeTile, RuneTypeIcon, randomtotalwarSP,
  coopSetting, burningCoolTIme, MentalBox, worldmapContentsLv, worldmapContentsLv2, changeGuildName,
  burningReward, cardBox, iceSlowMax, totalSlowMax, attackSpeedMax, ActMax, specialskilladdcount,
  // The four banners run from 31 to 34 across the line break, so storebanner n is 30 + n.
  BattleIdle_MonsterHPCount, ChainSicker_Knockback, totalWarEnter, RandomtotalWarEnter, storebanner1,
  storebanner2, storebanner3, storebanner4, Rune_ResolveCount, CombatPower_LevelUp, CombatPower_Critical,
  CombatPower_RuneGrade, CombatPower_BigRune, CombatPower_BigRuneRainforce, CombatPower_CastleLevel,
  CombatPower_UserTrophy, CombatPower_UserClass, openCoop, BigRuneTypeTile, BigRuneRankUpRate,
  BigRuneRankUpGold, BigRuneRankUpAddRate, BigRuneRankUpMinusGold, BigRuneRankUpComposeStoneMax,
  dailyFAQCount, FlameAttackRangeData, RuneComposeStoneMax, WinStreakMax, DailySummonAndGrowPackageIndex,
  // The slots are numbered in two runs of six: normalRuneSpecialSkillAdd n is 57 + n, from 58 to
  // 63, and BigRuneSpecialSkillAdd n is 63 + n, from 64 to 69. A slot therefore lies six further
  // on in the second run than in the first.
  runecomposegrade, PackagePopupOnOff, normalRuneSpecialSkillAdd1, normalRuneSpecialSkillAdd2,
  normalRuneSpecialSkillAdd3, normalRuneSpecialSkillAdd4, normalRuneSpecialSkillAdd5,
  normalRuneSpecialSkillAdd6, BigRuneSpecialSkillAdd1, BigRuneSpecialSkillAdd2, BigRuneSpecialSkillAdd3,
  BigRuneSpecialSkillAdd4, BigRuneSpecialSkillAdd5, BigRuneSpecialSkillAdd6, RankingMax, caslteAttackDefault,
  // storepopup1 to storepopup4 are 77 to 80, also without a gap.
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
  // RoyalPassSeasonNoticeReward is 132 here, but 79 as a text of the account. max is 133 and moves
  // with each row added before it.
  RoyalPassSeasonNoticeReward, max,
};

}  // namespace wire
