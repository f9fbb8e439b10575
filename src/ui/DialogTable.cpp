#include "ui/DialogTable.h"
#include "core/Texts.h"
#include "engine/Runtime.h"
#include <set>

namespace {
constexpr auto StandAlong = DialogType::StandAlong, Coexistent = DialogType::Coexistent;
using enum DialogInfo::Show;
using enum DialogInfo::Again;

// clang-format off
constexpr DialogInfo DIALOGS[] = {
	{"ChangeNameUI", "ui/change_name", StandAlong, usual, locks},
	{"BuyPsUI", "ui/buy_ps", Coexistent, usual, asks},
	{"GetSpecialShowUI", "ui/mail/shenbinghuodetishi", Coexistent, usual, locks},
	{"GetMultiSpecialShowUI", "ui/mail/multi_get_spec", Coexistent, usual, locks},
	{"ShuXingUI", "ui/shuxing", StandAlong, usual, ignored},
	{"CharacterUI", "ui/character", Coexistent, usual, locks},
	{"ComposeUI", "ui/compose", Coexistent, usual, ignored},
	{"OtherPlayerUI", "ui/other_player_info", Coexistent, scale, ignored},
	{"StrengthCompareUI", "ui/shiliduibi", Coexistent, scale, asks},
	{"MainUIEntry", "ui/gongnengjiemian", StandAlong, usual, ignored},
	{"CombatEntry", "ui/yanwuchangruko", StandAlong, usual, ignored},
	{"SettingUI", "ui/shezhi", StandAlong, usual, ignored},
	{"SystemUI", "ui/system_info", StandAlong, usual, ignored},
	{"ChooseServerUI", "ui/choose_server", StandAlong, usual, ignored},
	{"WebNoticeUI", "ui/web_notice", Coexistent, scale, ignored},
	{"DungeonEntryUI", "ui/dungeon/jinrufuben", Coexistent, none, locks},
	{"DungeonSeriesUI", "ui/dungeon/xuanzeguanka", Coexistent, usual, ignored},
	{"DungeonResultUI", "ui/dungeon/fubenjiesuan", StandAlong, none, ignored},
	{"DungeonDrawUI", "ui/dungeon/guankafanpai", StandAlong, none, ignored},
	{"DungeonFailUI", "ui/zhanbai", StandAlong, scale, ignored},
	{"DungeonRewardUI", "ui/dungeon/serie_s_reward", Coexistent, usual, ignored},
	{"DungeonStarRewardUI", "ui/dungeon/fubenjiangli", Coexistent, usual, ignored},
	{"DungeonSweepUI", "ui/dungeon/shaodang", Coexistent, usual, asks},
	{"EliteDungeonUI", "ui/jingyingfuben", Coexistent, usual, locks},
	{"ExpeditionUI", "ui/qunxiongzhulu", Coexistent, usual, asks},
	{"ExpeditionAboutUI", "ui/qunxiongzhulu_about", Coexistent, none, locks},
	{"ExpeditionBoxRewardUI", "ui/qunxiongzhulu_baoxiang", Coexistent, usual, ignored},
	{"ExpeditionBarrierUI", "ui/qunxiongzhulu_guanka", Coexistent, usual, ignored},
	{"ExpeditionRewardUI", "ui/qunxiongzhulu_jiangli", Coexistent, usual, ignored},
	{"ExpeditionTeamUI", "ui/qunxiongzhulu_duiwu", Coexistent, usual, asks},
	{"ExpeditionResultUI", "ui/qunxiongzhulu_jiesuan", StandAlong, usual, ignored},
	{"GuardBarrierEntry", "ui/guardbarrier/entry", StandAlong, usual, asks},
	{"GuardBarrierResult", "ui/guardbarrier/result", StandAlong, none, locks},
	{"TowerUI", "ui/mail/shilianzhita", Coexistent, usual, asks},
	{"TowerRewardUI", "ui/mail/tower_reward", Coexistent, scale, asks},
	{"TowerRankRewardUI", "ui/mail/towerRankReward", Coexistent, usual, locks},
	{"TowerSweepUI", "ui/mail/saodang", StandAlong, usual, ignored},
	{"TrialBarrierUI", "ui/shilianfuben_barrier", Coexistent, usual, asks},
	{"TrialDungeonUI", "ui/shilianfuben_dungeon", Coexistent, none, ignored},
	{"TrialBarrierOneKeyUI", "ui/shiliansaodang", Coexistent, usual, asks},
	{"TrialBarrierInfoUI", "ui/shilianfuben_info", Coexistent, none, ignored},
	{"ExpDungeonUI", "ui/jingyanfuben", StandAlong, usual, locks},
	{"PlayingMethod", "ui/playingmethod/wanfa", StandAlong, scale, asks},
	{"NpcDialog", "ui/npcjiaojierenwu", StandAlong, none, ignored},
	{"TaskUI", "ui/renwu", StandAlong, usual, asks},
	{"TargetUI", "ui/target/jianghulu", Coexistent, usual, asks},
	{"TalentAndSkillUI", "ui/talentAndSkill/xtianfu", StandAlong, usual, anew},
	{"GeneralUI", "ui/mingjiang", Coexistent, usual, asks},
	{"GeneralListUI", "ui/mingjiang_tujian", Coexistent, usual, ignored},
	{"GeneralDetailUI", "ui/mingjiang_xiangqing", Coexistent, usual, ignored},
	{"GeneralSkillInfoUI", "ui/mingjiang_skill_info", Coexistent, usual, ignored},
	{"GeneralUpgradeUI", "ui/mingjiang_shengji", Coexistent, usual, ignored},
	{"GeneralMaterialNumUI", "ui/mingjiang_material_num", Coexistent, usual, locks},
	{"AttackFormUI", "ui/pozheng", StandAlong, usual, asks},
	{"HandbookUI", "ui/target/gonglue", StandAlong, usual, asks},
	{"TrainingUI", "ui/yuechunqiu", StandAlong, scale, asks},
	{"EquipUI", "ui/weapon/equipui", Coexistent, usual, locks},
	{"EquipInlayUI", "ui/weapon/baoshixuanjie", Coexistent, scale, ignored},
	{"JadeStoneSuiteUI", "ui/baoshigongming", Coexistent, usual, asks},
	{"EquipInheritUI", "ui/jicheng", Coexistent, usual, locks},
	{"DecomposeUI", "ui/decompose", Coexistent, usual, ignored},
	{"WeaponUI", "ui/weapon/main", Coexistent, usual, asks},
	{"WeaponStoneUI", "ui/weapon/upgrade_stone", Coexistent, usual, asks},
	{"WeaponStoneShopUI", "ui/weapon/stone_shop", Coexistent, usual, ignored},
	{"MaterialOutPutUI", "ui/material_out_put", Coexistent, none, locks},
	{"ZuoqiUI", "ui/mount/zuoqi", Coexistent, usual, ignored},
	{"MountActiveUI", "ui/mount/mountActive", Coexistent, usual, locks},
	{"GoldTrainMountUI", "ui/yuanbaopeiyang", Coexistent, usual, ignored},
	{"MountUpgradeShow", "ui/mount/mountUpgradeShow", Coexistent, usual, locks},
	{"ZuoqiTrainShowUI", "ui/mount/mountTrainShow", Coexistent, usual, locks},
	{"buy", "ui/mount/buy", Coexistent, usual, ignored},
	{"MountBuyStone", "ui/mount/buy_stone", Coexistent, usual, ignored},
	{"ZuoqiXingxiang", "ui/mount/zuoqixingxiang", Coexistent, usual, ignored},
	{"MountEquipUI", "ui/mount/zuoqizhuangbei", Coexistent, scale, ignored},
	{"ShiningWeaponUI", "ui/wuqizhuling", StandAlong, usual, asks},
	{"WingUI", "ui/wing", StandAlong, usual, asks},
	{"TriedWingUI", "ui/wing_tried", Coexistent, usual, asks},
	{"TitleUI", "ui/titleUI", Coexistent, usual, asks},
	{"SacredWeaponUI", "ui/sacredWeapon/shenbing", Coexistent, none, asks},
	{"SacredWeaponShowUI", "ui/sacred_weapon_show", Coexistent, usual, locks},
	{"SacredWeaponSkillSettingUI", "ui/sacredWeapon/sacred_weapon_skill_setting", Coexistent, scale, ignored},
	{"SacredWeaponSelectSkillUI", "ui/sacredWeapon/sacred_weapon_select_skill", Coexistent, scale, ignored},
	{"SacredWeaponUpgradeUI", "ui/sacredWeapon/sacred_weapon_upgrade", Coexistent, none, ignored},
	{"SacredWeaponUpgradeSuccessUI", "ui/sacredWeapon/shenbing_upgrade_success", Coexistent, scale, ignored},
	{"SacredWeaponActivateUI", "ui/sacredWeapon/sacred_weapon_activate", Coexistent, scale, ignored},
	{"SacredWeaponActivateSuccessUI", "ui/sacredWeapon/shenbing_activate_success", Coexistent, scale, ignored},
	{"SacredWeaponEquipMaterialUI", "ui/sacredWeapon/sacred_weapon_equip_material", Coexistent, scale, ignored},
	{"SacredWeaponComposeUI", "ui/sacredWeapon/sacred_weapon_compose", Coexistent, none, asks},
	{"SacredWeaponDetail", "ui/sacredWeapon/sacred_matiral_detail", Coexistent, usual, locks},
	{"SacredWeaponAdviceUI", "ui/sacredWeapon/sacred_weapon_advice", Coexistent, scale, ignored},
	{"SacredWeaponBagUI", "ui/sacredWeapon/sacred_weapon_bag", Coexistent, scale, ignored},
	{"ChatUI", "ui/liaotian", Coexistent, usual, ignored},
	{"FriendUI", "ui/friend/haoyou", Coexistent, usual, asks},
	{"FriendAddUI", "ui/friend/addFriend", StandAlong, usual, ignored},
	{"FriendPrivateChat", "ui/friend/friendPrivateChat", Coexistent, scale, ignored},
	{"RecommendFriendsUI", "ui/recommend_friends", Coexistent, usual, locks},
	{"MailUI", "ui/mail/youjian", StandAlong, usual, asks},
	{"CustomerServiceUI", "ui/customer_service", StandAlong, usual, ignored},
	{"RankUI", "ui/arena/jingjichangpaihangbang", Coexistent, usual, asks},
	{"RankEntry", "ui/paihangbangzhujiemian", StandAlong, usual, asks},
	{"RankRewardUI", "ui/rankReward", Coexistent, scale, ignored},
	{"ArenaUI", "ui/arena/jingjichangxin", Coexistent, usual, asks},
	{"RingUI", "ui/yanwuchang", Coexistent, usual, asks},
	{"ArenaReportUI", "ui/arena/arenaReport", Coexistent, usual, ignored},
	{"RingReportUI", "ui/yanwuchang_report", Coexistent, usual, ignored},
	{"ArenaReward", "ui/arena/arenaReward", Coexistent, usual, asks},
	{"RingRewardUI", "ui/yanwuchang_reward", Coexistent, usual, asks},
	{"ArenaWorship", "ui/arena/mobai", Coexistent, usual, asks},
	{"ArenaResultUI", "ui/arena/jjcjiesuan", StandAlong, none, ignored},
	{"RingResultUI", "ui/yangwuchang_result", StandAlong, none, ignored},
	{"PvpResultUI", "ui/pvp_result", StandAlong, none, ignored},
	{"QiecuoResultUI", "ui/qiecuo_result", StandAlong, usual, ignored},
	{"PvpEntry", "ui/pvp_entry", StandAlong, usual, asks},
	{"PvpPositionRewardUI", "ui/pvp_position_reward", Coexistent, usual, ignored},
	{"PvpIntroductionUI", "ui/pvp_introduction", Coexistent, usual, ignored},
	{"QiecuoUI", "ui/tips/req_qiecuo_inviter", Coexistent, usual, ignored},
	{"QiecuoInviteeUI", "ui/tips/req_qiecuo_invitee", Coexistent, usual, ignored},
	{"MarsUI", "ui/zhanshensai", Coexistent, usual, asks},
	{"MarsHallOfFameUI", "ui/mingrentang", Coexistent, scale, asks},
	{"ChallengeResultUI", "ui/challengeResultUI", StandAlong, none, ignored},
	{"MultiCopyUI", "ui/multiCopy/qunyingpodi", Coexistent, none, ignored},
	{"MultiCopyInviteUI", "ui/team_dungeon_invite", Coexistent, usual, asks},
	{"MultiCopyMatchingUI", "ui/team_dungeon_matching", Coexistent, usual, ignored},
	{"MultiCopySweepUI", "ui/multiCopy/drfubensaodang", Coexistent, usual, ignored},
	{"Team3v3TeamUI", "ui/team_3v3_team_ui", Coexistent, usual, ignored},
	{"Team3v3InviteUI", "ui/team_3v3_invite", Coexistent, usual, asks},
	{"Team3v3MatchingUI", "ui/team_3v3_matching", Coexistent, usual, locks},
	{"AbyssEntryUI", "ui/abyss_entry", Coexistent, usual, locks},
	{"AbyssBarrierSelectUI", "ui/abyss_barrier_select", Coexistent, usual, ignored},
	{"AbyssInviteTeammateUI", "ui/abyss_invite_teammate", Coexistent, usual, locks},
	{"AbyssInviteListUI", "ui/abyss_invite", Coexistent, usual, asks},
	{"AbyssPauseUI", "ui/abyss_pause", StandAlong, none, asks},
	{"AbyssResultUI", "ui/abyss_result", StandAlong, none, locks},
	{"AbyssAboutUI", "ui/abyss_about", Coexistent, usual, locks},
	{"Team3v3Entry", "ui/team_3v3_entry", StandAlong, usual, asks},
	{"Team3v3ResultUI", "ui/team_3v3_result", StandAlong, none, ignored},
	{"Team3v3RankUI", "ui/team_3v3_rank", Coexistent, usual, asks},
	{"Team3v3PositionRewardUI", "ui/team_3v3_position_reward", Coexistent, usual, locks},
	{"Team3v3IntroductionUI", "ui/team_3v3_introduction", Coexistent, usual, ignored},
	{"GuildBossUI", "ui/lianmengBOSS", Coexistent, usual, asks},
	{"GuildBossRankUI", "ui/guildboss_rank", StandAlong, usual, ignored},
	{"UnionUI", "ui/union/lianmengxitong", Coexistent, usual, asks},
	{"UnionListUI", "ui/union/unionList", Coexistent, usual, asks},
	{"UnionCreateUI", "ui/union/createUnion", Coexistent, usual, ignored},
	{"UnionApplyList", "ui/union/unionApplyList", Coexistent, usual, asks},
	{"UnionSettingUI", "ui/union/unionSetting", Coexistent, usual, locks},
	{"UnionAppointo", "ui/union/appointTo", Coexistent, usual, ignored},
	{"UnionMailUI", "ui/union/lianmengyoujian", Coexistent, usual, locks},
	{"UnionDonateUI", "ui/union/unionDonate", Coexistent, usual, locks},
	{"UnionGfUI", "ui/union/unionGongfeng", Coexistent, usual, locks},
	{"UnionTechUI", "ui/union/lianmengkeji", Coexistent, usual, asks},
	{"UnionTechUpgradeUI", "ui/union/unionTechUpgrade", Coexistent, usual, locks},
	{"UnionTechDescUI", "ui/union/unionTechDesc", Coexistent, usual, locks},
	{"UnionTechAbout", "ui/union/unionTechAbout", Coexistent, usual, locks},
	{"UnionWelfareUI", "ui/union/fuliUI", Coexistent, usual, locks},
	{"UnionCallSetting", "ui/union/unionCallSetting", Coexistent, usual, locks},
	{"GuildBattleEntry", "ui/guildbattle_entry", Coexistent, usual, asks},
	{"GuildBattleLockedUI", "ui/guildbattle_locked", Coexistent, usual, ignored},
	{"GuildBattleIntroductionUI", "ui/guildbattle_introduction", Coexistent, usual, locks},
	{"GuildBattleCityDetailUI", "ui/guildbattle_citydetail", Coexistent, usual, asks},
	{"GuildBattleRewardUI", "ui/guildbattle_reward", Coexistent, usual, locks},
	{"GuildBattleMatchingUI", "ui/guildbattle_matching", Coexistent, usual, locks},
	{"GuildBattleQualifyResultUI", "ui/guildbattle_qualify_result", StandAlong, none, ignored},
	{"GuildBattleFinalSingleResultUI", "ui/guildbattle_final_single_result", StandAlong, none, ignored},
	{"GuildBattleFinalResultUI", "ui/guildbattle_final_result", Coexistent, usual, ignored},
	{"SavageAssaultResultUI", "ui/union/savageAssaultResultUI", Coexistent, scale, refills},
	{"GuildRedPacketUI", "ui/lianmenghongbao", Coexistent, usual, asks},
	{"GuildRedPacketSendUI", "ui/lianmenghongbao_send", Coexistent, usual, ignored},
	{"GuildRedPacketAboutUI", "ui/lianmenghongbao_about", Coexistent, usual, ignored},
	{"GuildRedPacketListUI", "ui/lianmenghongbao_list", Coexistent, usual, asks},
	{"GuildRedPacketDetailUI", "ui/lianmenghongbao_detail", Coexistent, usual, asks},
	{"GuildRedPacketResultUI", "ui/lianmenghongbao_result", Coexistent, usual, ignored},
	{"MallUI", "ui/mail/shangcheng", Coexistent, usual, anew},
	{"MallBuyUI", "ui/mail/mallBuy", Coexistent, scale, ignored},
	{"MallUI2", "ui/mail/shangcheng2", Coexistent, usual, asks},
	{"MysticMallUI", "ui/shenmishangren", Coexistent, usual, asks},
	{"DrawUI", "ui/mail/choujiang", Coexistent, usual, asks},
	{"DrawRewardUI", "ui/mail/drawJumpReward", Coexistent, usual, locks},
	{"RechargeUI", "ui/mail/chongzhi", Coexistent, none, anew},
	{"RechargeSuc", "ui/mail/rechargeSuc", Coexistent, usual, anew},
	{"MonthCardSuc", "ui/mail/monthCardSuc", StandAlong, usual, anew},
	{"PreferentialGiftBagUI", "ui/tehuilibao", Coexistent, scale, asks},
	{"ActShowUI", "ui/showActivities/actShowUI", Coexistent, usual, locks},
	{"ActivityAboutUI", "ui/showActivities/activityAboutUI", Coexistent, scale, ignored},
	{"ActivityRankUI", "ui/showActivities/activityRankUI", Coexistent, scale, ignored},
	{"ActivityRechargeRankRewardUI", "ui/showActivities/rechargeRankReward", Coexistent, none, asks},
	{"ShowActivities", "ui/showActivities/jingcaihuodong", Coexistent, usual, asks},
	{"WelfareUI", "ui/welfare/fuli", Coexistent, usual, asks},
	{"LoginRewardUI", "ui/denglusongdali", StandAlong, usual, asks},
	{"DrawRouletteUI", "ui/xinyudazhuanpan", StandAlong, usual, asks},
	{"FingerGuessUI", "ui/fingerGuessUI", StandAlong, scale, asks},
	{"ShootHalberdUI", "ui/yuanmensheji", Coexistent, usual, asks},
	{"WishingPoolUI", "ui/xuyuanchi", Coexistent, usual, asks},
	{"LimitedTimePurchaseUI", "ui/xianshixiangou", StandAlong, usual, asks},
	{"OneRmbActUI", "ui/showActivities/yiyuansongdali", Coexistent, usual, asks},
	{"TenYuanActivityUI", "ui/shiyuansongdali", StandAlong, usual, asks},
	{"SmallRechargeRewardUI", "ui/chongzhidazengsong", StandAlong, usual, asks},
	{"WorldBossUI", "ui/worldboss/shijieboss", StandAlong, usual, asks},
	{"WorldBossRankUI", "ui/worldboss/ranks_boss", Coexistent, usual, asks},
	{"WorldBossBattleFailUI", "ui/worldboss/battle_fail", StandAlong, usual, ignored},
	{"BeatBadBoyAboutUI", "ui/showActivities/badBoyAbout", Coexistent, usual, locks},
	{"BeatBadBoyRankUI", "ui/showActivities/ertongpaihang", Coexistent, usual, locks},
	{"BeatBadBoyRewardUI", "ui/showActivities/badBoyReward", Coexistent, usual, asks},
	{"BeatBadBoyResultUI", "ui/showActivities/beatResult", StandAlong, none, locks},
	{"DoubleSevenActUI", "ui/showActivities/qixihuodong", Coexistent, usual, asks},
	{"DoubleSevenAboutUI", "ui/showActivities/qixiAbout", Coexistent, usual, ignored},
	{"DailyTaskUI", "ui/dailyTask/richangrenwu", Coexistent, usual, asks},
	{"GambleUI", "ui/camp/gamble", Coexistent, usual, ignored},
	{"ChallengeMirrorUI", "ui/tiaozhanjingxiang", Coexistent, usual, locks},
	{"MirrorRankRewardUI", "ui/tiaozhanjingxiang_rank_reward", Coexistent, scale, ignored},
	{"MirrorResultUI", "ui/mirror_result", StandAlong, none, ignored},
	{"CampUI", "ui/camp/bingying", StandAlong, usual, asks},
	{"CampBankUI", "ui/camp/npc_duiqian", Coexistent, usual, asks},
	{"CampGambleUI", "ui/camp/gamble", Coexistent, usual, ignored},
	{"CampInvestUI", "ui/camp/invest", Coexistent, usual, ignored},
	{"CampManagerUI", "ui/camp/npc_zhushi", Coexistent, usual, asks},
	{"CampBusinessUI", "ui/camp/npc_shangren", Coexistent, usual, asks},
	{"CampUpgradeUI", "ui/camp/npc_shengji", Coexistent, usual, ignored},
	{"CampAboutUI", "ui/camp/aboutCamp", Coexistent, usual, ignored},
	{"CampWarUI", "ui/gongchengluedi", Coexistent, none, asks},
	{"CampWarResUI", "ui/gongchengluedi_resources", Coexistent, usual, ignored},
	{"CampWarInviteUI", "ui/team_3v3_invite", Coexistent, usual, asks},
	{"CampWarDLogUI", "ui/gongchengluedi_defense_log", Coexistent, usual, asks},
	{"CampWarAboutUI", "ui/gongchengluedi_about", Coexistent, usual, ignored},
	{"DemonUI", "ui/demon/xiaoxiong", Coexistent, usual, asks},
	{"DemonCallSelectionUI", "ui/demon/call_demon_selection", Coexistent, usual, ignored},
	{"DemonAccountUI", "ui/demon/result", StandAlong, none, locks},
	{"DemonResultUI", "ui/demon/demon_result", Coexistent, usual, ignored},
	{"HuntEntrance", "ui/hunt/entrance", StandAlong, usual, asks},
	{"HuntResult", "ui/hunt/result", Coexistent, none, asks},
	{"HuntScene", "ui/hunt/scene", StandAlong, usual, ignored},
	{"ParkourEntrance", "ui/parkour/entrance", Coexistent, usual, asks},
	{"ParkourRetry", "ui/parkour/retry", StandAlong, none, ignored},
	{"ParkourResult", "ui/parkour/result", StandAlong, none, asks},
	{"ParkourRanks", "ui/parkour/ranks", Coexistent, scale, asks},
	{"ParkourShop", "ui/parkour/shop", Coexistent, scale, locks},
	{"EatingGameUI", "ui/eatingGame/shenxianji", StandAlong, usual, asks},
};

// All screens of a line may be open together. In a line with a colon, only the first screen may be open together with
// each of the others.
// A dialog is identified by its layout, so a line also applies to other screens with the same layout. For example,
// GambleUI and CampGambleUI share one. This does no harm, since the screens that open them close each other.
constexpr const char *TOGETHER[] = {
	"DungeonEntryUI: DungeonSeriesUI DungeonSweepUI DungeonRewardUI DungeonStarRewardUI BuyPsUI TargetUI",
	"DungeonSeriesUI: DungeonSweepUI DungeonRewardUI BuyPsUI TargetUI",
	"EliteDungeonUI: DungeonSweepUI DungeonRewardUI DungeonStarRewardUI BuyPsUI",
	"BuyPsUI: DungeonSweepUI ExpDungeonUI",
	"WeaponUI: WeaponStoneUI WeaponStoneShopUI",
	"ZuoqiUI: ZuoqiTrainShowUI MountUpgradeShow MountActiveUI MountEquipUI GoldTrainMountUI",
	"ArenaUI: RankUI WelfareUI ArenaReportUI ArenaWorship MallUI ArenaReward",
	"WorldBossUI: WorldBossRankUI",
	// The expedition's dialogs stay open over its map, and so do those for choosing its generals.
	"ExpeditionUI ExpeditionAboutUI ExpeditionBoxRewardUI ExpeditionBarrierUI ExpeditionRewardUI ExpeditionTeamUI",
	"GeneralUI GeneralListUI GeneralDetailUI GeneralSkillInfoUI",
	"GeneralUI GeneralUpgradeUI GeneralMaterialNumUI",
	"ExpeditionUI: GeneralUI GeneralListUI GeneralDetailUI GeneralSkillInfoUI GeneralUpgradeUI GeneralMaterialNumUI",
	"TowerUI: TowerRewardUI TowerRankRewardUI",
	"TrialBarrierUI: TrialDungeonUI TrialBarrierOneKeyUI TrialBarrierInfoUI",
	"EquipUI: EquipInlayUI MaterialOutPutUI MallUI MultiCopyUI",
	"CharacterUI: EquipInheritUI JadeStoneSuiteUI TitleUI",
	"SacredWeaponUI SacredWeaponUpgradeUI SacredWeaponUpgradeSuccessUI SacredWeaponEquipMaterialUI SacredWeaponComposeUI",
	"SacredWeaponUI SacredWeaponSkillSettingUI SacredWeaponSelectSkillUI SacredWeaponActivateUI SacredWeaponActivateSuccessUI",
	"SacredWeaponUI: SacredWeaponBagUI",
	// Screens that list the sources of an item stay open if a link in them leads to the shop, the lottery or the team
	// dungeons.
	"MallUI: MaterialOutPutUI SacredWeaponComposeUI SacredWeaponUpgradeUI SacredWeaponUI",
	"DrawUI: MaterialOutPutUI SacredWeaponComposeUI SacredWeaponUpgradeUI SacredWeaponUI DrawRewardUI",
	"MultiCopyUI: MaterialOutPutUI SacredWeaponComposeUI SacredWeaponUpgradeUI SacredWeaponUI",
	"RingUI: RingReportUI RingRewardUI RankUI",
	// Closing these screens leaves a queue or a team, so dialogs that open over them must not close them.
	"PvpEntry: PvpPositionRewardUI PvpIntroductionUI MallUI",
	"MarsUI: RankRewardUI MarsHallOfFameUI",
	"MultiCopyUI: MultiCopyInviteUI MultiCopyMatchingUI MultiCopySweepUI",
	"Team3v3Entry: Team3v3TeamUI Team3v3InviteUI Team3v3MatchingUI Team3v3RankUI Team3v3PositionRewardUI Team3v3IntroductionUI",
	"Team3v3TeamUI Team3v3InviteUI Team3v3MatchingUI",
	"AbyssEntryUI AbyssBarrierSelectUI AbyssInviteTeammateUI AbyssInviteListUI",
	// A reply also refreshes the guild screens below the dialog that sent the request, so all of them stay open.
	"UnionUI UnionApplyList UnionSettingUI UnionAppointo UnionMailUI UnionDonateUI UnionGfUI UnionTechUI UnionTechUpgradeUI "
	"UnionTechDescUI UnionTechAbout UnionWelfareUI GuildBossUI UnionCallSetting MallUI "
	"GuildRedPacketUI GuildRedPacketSendUI GuildRedPacketAboutUI GuildRedPacketListUI GuildRedPacketDetailUI "
	"GuildRedPacketResultUI GuildBattleEntry GuildBattleLockedUI GuildBattleIntroductionUI "
	"GuildBattleCityDetailUI GuildBattleRewardUI GuildBattleMatchingUI",
	"UnionListUI: UnionCreateUI",
	"ShootHalberdUI: MallUI2",
	"ShowActivities: MallUI2 ActShowUI ActivityRechargeRankRewardUI BeatBadBoyAboutUI BeatBadBoyRankUI BeatBadBoyRewardUI",
	"BeatBadBoyAboutUI: BeatBadBoyRewardUI",
	"DailyTaskUI: GambleUI ChallengeMirrorUI MirrorRankRewardUI MallUI",
	"ChallengeMirrorUI: MirrorRankRewardUI",
	"CampUI CampGambleUI CampInvestUI CampManagerUI CampBusinessUI CampUpgradeUI CampAboutUI CampWarUI CampWarResUI "
	"CampWarInviteUI CampWarDLogUI CampWarAboutUI",
	"WorldBossBattleFailUI: WorldBossRankUI",
};

// These screens never close other dialogs when they open. They open by themselves, on a message from the server, or
// from buttons in many screens.
constexpr const char *HIDE_NOTHING =
	"RechargeUI RechargeSuc GuildBattleFinalResultUI RecommendFriendsUI ActivityAboutUI ActivityRankUI TriedWingUI "
	"SavageAssaultResultUI DemonUI DemonCallSelectionUI DemonResultUI QiecuoUI QiecuoInviteeUI GetSpecialShowUI ChatUI "
	"FriendPrivateChat OtherPlayerUI StrengthCompareUI ComposeUI SacredWeaponDetail PreferentialGiftBagUI "
	"SacredWeaponShowUI MallBuyUI CampBankUI";

// Overrides both tables above: these pairs are never open together. The screens link to each other, and a link to a
// screen that is still open would not open it anew.
constexpr const char *APART[] = {
	"DailyTaskUI: CharacterUI EquipUI ArenaUI DungeonEntryUI",
	"UnionListUI: UnionUI",
	"SacredWeaponUI: DungeonSeriesUI DungeonSweepUI",
	"GeneralUpgradeUI: GeneralListUI GeneralDetailUI",
	"EquipUI: DrawUI MysticMallUI",
	"GetSpecialShowUI: SacredWeaponUI GeneralUI",
	"GuildBattleMatchingUI: GuildBattleFinalSingleResultUI",
};

// Screens that may also open during fights: results and pauses, chat and player details, the store and its receipts.
constexpr const char *IN_FIGHTS =
	"DungeonResultUI DungeonDrawUI DungeonFailUI ExpeditionResultUI GuardBarrierResult ArenaResultUI RingResultUI "
	"PvpResultUI QiecuoResultUI MirrorResultUI ChallengeResultUI DemonAccountUI BeatBadBoyResultUI GuildBossRankUI "
	"WorldBossRankUI WorldBossBattleFailUI SavageAssaultResultUI ParkourRetry ParkourResult AbyssPauseUI AbyssResultUI "
	"Team3v3ResultUI GuildBattleQualifyResultUI GuildBattleFinalSingleResultUI GuildBattleFinalResultUI "
	"GuildBattleMatchingUI ChatUI FriendPrivateChat OtherPlayerUI StrengthCompareUI RechargeUI RechargeSuc MonthCardSuc "
	"SystemUI";
// clang-format on

// All pairs of layouts that the lines describe, in both orders.
template <size_t N> std::set<std::pair<std::string_view, std::string_view>> listPairs(const char *const (&lines)[N])
{
	std::set<std::pair<std::string_view, std::string_view>> pairs;
	for(const std::string line : lines) {
		const bool pairsOnlyFirst = line.find(':') != line.npos;
		const auto names = split(line, ": ");
		const size_t firstNames = pairsOnlyFirst ? 1 : names.size();
		for(size_t first = 0; first < firstNames; first++)
			for(size_t second = first + 1; second < names.size(); second++) {
				const std::string_view firstLayout = getDialogInfo(names[first]).layout;
				const std::string_view secondLayout = getDialogInfo(names[second]).layout;
				pairs.emplace(firstLayout, secondLayout);
				pairs.emplace(secondLayout, firstLayout);
			}
	}
	return pairs;
}

std::set<std::string_view> listLayouts(const char *names)
{
	std::set<std::string_view> layouts;
	for(auto &name : split(names, " "))
		layouts.insert(getDialogInfo(name).layout);
	return layouts;
}

struct Coexistence {
	std::set<std::pair<std::string_view, std::string_view>> together = listPairs(TOGETHER), apart = listPairs(APART);
	std::set<std::string_view> hideNothing = listLayouts(HIDE_NOTHING), inFights = listLayouts(IN_FIGHTS);
};
}

std::span<const DialogInfo> allDialogs()
{
	return DIALOGS;
}

const DialogInfo &getDialogInfo(std::string_view name)
{
	const auto it = std::find_if(std::begin(DIALOGS), std::end(DIALOGS), [&](auto &info) { return info.name == name; });
	if(it == std::end(DIALOGS))
		throw std::logic_error(std::string(name) + " is not in the table of dialogs");
	return *it;
}

bool staysOpenBeside(std::string_view open, std::string_view newcomer)
{
	const auto &table = the<Coexistence>();
	if(table.apart.contains({open, newcomer}))
		return false;
	return table.hideNothing.contains(newcomer) || table.together.contains({open, newcomer});
}

bool mayOpenDuringFights(std::string_view layout)
{
	return the<Coexistence>().inFights.contains(layout);
}
