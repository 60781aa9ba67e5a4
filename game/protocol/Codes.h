#pragma once

// The numbers that tell messages of the server apart.
namespace duskvale::Constants {

// Response codes of the server.
namespace ReceiveEventCode {
inline constexpr int OtherLogined = 1;
inline constexpr int LoginResult = 10000;
inline constexpr int UpgradeCardResult = 10001;
inline constexpr int MergeResult = 10003;
inline constexpr int CheckCodeSendSuc = 10004;
inline constexpr int StepChangeResult = 10005;
inline constexpr int RankData = 10006;
inline constexpr int TodayChallenge = 10007;
inline constexpr int StoreRefreshResult = 10008;
inline constexpr int BuyGoodsResult = 10009;
inline constexpr int UnlockRoleResult = 10010;
inline constexpr int ChouKaReceived = 10011;
inline constexpr int UserDataVersion = 20000;
inline constexpr int UserAchieveData = 20001;
inline constexpr int UserAchieveChange = 20002;
inline constexpr int UserJiYiData = 20003;
inline constexpr int UserJiYiChange = 20004;
inline constexpr int UserMonsterData = 20005;
inline constexpr int UserMonsterChange = 20006;
inline constexpr int UserCollectData = 20007;
inline constexpr int UserCollectChange = 20008;
inline constexpr int UserGameGoodsData = 20009;
inline constexpr int UserInfo = 200010;
inline constexpr int HunHuoData = 20011;
inline constexpr int UserFuWenData = 20012;
inline constexpr int UserFuWenChange = 20013;
inline constexpr int UserRoleData = 20014;
inline constexpr int UserRoleChange = 20015;
inline constexpr int UserCardData = 20016;
inline constexpr int UserCardChange = 20017;
inline constexpr int UserChapterData = 20018;
inline constexpr int UserChapterChange = 20019;
inline constexpr int UserStatisticsData = 20020;
inline constexpr int UserStatisticsChange = 20021;
inline constexpr int GuideComplete = 20022;
inline constexpr int UserCardSetData = 20023;
inline constexpr int UserCardSetChange = 20024;
inline constexpr int UserGameGoodsChange = 20025;
inline constexpr int SwitchCardSet = 20026;
inline constexpr int FuWenUpgradeResult = 20032;
inline constexpr int LotteryData = 20027;
inline constexpr int UserMailList = 20028;
inline constexpr int MailInfo = 20029;
inline constexpr int MailRewardResult = 20030;
inline constexpr int MailDelResult = 20031;
inline constexpr int UserGoodsChangeResult = 20040;
inline constexpr int SyncDataResult = 29999;
inline constexpr int RewardResult = 30000;
inline constexpr int RoleUpgradeResult = 30001;
inline constexpr int GameStart = 30002;
inline constexpr int AdCheckResult = 30003;
inline constexpr int GameOver = 30004;
inline constexpr int GetSoulReward = 30005;
inline constexpr int CardScore = 30006;
inline constexpr int DayTaskStatusChange = 30007;
inline constexpr int WeekTaskStatusChange = 30008;
inline constexpr int LoginTaskStatusChange = 30009;
inline constexpr int MallChange = 30010;
inline constexpr int UserShenMiMallChange = 30011;
inline constexpr int MTimeChange = 30012;
inline constexpr int SoulProduceChange = 30013;
inline constexpr int MallLvChange = 30014;
inline constexpr int PvpReport = 30016;
inline constexpr int OperateFail = 999998;
inline constexpr int TokenError = 999997;
inline constexpr int ServerError = 999999;
inline constexpr int UserHuanShiMallChange = 30017;
inline constexpr int UserLiBaoMallChange = 30018;
inline constexpr int UserActiveRewardChange = 30019;
inline constexpr int OrderWaitPay = 30020;
inline constexpr int Zones = 30021;
inline constexpr int PvpRecord = 30022;
}  // namespace ReceiveEventCode

// Why the server refused, where the game does more than show the message of the answer.
namespace ReplyStatus {
inline constexpr int Refused = 1;
inline constexpr int LoginFailed = 3;
inline constexpr int SoulKnown = 306;
inline constexpr int GoodsMissing = 500;
inline constexpr int StaminaMissing = 703;
inline constexpr int StoreRefreshRefused = 704;
}  // namespace ReplyStatus

// Message types sent over the match socket.
namespace SocketSendEvent {
inline constexpr short Login = 101;
inline constexpr short Match = 102;
inline constexpr short Action = 103;
inline constexpr short CancelMatch = 104;
inline constexpr short HeartBeat = 1;
}  // namespace SocketSendEvent

// Message types received over the match socket.
namespace SocketReceiveEvent {
inline constexpr short LoginSuc = 601;
inline constexpr short GameStart = 602;
inline constexpr short Action = 603;
inline constexpr short GameOver = 604;
inline constexpr short TIME_OUT = 605;
inline constexpr short Waiting = 606;
inline constexpr short LoginFail = 901;
inline constexpr short CancelMatchSuc = 607;
inline constexpr short GameHistory = 608;
inline constexpr short ERROR = 905;
inline constexpr short GameOvered = 904;
inline constexpr short HeartBeat = 1;
}  // namespace SocketReceiveEvent

}  // namespace duskvale::Constants
