/*
 * Holds the fixed table of dialogs and decides from it which open dialogs may stay when another
 * one opens. getDialogInfo turns a screen's name into its row. staysOpenBeside takes the rows of
 * an open dialog and of the newcomer, and looks at the newcomer's type, then at its flags, and
 * last at the lists GROUPS and COMPANIONS. Rows are found by name, but the lists are compared by
 * layout path. Everything here is constant, so the functions can be called in any order, and
 * references to rows stay valid for the whole run.
 */
#include "ui/DialogTable.h"
#include <algorithm>
#include <initializer_list>
#include <stdexcept>
#include <string>

namespace {
// Short names for the rows below, as the using lines provide them for the other columns. A row
// gives the name, the layout, the type, the show animation, the reaction to being opened again
// and, if needed, the flags. The type and the flags decide what a dialog does to the others when
// it opens, so a change there also changes which entries of GROUPS and COMPANIONS have an effect.
constexpr auto StandAlong = DialogType::StandAlong, Coexistent = DialogType::Coexistent;
using enum DialogInfo::Flags;
using enum DialogInfo::Show;
using enum DialogInfo::Again;

// What happens to the open dialogs when another one opens:
// - a StandAlong dialog closes all of them
// - a dialog with HIDES_NOTHING closes none; ANNOUNCEMENT is an exception
// - any other Coexistent dialog closes those that GROUPS and COMPANIONS don't name together with it
// Only dialogs with the `usual` animation also let the town's HUD slide away.
// clang-format off
constexpr DialogInfo DIALOGS[] = {
	{"ChangeNameUI", "ui/change_name", StandAlong, usual, locks},
	{"BuyPsUI", "ui/buy_ps", Coexistent, usual, asks},
	{"GetSpecialShowUI", "ui/mail/shenbinghuodetishi", Coexistent, usual, locks, HIDES_NOTHING},
	{"GetMultiSpecialShowUI", "ui/mail/multi_get_spec", Coexistent, usual, locks},
	{"ShuXingUI", "ui/shuxing", StandAlong, usual, ignored},
	{"CharacterUI", "ui/character", Coexistent, usual, locks},
	{"ComposeUI", "ui/compose", Coexistent, usual, ignored, HIDES_NOTHING},
	{"OtherPlayerUI", "ui/other_player_info", Coexistent, scale, ignored, HIDES_NOTHING | IN_FIGHTS},
	{"StrengthCompareUI", "ui/shiliduibi", Coexistent, scale, asks, HIDES_NOTHING | IN_FIGHTS},
	{"MainUIEntry", "ui/gongnengjiemian", StandAlong, usual, ignored},
	{"CombatEntry", "ui/yanwuchangruko", StandAlong, usual, ignored},
	{"SettingUI", "ui/shezhi", StandAlong, usual, ignored},
	{"SystemUI", "ui/system_info", StandAlong, usual, ignored, IN_FIGHTS},
	{"ChooseServerUI", "ui/choose_server", StandAlong, usual, ignored},
	{"WebNoticeUI", "ui/web_notice", Coexistent, scale, ignored},
	{"DungeonEntryUI", "ui/dungeon/jinrufuben", Coexistent, none, locks},
	{"DungeonSeriesUI", "ui/dungeon/xuanzeguanka", Coexistent, usual, ignored},
	{"DungeonResultUI", "ui/dungeon/fubenjiesuan", StandAlong, none, ignored, IN_FIGHTS},
	{"DungeonDrawUI", "ui/dungeon/guankafanpai", StandAlong, none, ignored, IN_FIGHTS},
	{"DungeonFailUI", "ui/zhanbai", StandAlong, scale, ignored, IN_FIGHTS},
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
	{"ExpeditionResultUI", "ui/qunxiongzhulu_jiesuan", StandAlong, usual, ignored, IN_FIGHTS},
	{"GuardBarrierEntry", "ui/guardbarrier/entry", StandAlong, usual, asks},
	{"GuardBarrierResult", "ui/guardbarrier/result", StandAlong, none, locks, IN_FIGHTS},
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
	{"TriedWingUI", "ui/wing_tried", Coexistent, usual, asks, HIDES_NOTHING},
	{"TitleUI", "ui/titleUI", Coexistent, usual, asks},
	{"SacredWeaponUI", "ui/sacredWeapon/shenbing", Coexistent, none, asks},
	{"SacredWeaponShowUI", "ui/sacred_weapon_show", Coexistent, usual, locks, HIDES_NOTHING},
	{"SacredWeaponSkillSettingUI", "ui/sacredWeapon/sacred_weapon_skill_setting", Coexistent, scale, ignored},
	{"SacredWeaponSelectSkillUI", "ui/sacredWeapon/sacred_weapon_select_skill", Coexistent, scale, ignored},
	{"SacredWeaponUpgradeUI", "ui/sacredWeapon/sacred_weapon_upgrade", Coexistent, none, ignored},
	{"SacredWeaponUpgradeSuccessUI", "ui/sacredWeapon/shenbing_upgrade_success", Coexistent, scale, ignored},
	{"SacredWeaponActivateUI", "ui/sacredWeapon/sacred_weapon_activate", Coexistent, scale, ignored},
	{"SacredWeaponActivateSuccessUI", "ui/sacredWeapon/shenbing_activate_success", Coexistent, scale, ignored},
	{"SacredWeaponEquipMaterialUI", "ui/sacredWeapon/sacred_weapon_equip_material", Coexistent, scale, ignored},
	{"SacredWeaponComposeUI", "ui/sacredWeapon/sacred_weapon_compose", Coexistent, none, asks},
	{"SacredWeaponDetail", "ui/sacredWeapon/sacred_matiral_detail", Coexistent, usual, locks, HIDES_NOTHING},
	{"SacredWeaponAdviceUI", "ui/sacredWeapon/sacred_weapon_advice", Coexistent, scale, ignored},
	{"SacredWeaponBagUI", "ui/sacredWeapon/sacred_weapon_bag", Coexistent, scale, ignored},
	{"ChatUI", "ui/liaotian", Coexistent, usual, ignored, HIDES_NOTHING | IN_FIGHTS},
	{"FriendUI", "ui/friend/haoyou", Coexistent, usual, asks},
	{"FriendAddUI", "ui/friend/addFriend", StandAlong, usual, ignored},
	{"FriendPrivateChat", "ui/friend/friendPrivateChat", Coexistent, scale, ignored, HIDES_NOTHING | IN_FIGHTS},
	{"RecommendFriendsUI", "ui/recommend_friends", Coexistent, usual, locks, HIDES_NOTHING},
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
	{"ArenaResultUI", "ui/arena/jjcjiesuan", StandAlong, none, ignored, IN_FIGHTS},
	{"RingResultUI", "ui/yangwuchang_result", StandAlong, none, ignored, IN_FIGHTS},
	{"PvpResultUI", "ui/pvp_result", StandAlong, none, ignored, IN_FIGHTS},
	{"QiecuoResultUI", "ui/qiecuo_result", StandAlong, usual, ignored, IN_FIGHTS},
	{"PvpEntry", "ui/pvp_entry", StandAlong, usual, asks},
	{"PvpPositionRewardUI", "ui/pvp_position_reward", Coexistent, usual, ignored},
	{"PvpIntroductionUI", "ui/pvp_introduction", Coexistent, usual, ignored},
	{"QiecuoUI", "ui/tips/req_qiecuo_inviter", Coexistent, usual, ignored, HIDES_NOTHING},
	{"QiecuoInviteeUI", "ui/tips/req_qiecuo_invitee", Coexistent, usual, ignored, HIDES_NOTHING},
	{"MarsUI", "ui/zhanshensai", Coexistent, usual, asks},
	{"MarsHallOfFameUI", "ui/mingrentang", Coexistent, scale, asks},
	{"ChallengeResultUI", "ui/challengeResultUI", StandAlong, none, ignored, IN_FIGHTS},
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
	{"AbyssPauseUI", "ui/abyss_pause", StandAlong, none, asks, IN_FIGHTS},
	{"AbyssResultUI", "ui/abyss_result", StandAlong, none, locks, IN_FIGHTS},
	{"AbyssAboutUI", "ui/abyss_about", Coexistent, usual, locks},
	{"Team3v3Entry", "ui/team_3v3_entry", StandAlong, usual, asks},
	{"Team3v3ResultUI", "ui/team_3v3_result", StandAlong, none, ignored, IN_FIGHTS},
	{"Team3v3RankUI", "ui/team_3v3_rank", Coexistent, usual, asks},
	{"Team3v3PositionRewardUI", "ui/team_3v3_position_reward", Coexistent, usual, locks},
	{"Team3v3IntroductionUI", "ui/team_3v3_introduction", Coexistent, usual, ignored},
	{"GuildBossUI", "ui/lianmengBOSS", Coexistent, usual, asks},
	{"GuildBossRankUI", "ui/guildboss_rank", StandAlong, usual, ignored, IN_FIGHTS},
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
	{"GuildBattleMatchingUI", "ui/guildbattle_matching", Coexistent, usual, locks, IN_FIGHTS},
	{"GuildBattleQualifyResultUI", "ui/guildbattle_qualify_result", StandAlong, none, ignored, IN_FIGHTS},
	{"GuildBattleFinalSingleResultUI", "ui/guildbattle_final_single_result", StandAlong, none, ignored, IN_FIGHTS},
	{"GuildBattleFinalResultUI", "ui/guildbattle_final_result", Coexistent, usual, ignored, HIDES_NOTHING | IN_FIGHTS},
	{"SavageAssaultResultUI", "ui/union/savageAssaultResultUI", Coexistent, scale, refills, HIDES_NOTHING | IN_FIGHTS},
	{"GuildRedPacketUI", "ui/lianmenghongbao", Coexistent, usual, asks},
	{"GuildRedPacketSendUI", "ui/lianmenghongbao_send", Coexistent, usual, ignored},
	{"GuildRedPacketAboutUI", "ui/lianmenghongbao_about", Coexistent, usual, ignored},
	{"GuildRedPacketListUI", "ui/lianmenghongbao_list", Coexistent, usual, asks},
	{"GuildRedPacketDetailUI", "ui/lianmenghongbao_detail", Coexistent, usual, asks},
	{"GuildRedPacketResultUI", "ui/lianmenghongbao_result", Coexistent, usual, ignored},
	{"MallUI", "ui/mail/shangcheng", Coexistent, usual, anew},
	{"MallBuyUI", "ui/mail/mallBuy", Coexistent, scale, ignored, HIDES_NOTHING},
	{"MallUI2", "ui/mail/shangcheng2", Coexistent, usual, asks},
	{"MysticMallUI", "ui/shenmishangren", Coexistent, usual, asks},
	{"DrawUI", "ui/mail/choujiang", Coexistent, usual, asks},
	{"DrawRewardUI", "ui/mail/drawJumpReward", Coexistent, usual, locks},
	{"RechargeUI", "ui/mail/chongzhi", Coexistent, none, anew, HIDES_NOTHING | IN_FIGHTS},
	{"RechargeSuc", "ui/mail/rechargeSuc", Coexistent, usual, anew, HIDES_NOTHING | IN_FIGHTS},
	{"MonthCardSuc", "ui/mail/monthCardSuc", StandAlong, usual, anew, IN_FIGHTS},
	{"PreferentialGiftBagUI", "ui/tehuilibao", Coexistent, scale, asks, HIDES_NOTHING},
	{"ActShowUI", "ui/showActivities/actShowUI", Coexistent, usual, locks},
	{"ActivityAboutUI", "ui/showActivities/activityAboutUI", Coexistent, scale, ignored, HIDES_NOTHING},
	{"ActivityRankUI", "ui/showActivities/activityRankUI", Coexistent, scale, ignored, HIDES_NOTHING},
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
	{"WorldBossRankUI", "ui/worldboss/ranks_boss", Coexistent, usual, asks, IN_FIGHTS},
	{"WorldBossBattleFailUI", "ui/worldboss/battle_fail", StandAlong, usual, ignored, IN_FIGHTS},
	{"BeatBadBoyAboutUI", "ui/showActivities/badBoyAbout", Coexistent, usual, locks},
	{"BeatBadBoyRankUI", "ui/showActivities/ertongpaihang", Coexistent, usual, locks},
	{"BeatBadBoyRewardUI", "ui/showActivities/badBoyReward", Coexistent, usual, asks},
	{"BeatBadBoyResultUI", "ui/showActivities/beatResult", StandAlong, none, locks, IN_FIGHTS},
	{"DoubleSevenActUI", "ui/showActivities/qixihuodong", Coexistent, usual, asks},
	{"DoubleSevenAboutUI", "ui/showActivities/qixiAbout", Coexistent, usual, ignored},
	{"DailyTaskUI", "ui/dailyTask/richangrenwu", Coexistent, usual, asks},
	{"GambleUI", "ui/camp/gamble", Coexistent, usual, ignored},
	{"ChallengeMirrorUI", "ui/tiaozhanjingxiang", Coexistent, usual, locks},
	{"MirrorRankRewardUI", "ui/tiaozhanjingxiang_rank_reward", Coexistent, scale, ignored},
	{"MirrorResultUI", "ui/mirror_result", StandAlong, none, ignored, IN_FIGHTS},
	{"CampUI", "ui/camp/bingying", StandAlong, usual, asks},
	{"CampBankUI", "ui/camp/npc_duiqian", Coexistent, usual, asks, HIDES_NOTHING},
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
	{"DemonUI", "ui/demon/xiaoxiong", Coexistent, usual, asks, HIDES_NOTHING},
	{"DemonCallSelectionUI", "ui/demon/call_demon_selection", Coexistent, usual, ignored, HIDES_NOTHING},
	{"DemonAccountUI", "ui/demon/result", StandAlong, none, locks, IN_FIGHTS},
	{"DemonResultUI", "ui/demon/demon_result", Coexistent, usual, ignored, HIDES_NOTHING},
	{"HuntEntrance", "ui/hunt/entrance", StandAlong, usual, asks},
	{"HuntResult", "ui/hunt/result", Coexistent, none, asks},
	{"HuntScene", "ui/hunt/scene", StandAlong, usual, ignored},
	{"ParkourEntrance", "ui/parkour/entrance", Coexistent, usual, asks},
	{"ParkourRetry", "ui/parkour/retry", StandAlong, none, ignored, IN_FIGHTS},
	{"ParkourResult", "ui/parkour/result", StandAlong, none, asks, IN_FIGHTS},
	{"ParkourRanks", "ui/parkour/ranks", Coexistent, scale, asks},
	{"ParkourShop", "ui/parkour/shop", Coexistent, scale, locks},
	{"EatingGameUI", "ui/eatingGame/shenxianji", StandAlong, usual, asks},
};

// Searches the rows from top to bottom and returns the first one with exactly this name, so names
// must be unique: a second row with the same name would never be found. Upper and lower case
// matter, as for the row "buy". The function is constexpr because LayoutOf runs it while
// compiling, whereas getDialogInfo runs it with names that are known only at run time. The result
// points into the table itself, not to a copy.
constexpr const DialogInfo *findDialog(std::string_view name)
{
	for(auto &info : DIALOGS)
		if(info.name == name)
			return &info;
	// The two callers treat a missing name differently. In LayoutOf it stops the compilation, and
	// in getDialogInfo it throws.
	return nullptr;
}

// The layout of a screen. A name that isn't in the table above doesn't compile.
struct LayoutOf {
	// Because of consteval, the lookup must succeed while compiling. For an unknown name
	// findDialog returns null, and reading a layout through null isn't allowed in a constant
	// expression, so a typing error in the lists below becomes a compile error. The constructor
	// isn't explicit, which lets the lists contain plain strings: "BuyPsUI" turns into the path
	// "ui/buy_ps". When a screen is renamed in the table, its entries in the lists must be renamed
	// too, but a changed layout path is picked up without further edits.
	consteval LayoutOf(const char *screenName) : path(findDialog(screenName)->layout) {}
	// A view of the path in the table. Comparing views compares the characters and not the
	// addresses, so two rows that spell out the same path count as the same layout.
	std::string_view path;
};
using Layouts = std::initializer_list<LayoutOf>;

// Which dialogs may be open together. They are identified by their layouts, so a line also applies to other screens with
// the same layout. For example, GambleUI and CampGambleUI share one. This does no harm, since the screens that open them
// close each other.

// Any two screens of a line may be open together.
constexpr Layouts GROUPS[] = {
	// The expedition's dialogs stay open over its map, and so do those for choosing its generals.
	{"ExpeditionUI", "ExpeditionAboutUI", "ExpeditionBoxRewardUI", "ExpeditionBarrierUI", "ExpeditionRewardUI",
		"ExpeditionTeamUI"},
	{"GeneralUI", "GeneralListUI", "GeneralDetailUI", "GeneralSkillInfoUI"},
	{"GeneralUI", "GeneralUpgradeUI", "GeneralMaterialNumUI"},
	{"SacredWeaponUI", "SacredWeaponUpgradeUI", "SacredWeaponUpgradeSuccessUI", "SacredWeaponEquipMaterialUI",
		"SacredWeaponComposeUI"},
	{"SacredWeaponUI", "SacredWeaponSkillSettingUI", "SacredWeaponSelectSkillUI", "SacredWeaponActivateUI",
		"SacredWeaponActivateSuccessUI"},
	{"Team3v3TeamUI", "Team3v3InviteUI", "Team3v3MatchingUI"},
	{"AbyssEntryUI", "AbyssBarrierSelectUI", "AbyssInviteTeammateUI", "AbyssInviteListUI"},
	// A reply also refreshes the guild screens below the dialog that sent the request, so all of them stay open.
	{"UnionUI", "UnionApplyList", "UnionSettingUI", "UnionAppointo", "UnionMailUI", "UnionDonateUI", "UnionGfUI",
		"UnionTechUI", "UnionTechUpgradeUI", "UnionTechDescUI", "UnionTechAbout", "UnionWelfareUI", "GuildBossUI",
		"UnionCallSetting", "MallUI", "GuildRedPacketUI", "GuildRedPacketSendUI", "GuildRedPacketAboutUI",
		"GuildRedPacketListUI", "GuildRedPacketDetailUI", "GuildRedPacketResultUI", "GuildBattleEntry",
		"GuildBattleLockedUI", "GuildBattleIntroductionUI", "GuildBattleCityDetailUI", "GuildBattleRewardUI",
		"GuildBattleMatchingUI"},
	{"CampUI", "CampGambleUI", "CampInvestUI", "CampManagerUI", "CampBusinessUI", "CampUpgradeUI", "CampAboutUI",
		"CampWarUI", "CampWarResUI", "CampWarInviteUI", "CampWarDLogUI", "CampWarAboutUI"},
};

// The first screen of a line may be open together with each of the others.
constexpr struct {
	// Each pair needs to be listed in one direction only, since mayBeOpenTogether tries both.
	// Permission doesn't pass on from one pair to the next. EquipUI may be open with
	// MaterialOutPutUI, and MaterialOutPutUI with DrawUI, but no line joins EquipUI and DrawUI. If
	// DrawUI opens over the other two, MaterialOutPutUI stays and EquipUI closes. To keep a whole
	// chain of screens open, list each pair that occurs in it.
	LayoutOf screen;
	// These screens get no permission for each other from this line. ArenaUI names both RankUI and
	// WelfareUI, but if WelfareUI opens while ArenaUI and RankUI are open, ArenaUI stays and
	// RankUI closes. If two of them should also stay open together, they need a line of their own,
	// as DungeonSeriesUI has for DungeonSweepUI, or a common line in GROUPS.
	Layouts others;
} COMPANIONS[] = {
	{"DungeonEntryUI", {"DungeonSeriesUI", "DungeonSweepUI", "DungeonRewardUI", "DungeonStarRewardUI", "BuyPsUI",
		"TargetUI"}},
	{"DungeonSeriesUI", {"DungeonSweepUI", "DungeonRewardUI", "BuyPsUI", "TargetUI"}},
	{"EliteDungeonUI", {"DungeonSweepUI", "DungeonRewardUI", "DungeonStarRewardUI", "BuyPsUI"}},
	{"BuyPsUI", {"DungeonSweepUI", "ExpDungeonUI"}},
	{"WeaponUI", {"WeaponStoneUI", "WeaponStoneShopUI"}},
	{"ZuoqiUI", {"ZuoqiTrainShowUI", "MountUpgradeShow", "MountActiveUI", "MountEquipUI", "GoldTrainMountUI"}},
	{"ArenaUI", {"RankUI", "WelfareUI", "ArenaReportUI", "ArenaWorship", "MallUI", "ArenaReward"}},
	{"WorldBossUI", {"WorldBossRankUI"}},
	{"ExpeditionUI", {"GeneralUI", "GeneralListUI", "GeneralDetailUI", "GeneralSkillInfoUI", "GeneralUpgradeUI",
		"GeneralMaterialNumUI"}},
	{"TowerUI", {"TowerRewardUI", "TowerRankRewardUI"}},
	{"TrialBarrierUI", {"TrialDungeonUI", "TrialBarrierOneKeyUI", "TrialBarrierInfoUI"}},
	{"EquipUI", {"EquipInlayUI", "MaterialOutPutUI", "MallUI", "MultiCopyUI"}},
	{"CharacterUI", {"EquipInheritUI", "JadeStoneSuiteUI", "TitleUI"}},
	{"DrawUI", {"DrawRewardUI"}},
	// Screens that list the sources of an item stay open if a link in them leads to the shop, the lottery or the team
	// dungeons.
	{"MaterialOutPutUI", {"MallUI", "DrawUI", "MultiCopyUI"}},
	{"SacredWeaponComposeUI", {"MallUI", "DrawUI", "MultiCopyUI"}},
	{"SacredWeaponUpgradeUI", {"MallUI", "DrawUI", "MultiCopyUI"}},
	{"SacredWeaponUI", {"MallUI", "DrawUI", "MultiCopyUI", "SacredWeaponBagUI"}},
	{"RingUI", {"RingReportUI", "RingRewardUI", "RankUI"}},
	// Closing these screens leaves a queue or a team, so dialogs that open over them must not close them.
	{"PvpEntry", {"PvpPositionRewardUI", "PvpIntroductionUI", "MallUI"}},
	{"MarsUI", {"RankRewardUI", "MarsHallOfFameUI"}},
	{"MultiCopyUI", {"MultiCopyInviteUI", "MultiCopyMatchingUI", "MultiCopySweepUI"}},
	{"Team3v3Entry", {"Team3v3TeamUI", "Team3v3InviteUI", "Team3v3MatchingUI", "Team3v3RankUI",
		"Team3v3PositionRewardUI", "Team3v3IntroductionUI"}},
	{"UnionListUI", {"UnionCreateUI"}},
	{"ShootHalberdUI", {"MallUI2"}},
	{"ShowActivities", {"MallUI2", "ActShowUI", "ActivityRechargeRankRewardUI", "BeatBadBoyAboutUI",
		"BeatBadBoyRankUI", "BeatBadBoyRewardUI"}},
	{"BeatBadBoyAboutUI", {"BeatBadBoyRewardUI"}},
	{"DailyTaskUI", {"GambleUI", "ChallengeMirrorUI", "MirrorRankRewardUI", "MallUI"}},
	{"ChallengeMirrorUI", {"MirrorRankRewardUI"}},
	{"WorldBossBattleFailUI", {"WorldBossRankUI"}},
};
// clang-format on

// The only exception to HIDES_NOTHING. This screen links to two others. It closes them, since a link to a screen that
// is still open wouldn't open it anew.
constexpr std::string_view ANNOUNCEMENT = "GetSpecialShowUI";
// Only these two layouts close. Other screens of the same groups, such as GeneralListUI, stay open
// below the announcement. The entries here are checked while compiling, but ANNOUNCEMENT is a
// plain text that staysOpenBeside compares with the name of the row. If that row is renamed,
// ANNOUNCEMENT must be changed by hand, or the exception silently stops working.
constexpr Layouts LINKED_BY_ANNOUNCEMENT = {"SacredWeaponUI", "GeneralUI"};

// Expects the path of a layout and not the name of a screen. "ui/buy_ps" can match, whereas
// "BuyPsUI" would compile as well but match nothing. The list is passed by value, which copies no
// entries, because an initializer_list only refers to its array.
bool containsLayout(Layouts layouts, std::string_view path)
{
	// Stops at the first match. An empty list gives false.
	return std::ranges::any_of(layouts, [=](auto &layout) { return layout.path == path; });
}

// Both layouts must occur in the same line; being in two lines that overlap isn't enough.
// GeneralUI is in a line with GeneralDetailUI and in another with GeneralUpgradeUI, but those two
// share none. When GeneralUpgradeUI opens over both, GeneralUI therefore stays and GeneralDetailUI
// closes. The order of the arguments doesn't matter.
bool areInOneGroup(std::string_view one, std::string_view other)
{
	// If both arguments are the same layout, this is true as soon as any line contains it. The
	// caller must therefore sort out equal layouts first.
	return std::ranges::any_of(
		GROUPS, [=](Layouts group) { return containsLayout(group, one) && containsLayout(group, other); });
}

// Here the order of the arguments matters, since `screen` must be the first entry of a line. With
// DungeonEntryUI as `screen` and BuyPsUI as `other` the result is true. The other way round, the
// search reaches the line of BuyPsUI, which names only DungeonSweepUI and ExpDungeonUI, and the
// result is false.
bool isCompanion(std::string_view screen, std::string_view other)
{
	// The search doesn't end at the first line with a matching screen, so if a screen had several
	// lines, their companions would add up.
	return std::ranges::any_of(
		COMPANIONS, [=](auto &line) { return line.screen.path == screen && containsLayout(line.others, other); });
}

// Takes two layout paths and gives the same answer in either order. It knows nothing of types and
// flags, which staysOpenBeside has to check before. For screens that occur in no list the answer
// is false, so a new Coexistent dialog without HIDES_NOTHING closes everything else until it is
// added to GROUPS or COMPANIONS. WebNoticeUI is such a dialog.
bool mayBeOpenTogether(std::string_view one, std::string_view other)
{
	// Must come before the search in GROUPS, which would find a layout together with itself. For
	// example, Team3v3InviteUI and CampWarInviteUI share "ui/team_3v3_invite", and two lines of
	// GROUPS contain that path. Without this check, one of these screens could stay open below the
	// other. With it, the newcomer replaces the open one.
	if(one == other)
		return false;
	// COMPANIONS is searched in both directions, because the caller passes the open dialog first,
	// whichever of the two heads the line. If RankUI is open and ArenaUI opens, the first search
	// finds no line that starts with RankUI, but the second finds RankUI in the line of ArenaUI.
	return areInOneGroup(one, other) || isCompanion(one, other) || isCompanion(other, one);
}
}

