// Commands and messages for battles, matchmaking and chat. Messages contain these numbers: never change one.
#pragma once

namespace wire {

// The first value of a command on a TCP connection.
enum class Totalpacket_type_battle {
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
  pt_PingCheckBattle, pt_CopySpawnRune, pt_EnterChatRoom = 100, pt_SendChat, pt_ExitChatRoom,
  pt_getFixedChatRoomList, pt_EndChatGameRoom, pt_changeChatRoom, pt_UpdateChat, pt_SendFriendChat,
  pt_SendFriendinvite, pt_JoinChatRoom, pt_RejectFriendinvite, pt_RefreshFriend, pt_UpdateFriendList,
  pt_SetUserState, pt_UpdateLobbyReddot, pt_HeardFriendChat, Max,
};

// The messages that a TCP server sends.
enum class BT_battle {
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
  streamdataTotalTime_Speed, sendBattleChat, pongMatch, pongChat, pongBattle, EnterChatRoom = 100, ChatData,
  ChatRoomList, SendChatBattle, StartPVP_AI, StartMulti_AI, sendFriendChat, sendFriendChatWebServer,
  sendFriendinvite, sendFriendinviteWebServer, rejectFriendinvite, refreshFriend, setFriendState, heardFriendChat,
};

// The stages of a battle between players. The server switches from one to the next.
enum class stage_type {
  none, normal, finish, bosstime, tolobby, startwave, bossspawn_prevReaction, bossspawn, cancel, giveUp, readyToStart,
  pause, reconnect,
};

}  // namespace wire
