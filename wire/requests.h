// The game's requests to a game server, and the records of the answers. Messages contain these numbers: never change one.
#pragma once

namespace wire {

constexpr const char* version = "15";  // raise it when older games can't play with newer games or servers

// The type of an HTTP request, and the first field of its answer.
enum class PACKETTYPE {
  PT_none, PT_GET_USERDATA, PT_checktime, PT_GET_SERVERLIST, PT_BAN, PT_GET_GAMEDATA, PT_GET_SET_NICK_UNIQUE,
  PT_GET_SET_NICK_UNIQUE_AUTO, PT_getpostbox, PT_GetStatforTime, PT_buyitem, PT_sellitem, PT_ServerLog,
  PT_Totalpacket, PT_GuestLogin, PT_GameCenterLink, PT_GetPVPRankingData, PT_advertising_checkinit = 19,
  PT_getpostboxlist, PT_ReddotLobbyCheck, PT_ReddotWorldCheck, PT_ProcessRune, PT_WinRate_Reset,
  PT_CombatPower_Refesh, PT_CombatPower_Reward, PT_PUNITIVE, PT_ProcessGuardian, PT_ProcessMastery,
  PT_UseInventoryItem,
};

// The first value of a PT_Totalpacket request.
enum class Totalpacket_type {
  None, buydice, changedicedeck, DiceUpgrade, DiceUpgradeCheat, BattleReward, ChangeDeckpage,
  OnClickDailyQuestButton, BattleDebugLog, BattleUserStreamData, SetBattleInfo, OpenChestBox, buyDailyStore,
  OpenCardBox, buyGold, saleReset, GetTrophyReward, GetVipTrophyReward, questClear, GetGuildInfo, createguild,
  getmyguildinfo, getguildmembers, joinGuild, agreeJoinGuild, SetguildmembersData, buyGuildStore,
  BattleRewardMulti, ResetQuest, GetBattleRecord, getrune, equipEmoticon, startRandomTotalWar, noticemessage,
  CheckNoticeMessage, BattleRewardCard, GetHallofFameMain, GetHallofFameType, GetHallofFameRewardData,
  GetHallofFameReward, CoopTicketUpdate, buyPremiumEmoticon, selectCastle, changeGuildInfo,
  BattleRewardTotalWar, GetCurrentIdleRewardAmount, GetCurrentIdleReward, GetIdleReward, addBossMonster,
  getBossEventInfo, getBossEventReward, ChatReport, ChangeBattleSkin, buyBattleSkin, EnterChatRoom,
  GetRewardMissionStore, killmonster, processTutorial, EventQuestReward, FindAI, OpenEventQuest, SendFAQ,
  FAQ_Reddot, GetFAQ, SendFAQChat, GetFAQChat, SetFAQChatReading, SetFAQChatFinish, GetEventRankinList,
  GetEventRankinReward, getTempBattleReward, UpgradeCastle, changedicedeckInBuff, getBuffList, getTCPIP,
  getReturnPackage, getGuideQuest, getTutorialCardReward, changeDiceBuff, BattleRewardCardAddReward,
  AwakeDice, GetEventRankinList_Group, WakeHiddenHero, UseHiddenHero, AttendReviewEvent, getDailyChargeReward,
  UseHiddenHeroCoolItem, getContinueChargeReward, getChargeInfo, registcoupon, ExpirationHiddenHero,
  missionInfo, missionReward, remainMissionReward, getVipFreeReward, buyVipSaleRewward, ChangeSkinDice,
  SkinDiceUpgrade, GuildCharge, SetlobbyChat, GuildChargeReward, buySpecial, ProcessFriendInvite,
  processSociety, InitStore, checkReconnect, changedicedeckInFriend, buyRuradOrozStore, checkPeriodDice,
  processGacha, OpenCardBoxSpecial, GetRoyalPassSeasonData, GetRoyalPassSeasonReward, SetGraphicsTier, max,
};

// The records in the body of an HTTP answer.
enum class BT_ {
  characterdata_int, characterdata_string, characterdata_inventory_Dice, rankingdata, characterdata_time,
  characterdata_delpostbox, updateuserinfo = 10, updatestat, updatedeckinfo, updateinvenitem, updatepostbox,
  updatesendtotalpacket, updatemax = 100, changeui, showReaction, messagebox, redpointPostbox, destroyui,
  askpopup, reactionreward, updatefulldata, updateserverlist, updateuserdata, updateusercridamage,
  UpdateLocalPush = 175, messagebox_TextKey, updateAdminRealTimeCDNVersion, FAQList, FAQChatList,
  DestroyObject, UpdateStore, UpdateQuest, UpdateReddot, guildinfos, recordinfos,
  characterdata_inventory_Rune, updateUserRunePlane, updateUserRuneInven, EnterRandomTotalWar,
  UpdateUserHallofFameData, UpdateHallofFame, UpdateHallofFameTypeRank, UpdateHallofFameIndexUser,
  UpdateHallofFameReward, UpdateBossEventInfo, UpdateBattleIdle, characterdata_inventory_BigRune,
  EnterChatRoom, UpdateMissionStorePopUp, UpdateEventQuest, EnterPVP_AI, UpdateActLobby, rankingeventdata,
  SimpleTextMessage, UpgradeUserCastle, UpdateBuffinfo, UpdateRewardList, SetTCPIP, UpdateFreePackage,
  TutorialOpenEvent, UpdateGuideQuest, UpdateChangeDiceBuff, UpdateUserPunitiveDeck,
  characterdata_inventory_Punitive, PunitiveWarReward, rankingeventdata_Group, UpdateHiddenHero, SendNotice,
  characterdata_inventory_Guardian, updatechargepopup, updateHiddenHeroExtension, setDateTimeDiff,
  updatevippopup, updatereachVip, updateperiodpopup, characterdata_inventory_SkinDice, updateLobbyChat,
  AddBattleResultGridItem, NoticeDot, updateSociety, UpdatePeriodDiceEnd, characterdata_inventory_SpecialBox,
  UpdateGacha, UpdateGachaInfoData, max,
};

// The effects that a showReaction record can start.
enum class ReactionType {
  date, dateonenight, levelup, lvgradeup, killingtimecontent_search, afterevolution, gogirlfriend, viplevelup,
  cardgradeup, sound, ChaosMake, diceclassup, userclassup, dicemessagebox, openchest, buystore, buygoods,
  EquipRune, rewardGainEffect, openRuneBoxInTotalWar, combatPower, buyDiaPopup, NotEnoughDiaPopupDelete,
  buyGoldPopup, combatPowerReturnServer, PackageButtonEffectInLobby, AwakeDice, ReviewPopup, OpenEventPopup,
  SkinLevelUpgrade, RuradOrozStore, UseInventory, openGacha, max,
};

}  // namespace wire