// Gives access to all rows in the order of the table. The span refers to the table itself, so it
// needs no copy, stays valid for the whole run and doesn't allow changes.
std::span<const DialogInfo> allDialogs()
{
	// The size of the span comes from the array, so a new row is included without a count to
	// update.
	return DIALOGS;
}

// Looks up a name at run time, where the check of LayoutOf can't help. The caller gets the row
// itself and may keep the reference, since the table is never destroyed before the program ends. A
// Dialog nevertheless stores its own copy of the row.
const DialogInfo &getDialogInfo(std::string_view name)
{
	const DialogInfo *info = findDialog(name);
	// A name without a row is a mistake in the program and not a state to recover from, hence a
	// logic_error with the name in its message. The check has to come before the pointer is
	// dereferenced below.
	if(!info)
		throw std::logic_error(std::string(name) + " is not in the table of dialogs");
	return *info;
}

// Answers for one open dialog at a time and closes nothing itself; false means that `open` has to
// go. The arguments can't be swapped, because only the type and the flags of the newcomer count.
// WorldBossUI and WorldBossRankUI are listed as companions: if the rank list opens over
// WorldBossUI, the result is true. If WorldBossUI opens while the rank list is open, the result is
// false, since WorldBossUI is StandAlong.
bool staysOpenBeside(const DialogInfo &open, const DialogInfo &newcomer)
{
	// Comes first, so neither flags nor lists can save an open dialog from a StandAlong newcomer.
	// Such a dialog is still worth listing, because the lists apply when others open over it.
	// CampUI closes CampUpgradeUI when it opens, but stays open itself when CampUpgradeUI opens
	// later.
	if(newcomer.type == StandAlong)
		return false;
	// Tests a single bit, so IN_FIGHTS may be set as well without changing the result. The lists
	// aren't consulted here: MallBuyUI leaves every open dialog alone, and GetSpecialShowUI leaves
	// all but its two linked screens, so MailUI stays below it and GeneralUI doesn't. The flag
	// only helps the dialogs that are already open. It doesn't protect its owner later: if
	// WelfareUI opens over MallBuyUI, MallBuyUI closes, because no list joins them.
	if(newcomer.flags & HIDES_NOTHING)
		return newcomer.name != ANNOUNCEMENT || !containsLayout(LINKED_BY_ANNOUNCEMENT, open.layout);
	// What remains are Coexistent newcomers without HIDES_NOTHING, for which the lists decide.
	// TowerRewardUI keeps TowerUI open, because the line of TowerUI names it, but closes MailUI,
	// which shares no line with it.
	return mayBeOpenTogether(open.layout, newcomer.layout);
}
