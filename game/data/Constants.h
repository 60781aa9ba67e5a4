#pragma once
#include <string>

// The fixed names, codes and limits that many parts of the game share.
namespace duskvale::Constants {

// The game server's base address, a setting of the build; its path ends in "/server/client/".
inline std::string server = "http://127.0.0.1:8080/server/client/";
// The application's version text, such as "2.4.0".
inline const std::string GameVersion = "2.4.0";

inline constexpr long long soulMaxHours = 7;
inline constexpr int RuneMaxScore = 5;
inline constexpr int CardHeight = 208;
inline constexpr int CardWidth = 156;
inline constexpr int AdBaseCoin = 100;
inline constexpr int GameMode = 1;
inline constexpr int EndlessMaxLevel = 10;
inline constexpr int MaxCardLv = 5;
inline constexpr int QuestionRewardStep = 5;
inline constexpr int FuWenStarMax = 4;
inline constexpr int FuWenQualityMax = 4;

// Names of the game's shader properties.
namespace ShaderProperty {
inline constexpr const char* Pos = "_Pos";
inline constexpr const char* Scale = "_Scale";
inline constexpr const char* Color = "_Color";
inline constexpr const char* Width = "_Width";
inline constexpr const char* OtherTex = "_OtherTex";
inline constexpr const char* OtherTexUV = "_OtherTexUV";
inline constexpr const char* MainTexUV = "_MainTexUV";
inline constexpr const char* Step = "_Step";
}  // namespace ShaderProperty

// The crystal colours of a role.
namespace Crystal {
inline constexpr int Count = 3;
inline constexpr int Red = 0;
inline constexpr int Yellow = 1;
inline constexpr int Blue = 2;
}  // namespace Crystal

// Bus events of the player's role.
namespace RoleEvent {
inline constexpr const char* RoleHpChange = "RoleHpChange";
inline constexpr const char* RoleMaxHpChange = "RoleMaxHpChange";
inline constexpr const char* RoleArmorChange = "RoleArmorChange";
inline constexpr const char* RoleTagChange = "RoleTagChange";
inline constexpr const char* RoleStepChange = "RoleStepChange";
inline constexpr const char* RoleHandCardChange = "RoleHandCardChange";
inline constexpr const char* RoleCoinChange = "RoleCoinChange";
inline constexpr const char* RoleDollUpdate = "RoleDollUpdate";
inline constexpr const char* RoleDodge = "RoleDodge";
inline constexpr const char* CrystalAdd = "crystalAdd";
inline constexpr const char* RoleWeaponChange = "roleWeaponChange";
inline constexpr const char* RoleWeaponValChange = "weaponValChange";
}  // namespace RoleEvent

// Bus events of the board and its cards.
namespace Event {
inline constexpr const char* SyncTimeSuc = "syncTimeSuc";
inline constexpr const char* CardEffect = "cardEffect";
inline constexpr const char* CardBeEaten = "cardBeEaten";
inline constexpr const char* CardUpgrade = "cardUpgrade";
inline constexpr const char* GameOver = "gameOver";
inline constexpr const char* RoleInfoChange = "RoleInfoChange";
inline constexpr const char* CardTagChange = "CardTagChange";
inline constexpr const char* NextLevel = "nextLevel";
inline constexpr const char* Resurrection = "resurrection";
inline constexpr const char* CardInfoChange = "cardInfoChange";
inline constexpr const char* CardValueChange = "cardValueChange";
inline constexpr const char* MapDataChange = "mapDataChange";
inline constexpr const char* CardDie = "cardDie";
inline constexpr const char* AdCardCountChange = "accc";
inline constexpr const char* PlayerAttack = "playerAttack";
inline constexpr const char* QiangHuaZhiXiChange = "qhzxChange";
}  // namespace Event

// Bus events of screens and game flow.
namespace GameEvent {
inline constexpr const char* OpenLobby = "OpenLobby";
inline constexpr const char* InGame = "InGame";
inline constexpr const char* ExitGame = "ExitGame";
inline constexpr const char* MoveComplete = "MoveComplete";
inline constexpr const char* BossActionAlamasu = "BossActionAlamasu";
inline constexpr const char* BloodDot = "BloodDot";
inline constexpr const char* OpenChapterSelect = "OpenChapterSelect";
inline constexpr const char* OpenRoleSelect = "OpenRoleSelect";
inline constexpr const char* OpenUpgradeRole = "OpenUpgradeRole";
inline constexpr const char* OpenFuwenPanel = "OpenFuwenPanel";
inline constexpr const char* OpenUpgrade = "OpenUpgrade";
inline constexpr const char* OpenUpgradeConfirm = "OpenUpgradeConfirm";
inline constexpr const char* OpenEndlessBuffPanel = "OpenEndlessBuffPanel";
inline constexpr const char* OpenDayMainPanel = "OpenDayMainPanel";
inline constexpr const char* OpenDayPanel = "OpenDayPanel";
inline constexpr const char* OpenDay7 = "OpenDay7";
inline constexpr const char* OpenCardGroupList = "OpenCardGroupList";
inline constexpr const char* OpenCardGroupEdit = "OpenCardGroupEdit";
inline constexpr const char* OpenUnlockCard = "OpenUnlockCard";
inline constexpr const char* CloseUnlockCard = "CloseUnlockCard";
inline constexpr const char* OpenChouKa = "OpenChouKa";
inline constexpr const char* CloseEndlessBuffPanel = "CloseEndlessBuffPanel";
inline constexpr const char* CardUpgradeSuccess = "CardUpgradeSuccess";
inline constexpr const char* UpgradeStore = "UpgradeStore";
inline constexpr const char* NormalStore = "NormalStore";
inline constexpr const char* CardLimit = "CardLimit";
inline constexpr const char* GuideComplete = "GuideComplete";
inline constexpr const char* CrystalCombineCompleted = "CrystalCombineCompleted";
inline constexpr const char* AnswerCompleted = "AnswerCompleted";
inline constexpr const char* RefreshRoleViewFuwen = "RefreshRoleViewFuwen";
inline constexpr const char* RefreshRoleViewUpgradeRed = "RefreshRoleViewUpgradeRed";
inline constexpr const char* RefreshRoleViewOther = "RefreshRoleViewOther";
inline constexpr const char* RefreshHunhuo = "RefreshHunhuo";
inline constexpr const char* RefreshAchieveRed = "RefreshAchieveRed";
inline constexpr const char* RefreshSoulRed = "RefreshSoulRed";
inline constexpr const char* RefreshPartRed = "RefreshPartRed";
inline constexpr const char* RefreshPart = "RefreshPart";
inline constexpr const char* NewGameStart = "newGameStart";
inline constexpr const char* OpenSoulPanel = "OpenSoulPanel";
inline constexpr const char* OpenShoujiPanel = "OpenShoujiPanel";
inline constexpr const char* StartFuwenGuide = "StartFuwenGuide";
inline constexpr const char* EndlessBuffChange = "endlessBuffChange";
inline constexpr const char* OpenQianghuaShuxingPanel = "OpenQianghuaShuxingPanel";
inline constexpr const char* OpenEndlessRewardBoxPanel = "OpenEndlessRewardBoxPanel";
inline constexpr const char* OpenEndlessSelectPanel = "OpenEndlessSelectPanel";
inline constexpr const char* OpenCardDescribe = "OpenCardDescribe";
inline constexpr const char* CloseCardDescribe = "CloseCardDescribe";
inline constexpr const char* NeedCloseCardDescribe = "NeedCloseCardDescribe";
inline constexpr const char* NeedCloseUpgradeConfirm = "NeedCloseUpgradeConfirm";
inline constexpr const char* CloseChouKaReward = "CloseChouKaReward";
inline constexpr const char* EndlessMaxStepChange = "EndlessMaxStepChange";
inline constexpr const char* CardScoreChange = "CardScoreChange";
inline constexpr const char* AllScoreChange = "AllScoreChange";
inline constexpr const char* NeedRefreshTaskTab = "NeedRefreshTaskTab";
inline constexpr const char* OperateComplete = "opComplete";
inline constexpr const char* AttackComplete = "AttackComplete";
inline constexpr const char* RoleExpChange = "RoleExpChange";
inline constexpr const char* UserInfoChange = "UserInfoChange";
inline constexpr const char* UserGoodsChange = "userGoodsChange";
inline constexpr const char* JiYiChange = "jiYiChange";
inline constexpr const char* CollectRewardChange = "CollectRewardChange";
inline constexpr const char* SoulChange = "soulChange";
inline constexpr const char* AchieveChange = "achieveChange";
inline constexpr const char* CardStateChange = "cardStateChange";
inline constexpr const char* CardUnlock = "cardUnlock";
inline constexpr const char* UserRoleChange = "userRoleChange";
inline constexpr const char* UserFuWenChange = "userFuWenChange";
inline constexpr const char* UserChapterChange = "userChapterChange";
inline constexpr const char* RoleUpgrade = "roleUpgrade";
inline constexpr const char* GameConfigSyncComplete = "GameConfigSyncComplete";
inline constexpr const char* CheckCodeSendSuc = "checkCode";
inline constexpr const char* EquipCard = "EquipCard";
inline constexpr const char* OnAddEquip = "OnAddEquip";
inline constexpr const char* UnloadCard = "UnloadCard";
inline constexpr const char* RefreshCardGroupData = "RefreshCardGroupData";
inline constexpr const char* RefreshCardScore = "RefreshCardScore";
inline constexpr const char* CardGroupChangeName = "CardGroupChangeName";
inline constexpr const char* CardGroupSelectChange = "CardGroupSelectChange";
inline constexpr const char* RefreshRankRewardState = "RefreshRankRewardState";
inline constexpr const char* RefreshMallData = "RefreshMallData";
inline constexpr const char* CloseRewardPanel = "CloseRewardPanel";
inline constexpr const char* MailMsg = "MailMsg";
inline constexpr const char* SelectRole = "SelectRole";
inline constexpr const char* PurchaseDailyGift = "PurchaseDailyGift";
inline constexpr const char* NowTurnRoleChange = "nowTurnUserChange";
inline constexpr const char* HandleDirChange = "HandleDirChange";
inline constexpr const char* HandleMove = "HandleMove";
inline constexpr const char* HandleCancelMove = "HandleCancelMove";
inline constexpr const char* HandleEndMove = "HandleEndMove";
inline constexpr const char* HandleTouch = "HandleTouch";
inline constexpr const char* HandleClick = "HandleClick";
inline constexpr const char* MapRecoverComplete = "MapRecoverComplete";
inline constexpr const char* RefreshAllHandCard = "RefreshAllHandCard";
inline constexpr const char* ExePvpAction = "ExePvpAction";
inline constexpr const char* PvpTimeChange = "PvpTimeChange";
inline constexpr const char* PvpReconnect = "PvpReconnect";
inline constexpr const char* OpenPvpWindow = "OpenPvpWindow";
inline constexpr const char* OpenPvpGuideWindow = "OpenPvpGuideWindow";
}  // namespace GameEvent

// Interface elements that tutorial steps point at.
namespace GuideTargetId {
inline constexpr int BloodDot = 110;
inline constexpr int Armor = 120;
inline constexpr int Store = 20;
inline constexpr int EquipNum = 10180001;
inline constexpr int HP = 102;
inline constexpr int STEP = 100;
inline constexpr int HC = 101;
inline constexpr int MainUIPartBtn = 1000;
inline constexpr int MainUISoulBtn = 1001;
inline constexpr int SoulPanelOriginBtn = 1003;
inline constexpr int SoulPanelRewardBtn = 1004;
inline constexpr int ShoujiPanelOriginBtn = 1005;
inline constexpr int ShoujiPanelRewardBtn = 1006;
inline constexpr int Role1Fuwen1Btn = 1007;
inline constexpr int QianghuaShuxingPanelCloseBtn = 1008;
inline constexpr int EndlessStar = 1009;
inline constexpr int EndlessBox = 1010;
inline constexpr int EndlessRewardClose = 1011;
inline constexpr int EndlessSelectRewardList = 1012;
inline constexpr int EndlessSelectRankBtn = 1012001;
inline constexpr int EndlessSelectStars = 1012002;
inline constexpr int EndlessSelectCeng = 1012003;
inline constexpr int EndlessSelectTiaozhan = 1012004;
inline constexpr int EndlessShilian = 1013;
inline constexpr int CardDescribeWindowValueBg = 1014;
inline constexpr int CardDescribeWindowText = 1015;
inline constexpr int CardDescribeWindowSkill = 1016;
inline constexpr int CardDescribeWindowClose = 1017;
inline constexpr int CardDescribeWindowBufferList = 1017001;
inline constexpr int SelectChapgerLevel = 1018;
inline constexpr int SelectChapgerNandu = 1019;
inline constexpr int SelectChapgerHunhuo = 1020;
inline constexpr int SelectChapgerEnter = 1021;
inline constexpr int SelectChapgerWindow = 1022;
inline constexpr int SelectChapgerBOSS = 1023;
inline constexpr int SelectChapgerBack = 1023001;
inline constexpr int SelectChapgerBossReward = 1023002;
inline constexpr int RoleSelectStartBtn = 1024;
inline constexpr int RoleSelectProperty = 1025;
inline constexpr int RoleSelectUpgradeBtn = 1026;
inline constexpr int RoleUpgrade_shuxing = 1027;
inline constexpr int RoleUpgrade_jingyan = 1028;
inline constexpr int RoleUpgrade_wuping = 1029;
inline constexpr int RoleUpgrade_shengjianniu = 1030;
inline constexpr int FuwenPanel_EquipBtn = 1031;
inline constexpr int FuwenPanel_Property = 1032;
inline constexpr int UpgradeStore_Items = 1033;
inline constexpr int UpgradeStore_Goods = 1034;
inline constexpr int UpgradeStoreConfirm_Card = 1035;
inline constexpr int UpgradeStoreConfirm_Now = 1036;
inline constexpr int UpgradeStoreConfirm_Next = 1037;
inline constexpr int UpgradeStoreConfirm_Cost = 1038;
inline constexpr int UpgradeStoreConfirm_RemarkList = 1039;
inline constexpr int UpgradeStoreConfirm_PushToGroup = 1040;
inline constexpr int UpgradeStoreConfirm_Qianghua = 1040001;
inline constexpr int UpgradeStoreConfirm_Close = 1040002;
inline constexpr int EndlessBuffItems = 1041;
inline constexpr int EndlessBuffNextBtn = 1042;
inline constexpr int LobbyWindowWJMS = 121;
inline constexpr int LobbyWindowUpgradeBtn = 111;
inline constexpr int LobbyWindowTaskBtn = 1043;
inline constexpr int LobbyWindowLevelBtn = 1043001;
inline constexpr int LobbyWindowChouKaBtn = 1043002;
inline constexpr int DayMainPanelOk = 1044;
inline constexpr int DayMainPanel = 1045;
inline constexpr int Day7Btn1 = 1046;
inline constexpr int CardGroupAddGroup = 1047;
inline constexpr int UnlockCardList = 1048;
inline constexpr int UnlockCardCloseBtn = 1049;
inline constexpr int CardGroupCardDuanJian = 1050;
inline constexpr int CardGroupCardList = 1052;
inline constexpr int CardGroupFilter = 1053;
inline constexpr int CardGroupIn = 1054;
inline constexpr int CardGroupClose = 1055;
inline constexpr int CardGroupRedPoint = 1055001;
inline constexpr int RoleSelectViewGroupBtn = 1056;
inline constexpr int ChouKaOneBtn = 1057;
inline constexpr int ChouKaRole = 1058;
inline constexpr int ChouKaBook = 1059;
inline constexpr int PvpSelectRoleBtn = 1060;
inline constexpr int PvpSelectCardGroup = 1061;
inline constexpr int PvpStartBtn = 1062;
inline constexpr int PvpGuideGameWindow = 1063;
inline constexpr int PvpGuideGameSelfRole = 1064;
inline constexpr int PvpGuideGameOtherRole = 1065;
inline constexpr int PvpGuideGameOtherInfo = 1066;
inline constexpr int PvpGuideGameTime = 1067;
}  // namespace GuideTargetId

}  // namespace duskvale::Constants
