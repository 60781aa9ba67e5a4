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
