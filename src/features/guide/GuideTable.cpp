#include "features/guide/GuideTable.h"
#include "core/Enums.h"
#include <algorithm>

namespace {
using enum GuideId::Value;
using Steps = std::vector<GuideStep>;

GuideWords says(const char *key)
{
	return {GuideWords::keeper, key};
}

GuideWords box(const char *key)
{
	return {GuideWords::box, key};
}

GuideWords bubble(const char *key)
{
	return {GuideWords::bubble, key};
}

GuideStep hint(const char *screen, const char *control, GuideWords words = {})
{
	return {screen, control, words, 0, true};
}

// If the control `lackControl` is visible, the guide `earlierGuide` has to run before this step.
GuideStep unless(const char *lackControl, int earlierGuide, GuideStep step)
{
	step.lackControl = lackControl;
	step.earlierGuide = earlierGuide;
	return step;
}

Steps joinSteps(Steps first, const Steps &second)
{
	first.insert(first.end(), second.begin(), second.end());
	return first;
}

// Steps that open a feature by its icon, either in the ring of icons, which unfolds without a tap, or in the grid of
// functions. `icon` is the word in the name of the icon's picture.
Steps ring(const char *icon, GuideWords words, const Steps &nextSteps)
{
	return joinSteps({{TOWN, "expanseBtn"}, {TOWN, icon, words}}, nextSteps);
}

Steps grid(const char *icon, GuideWords atButton, GuideWords atIcon, const Steps &nextSteps)
{
	return joinSteps({{TOWN, "btnFunctions", atButton}, {"MainUIEntry", icon, atIcon}}, nextSteps);
}

// clang-format off
constexpr int FORCED = Guide::forced, URGENT = FORCED | Guide::urgent, RECHECK = URGENT | Guide::recheck;

std::vector<Guide> createFeatureGuides()
{
	using enum FunctionIDS::Value;
	const char *BELL = "nodeWeapons 30901", *SLEEPING_BELL = "@30901";
	return {
	// ---- the first fights
	{GUIDE_MOVE_AND_ATTACK, Guide::free, {
		{BATTLE, "stick", bubble("guide.move_tips")},
		{BATTLE, "btnAttack", bubble("guide.attack_tips")}}},
	{GUIDE_SKILL_ATTACK, Guide::free, {{BATTLE, "btnSkill1"}}},
	{GUIDE_SKILL_ATTACK_2, Guide::free, {{BATTLE, "@newSkill", box("guide.tips.use_new_skill")}}},
	{GUIDE_SACRED_WEAPON_3, Guide::free, {{BATTLE, "btnSkill5", box("guide.tips.use_sacred_weapon")}}},
	{GUIDE_DUNGEON_RESULT, Guide::free, {{"DungeonResultUI", "btnContinue"}}},
	{GUIDE_DUNGEON_DRAW, FORCED, {
		{"DungeonDrawUI", "freeCard1"},
		{"DungeonDrawUI", "goldCard1"},
		{"DungeonDrawUI", "btnExit"}}},

	// ---- level 2
	{GUIDE_LOAD_EQUIP, RECHECK, ring("baoguo", says("guide.introduction_load_equip_1_1"), {
		{"CharacterUI", "equip"},
		{TIP, "equiptips.load_equip"},
		{"CharacterUI", "btnExit"}}), Pack},
	{GUIDE_GET_EQUIP, RECHECK, {{}}},

	// ---- level 3
	{GUIDE_SKILL, RECHECK, ring("jineng", says("guide.introduction_skill_1_1"), {
		{"TalentAndSkillUI", "skill3"},
		{"TalentAndSkillUI", "btnSkillActivate", box("guide.tips.learn_skill"), 1}, // skipped if the skill is learnt
		{"TalentAndSkillUI", "btnExit", box("guide.tips.go_out_and_try")}}), Skill},

	// ---- level 4
	{GUIDE_EQUIP_STRENGTHEN, URGENT, ring("duanzao", says("guide.introduction_equipstrengthen_1_1"), {
		{"EquipUI", "btnStrengthen", box("guide.tips.strengthen_equip_1"), 1},
		{"EquipUI", "@coat", box("guide.tips.strengthen_equip_2")},
		{"EquipUI", "btnStrengthen"}}), Strengthen},
	{GUIDE_TAKE_LEVEL_REWARD, URGENT, {
		{TOWN, "jiangli"},
		{"WelfareUI", "btnLevel", {}, 2}, // skips 2 steps if the reward is claimed already
		{"WelfareUI", "@level10", box("guide.tips.get_level_rewards"), 1}}, Reward},

	// ---- level 5
	{GUIDE_DRAW, RECHECK, grid("choujiang", says("guide.introduction_draw_1_1"), {}, {
		{"DrawUI", "@btnBreezeShow", {}, 4}, // skips 4 steps if the free draw is used already
		{"DrawUI", "btnDrawBreezeOnce", box("guide.tips.draw_free")},
		{"DrawUI", "btnConfirm"},
		{"DrawUI", "btnClose"}}), Draw},
	{GUIDE_SKILL_2, URGENT, ring("jineng", {}, {
		{"TalentAndSkillUI", "@fourth", {}, 3}, // skips 3 steps if the skill is learnt and upgraded
		{"TalentAndSkillUI", "btnSkillActivate", {}, 1},
		{"TalentAndSkillUI", "btnSkillUpgrade", box("guide.tips.upgrade_skill")}})},

	// ---- level 7
	{GUIDE_EQUIP_UPGRADE, URGENT, ring("duanzao", {}, {
		{"EquipUI", "btnTabQuality"},
		{"EquipUI", "@ready", box("guide.tips.upgrade_equip"), 2},
		{"EquipUI", "btnUpgradeQuality"},
		{"EquipUI", "@shoes"},
		{"EquipUI", "@material", box("guide.tips.equip_upgrade_material")},
		{ALERT, "source1"},
		{"MaterialOutPutUI", "openBarrier"},
		{"DungeonSeriesUI", "btnEnter"}}), StrengthenUpgradeQuality, GUIDE_EQUIP_UPGRADE_SUBGUIDE},
	{GUIDE_EQUIP_UPGRADE_SUBGUIDE, RECHECK, {{},
		{"EquipUI", "@readyShoes"},
		{"EquipUI", "btnUpgradeQuality"}}},

	// ---- level 8
	{GUIDE_ELITE_DUNGEON, URGENT, grid("guoguanzhanjiang", {}, box("guide.tips.elite_dungeon_output"), {
		{"EliteDungeonUI", "btnEnter"}}), EliteDungeon},
	{GUIDE_SACRED_WEAPON_1, Guide::urgent | Guide::recheck, ring("shenbing", says("guide.introduction_sacred_weapon_1_1"), {
		{"SacredWeaponUI", SLEEPING_BELL, {}, 3}, // skips 3 steps if the bell is awake already
		{"SacredWeaponActivateUI", "btnActivate", box("guide.tips.activate_sacred_weapon")},
		{"SacredWeaponActivateSuccessUI", "btnOk"},
		{"SacredWeaponUI", "@btnSkillOrder", {}, 4},
		{"SacredWeaponSkillSettingUI", "nodeSlot1", box("guide.tips.set_sacred_weapon")},
		{"SacredWeaponSelectSkillUI", "nodeList 1"},
		{"SacredWeaponSkillSettingUI", "btnSave"},
		{"SacredWeaponUI", BELL},
		// Skips 4 steps if no material is missing.
		{"SacredWeaponUpgradeUI", "missing", box("guide.tips.sacred_weapon_hungry"), 4},
		{"SacredWeaponComposeUI", "ingredient1", {}, 1},
		{"SacredWeaponComposeUI", "openBarrier", {}, 2}, // skips 2 steps if the barrier is locked
		{"DungeonSeriesUI", "btnEnter"}}), SacredWeapon},
	{GUIDE_DRAW_GOLDEN, RECHECK, grid("choujiang", {}, {}, {
		{"DrawUI", "@btnGoldenShow", {}, 7},
		{"DrawUI", "btnGoldenOnce", box("guide.tips.draw_free")},
		{"DrawUI", "btnGoInlay"},
		{"EquipUI", "@coatForJade"},
		{"EquipUI", "@hole", box("guide.tips.inlay_hole")},
		{"EquipInlayUI", "btnInlay"}, {ALERT, "btnOk"}}), DrawGolden},

	// ---- level 9
	{GUIDE_ON_MOUNT, RECHECK, ring("zuoqi", {}, {
		{"ZuoqiUI", "btnRide", box("guide.tips.mount_ride_on")},
		{"ZuoqiUI", "btnFodder", box("guide.tips.check_mount_material")},
		{ALERT, "source1"},
		{"TrialBarrierUI", "btnPixie"},
		{"TrialDungeonUI", "@ready", box("guide.tips.mount_challenge_click_check"), 1}}), Mount, GUIDE_ON_MOUNT_SUBGUIDE},
	{GUIDE_ON_MOUNT_SUBGUIDE, RECHECK, joinSteps({{}, {"TrialBarrierUI", "btnClose"}}, ring("zuoqi", {}, {
		{"ZuoqiUI", "btnTrain"}}))},
	{GUIDE_TRIAL_DUNGEON, URGENT, grid("shilianfuben", says("guide.introduction_trial_1_1"), {}, {
		{"TrialBarrierUI", "@open"},
		{"TrialDungeonUI", "@ready", {}, 1}}), TrialBarrier},

	// ---- level 10
	{GUIDE_EXP_DUNGEON, URGENT, grid("jingyanfuben", says("guide.introduction_guide_exp_dungeon"), {}, {
		{"ExpDungeonUI", "btnChallenge"}}), ExpDungeon},
	{GUIDE_GENERAL, Guide::urgent, ring("mingjiang", {}, {
		{"GeneralUI", "btnOpenGeneralList"},
		{"GeneralListUI", "general1"},
		{"GeneralDetailUI", "@winHim", box("guide.tips.activate_general"), 1},
		{"GeneralDetailUI", "btnUpgrade"},
		{"GeneralUpgradeUI", "nodeMaterialList 1", box("guide.tips.general_book"), 3}, // skips 3 steps without books
		{"GeneralMaterialNumUI", "btnConfirm"},
		{"GeneralUpgradeUI", "btnUpgrade"},
		{"GeneralUpgradeUI", "btnExit"},
		{"GeneralUI", "@btnGetReady", box("guide.tips.general_get_ready"), 1}, // skipped if the general is in use
		{"GeneralUI", "btnExit"}}), General},
	{GUIDE_SACRED_WEAPON_6, RECHECK, {{},
		unless(SLEEPING_BELL, GUIDE_SACRED_WEAPON_1, {"SacredWeaponUI", BELL}),
		{"SacredWeaponUpgradeUI", "slot1", {}, 2},
		{"SacredWeaponEquipMaterialUI", "btnEquip"},
		{"SacredWeaponUpgradeUI", "slot2", {}, 2},
		{"SacredWeaponEquipMaterialUI", "btnEquip"},
		// Skips 7 steps if no material is missing.
		{"SacredWeaponUpgradeUI", "missing", box("guide.tips.sacred_weapon_lack_material"), 7},
		{"SacredWeaponComposeUI", "openBarrier"},
		{"DungeonSeriesUI", "btnSweep", box("guide.tips.sacred_weapon_sweep")},
		{"DungeonSweepUI", "btn3Times"},
		{"DungeonSweepUI", "btnStartSweep"},
		{"DungeonSweepUI", "@wayBack", box("guide.tips.back_to_sacred_weapon")},
		{"SacredWeaponEquipMaterialUI", "btnEquip"},
		{"SacredWeaponUpgradeUI", "slot2", box("guide.tips.equip_sacred_weapon_material"), 2},
		{"SacredWeaponEquipMaterialUI", "btnEquip"},
		{"SacredWeaponUpgradeUI", "slot3", box("guide.tips.equip_sacred_weapon_material_2"), 2},
		{"SacredWeaponEquipMaterialUI", "btnEquip"}}},
	{GUIDE_SACRED_WEAPON_7, URGENT, ring("shenbing", {}, {
		unless(SLEEPING_BELL, GUIDE_SACRED_WEAPON_1, {"SacredWeaponUI", BELL, box("guide.tips.sacred_weapon_upstar")}),
		{"SacredWeaponUpgradeUI", "btnUpStar", box("guide.tips.go_upstar_sacred_weapon"), 1},
		{"SacredWeaponUpgradeUI", "btnAdvice", box("guide.tips.check_where_to_get_upstar_goods")},
		{ALERT, "source2", box("guide.tips.get_sacred_weapon_upstar_goods")}})},
	{GUIDE_TRIAL_DUNGEON_PIXIE, URGENT, grid("shilianfuben", {}, {}, {
		{"TrialBarrierUI", "btnPixie", box("guide.tips.trial_pixie")},
		{"TrialDungeonUI", "@ready", {}, 1}})},

	// ---- level 11
	{GUIDE_GUARD_BARRIER, URGENT, grid("yifudangguan", {}, {}, {
		{"GuardBarrierEntry", "btnEnter", box("guide.tips.guard_barrier_challenge")}}), GuardBarrier},
	{GUIDE_TRIAL_DUNGEON_QILIN, URGENT, grid("shilianfuben", says("guide.introduction_trial_qilin_1_1"), {}, {
		{"TrialBarrierUI", "btnQilin", box("guide.tips.trial_qilin")},
		{"TrialDungeonUI", "@ready", {}, 1}}), TrialBarrier_QILIN},

	// ---- level 12
	{GUIDE_TRIAL_DUNGEON_WUSHEN, URGENT, grid("shilianfuben", says("guide.introduction_trial_wushen_1_1"), {}, {
		{"TrialBarrierUI", "btnWushen", box("guide.tips.trial_wushen")},
		{"TrialDungeonUI", "@ready", {}, 1}}), TrialBarrier_WUSHEN},
	{GUIDE_ATTACK_FORM, URGENT, ring("pozheng", {}, {
		{"AttackFormUI", "btnAddVitality", box("guide.tips.attack_form_vitality_sources")},
		{ALERT, "source1", box("guide.tips.attack_form_trial_barrier")},
		{"TrialBarrierUI", "btnWushen"},
		{"TrialDungeonUI", "@ready", {}, 1}}), AttForm, GUIDE_ATTACK_FORM_2},
	{GUIDE_ATTACK_FORM_2, URGENT, joinSteps({{}, {"TrialBarrierUI", "btnClose"}}, ring("pozheng", {}, {
		{"AttackFormUI", "btnAttackForm"}}))},
	{GUIDE_TOWER, Guide::free, {{"TowerUI", "nodeReward", box("guide.tips.tower_reward")}}},
	{GUIDE_UNION, URGENT, ring("lianmeng", {}, {
		hint("UnionListUI", "btnApply", box("union.guide_tips"))}), Union},
	{GUIDE_ARENA, URGENT, grid("jingji", {}, {}, {
		{"CombatEntry", "btnEnter1"},
		{"ArenaUI", "@challenge"}}), Arena},
	{GUIDE_EATING_GAME, URGENT, grid("baowangzhengba", {}, {}, {}), EatingGame},

	// ---- level 13
	{GUIDE_CAMP, URGENT, ring("bingying", {}, {
		{"CampUI", "@visitor1", bubble("camp.guide_desc_1"), 1}, // skipped if this visitor has been sent off
		{"CampUI", "@visitor2", bubble("camp.guide_desc_2"), 1},
		{"CampUI", "@visitor3", bubble("camp.guide_desc_3"), 1},
		{"CampUI", "btnExit"}}), Camp},
	{GUIDE_TRIAL_WING, RECHECK, ring("chibang", {}, {
		{"TriedWingUI", "btnAction"},
		{"TriedWingUI", "btnClose"}}), Wing},
	{GUIDE_TEAM_DUNGEON, URGENT, grid("qunyingpodi", {}, {}, {
		hint("MultiCopyUI", "btnQuick", box("multiCopy.guide_tips"))}), TeamDungeon},

	// ---- level 14
	{GUIDE_DAILY_TASK, URGENT, grid("1_fujiatianxia", {}, {}, {
		{"DailyTaskUI", "btnAbout", box("guide.tips.rich_about")}}), DailyTask},
	{GUIDE_PVP, URGENT, grid("jingji", {}, {}, {
		{"CombatEntry", "btnEnter3"},
		hint("PvpEntry", "btnAbout", box("pvp.guide_tips_1")),
		hint("PvpIntroductionUI", "btnClose"),
		hint("PvpEntry", "btnMatch", box("pvp.guide_tips_2"))}), Pvp},

	// ---- level 15 and 16
	{GUIDE_WORLD_BOSS, URGENT, grid("shijieboss", {}, {}, {
		hint("WorldBossUI", "nodeBossList 1", box("worldboss.guide_tips"))}), WorldBoss},
	{GUIDE_EXPEDITION, URGENT, grid("1_qunxiongzhulu", {}, {}, {
		unless("@nobodyFights", GUIDE_GENERAL, {"ExpeditionUI", "@barrier"}),
		{"ExpeditionBarrierUI", "btnEnter"},
		{"ExpeditionTeamUI", "nodeList 1", box("guide.tips.general_on_camp")},
		{"ExpeditionTeamUI", "btnEnter"},
		{ALERT, "btnOk"}}), Expedition, GUIDE_EXPEDITION_SUBGUIDE},
	{GUIDE_EXPEDITION_SUBGUIDE, RECHECK, {{},
		{"ExpeditionUI", "@box", box("guide.tips.take_expedition_rewards"), 2}, // skipped if there is no box
		{"ExpeditionBoxRewardUI", "btnClose"},
		{"ExpeditionUI", "btnGenerals", box("guide.tips.upgrade_general_from_expedition")},
		{"GeneralUI", "btnUpgrade"},
		{"GeneralUpgradeUI", "nodeMaterialList 1", {}, 3},
		{"GeneralMaterialNumUI", "btnConfirm"},
		{"GeneralUpgradeUI", "btnUpgrade"}}},
	{GUIDE_TEAM_3V3, URGENT, grid("jingji", {}, {}, {
		{"CombatEntry", "btnEnter4"},
		{"Team3v3Entry", "btnDesc", box("guide.tips.show_3v3_desc")}})},
	{GUIDE_SHINING_WEAPON, URGENT, ring("1_wuqizhuling", {}, {
		{"ShiningWeaponUI", "btnSource", box("guide.tips.check_shining_weapon_consume_goods")},
		{ALERT, "source1", box("guide.tips.get_shining_weapon_consume_goods")}}), ShiningWeapon},
	{GUIDE_WEAPON_DRAW_STONE, URGENT, {
		{"WeaponUI", "btnTabDraw", says("guide.introduction_draw_stone_1_1")},
		{"WeaponUI", "btnBatch", box("guide.tips.draw_stone")},
		{"WeaponUI", "btnMove"},
		{"WeaponUI", "btnStones"},
		{"WeaponStoneUI", "stone86010101"},
		{TIP, "weapon.load_stone"},
		{"WeaponStoneUI", "btnUpgrade"},
		{"WeaponStoneUI", "btnSwallow", box("guide.tips.swallow_stone")},
		{"WeaponStoneUI", "btnUpgrade"},
		{"WeaponStoneUI", "btnClose"},
		{"WeaponUI", "btnClose"}}},

	// ---- unused: the controls they point at don't exist
	{GUIDE_WEAPON_STRENGTHEN, URGENT, {{"WeaponUI", "btnStrengthen"}, {"WeaponUI", "btnClose"}}},
	{GUIDE_WEAPON_FORGE, URGENT, {
		{"WeaponUI", "btnTabForge"}, {"WeaponUI", "btnForge"}, {"WeaponUI", "btnClose"}}},
	{GUIDE_MOUNT_TRAIN, RECHECK, ring("zuoqi", {}, {{"ZuoqiUI", "btnClose"}})},
	{GUIDE_MOUNT_UPGRADE, RECHECK, ring("zuoqi", {}, {{"ZuoqiUI", "btnClose"}})},
	{GUIDE_MOUNT_STRENGTHEN, RECHECK, ring("zuoqi", {}, {{"ZuoqiUI", "btnClose"}})},
	{GUIDE_PARKOUR, URGENT, {{"ParkourEntrance", "btnStartGame"}}},
	{GUIDE_HUNT, URGENT, {{"HuntEntrance", "btnStartHunt"}}},
	{GUIDE_SACRED_WEAPON_2, RECHECK, ring("shenbing", {}, {
		{"SacredWeaponUI", BELL},
		{"SacredWeaponUpgradeUI", "slot1", {}, 2}, {"SacredWeaponEquipMaterialUI", "btnEquip"},
		{"SacredWeaponUpgradeUI", "slot2", {}, 2}, {"SacredWeaponEquipMaterialUI", "btnEquip"},
		{"SacredWeaponUpgradeUI", "slot3", {}, 2}, {"SacredWeaponEquipMaterialUI", "btnEquip"},
		{"SacredWeaponUpgradeUI", "btnClose"}, {"SacredWeaponUI", "btnClose"}})},
	{GUIDE_SACRED_WEAPON_4, URGENT, ring("shenbing", {}, {
		{"SacredWeaponUI", BELL},
		{"SacredWeaponUpgradeUI", "slot3", {}, 2}, {"SacredWeaponEquipMaterialUI", "btnEquip"},
		{"SacredWeaponUpgradeUI", "btnUpLevel"}, {ALERT, "btnOk"}})},
	{GUIDE_SACRED_WEAPON_5, RECHECK, ring("shenbing", {}, {
		{"SacredWeaponUI", BELL},
		{"SacredWeaponUpgradeUI", "missing"},
		{"SacredWeaponComposeUI", "ingredient1"}, {"SacredWeaponComposeUI", "openBarrier"}})},
	{GUIDE_STONE_INLAY, RECHECK, ring("duanzao", {}, {
		{"EquipUI", "btnTabInlay"}, {"EquipUI", "@coatForJade"}, {"EquipUI", "@hole"},
		{"EquipInlayUI", "btnInlay"}, {ALERT, "btnOk"}})},
	};
}

constexpr TaskGuides TASKS[] = {
	{43000101, 100, 101}, {43000103, 102, 103}, {43000105, 104, 105}, {43000107, 106, 107}, {43000109, 108, 109},
	{43000110, 110, 111}, {43000112, 112, 113}, {43000114, 114, 115}, {43000115, 116, 117},
	{43000102, 200, 200}, {43000104, 201, 201}, {43000106, 202, 202}, {43000108, 203, 203}, {43000111, 204, 204},
	{43000113, 205, 205}, {43000116, 206, 206}, {43000117, 207, 207},
};

// The place on the map where the fight of each task is entered, and the lamp keeper's text there.
constexpr struct {
	int guide;
	const char *place, *textKey;
} FIGHTS[] = {
	{100, "serie1", "guide.introduction_do_task43000101_1_4"}, {102, "serie1", "guide.introduction_do_task43000103_1_4"},
	{104, "serie1", "guide.introduction_do_task43000105_1_4"}, {106, "serie2", "guide.introduction_do_task43000107_1_4"},
	{108, "serie2", "guide.introduction_do_task43000109_1_4"}, {110, "serie2", "guide.introduction_do_task43000110_1_4"},
	{112, "serie3", "guide.introduction_do_task43000112_1_4"}, {114, "serie3", "guide.introduction_do_task43000114_1_4"},
	{116, "serie3", "guide.introduction_do_task43000115_1_4"},
};
// clang-format on

// Adds the guides of all tasks. Only those of the first task explain every step and block everything else.
void addTaskGuides(std::vector<Guide> &guides)
{
	const GuideStep goToNpc{TOWN, "btnTask"};
	const GuideStep accept{"NpcDialog", "menuItemAccept"}, handIn{"NpcDialog", "menuItemDeliver"};
	for(auto &fight : FIGHTS) {
		const bool isFirstTask = fight.guide == GUIDE_DO_TASK_43000101;
		const int kind = isFirstTask ? FORCED : int(Guide::free);
		const auto tapTask = [&](const char *textKey) {
			return GuideStep{TOWN, "btnTask", isFirstTask ? says(textKey) : GuideWords()};
		};
		guides.push_back({fight.guide,
						  kind,
						  {tapTask("guide.introduction_do_task43000101_1_1"),
						   accept,
						   tapTask("guide.introduction_do_task43000101_1_3"),
						   {"DungeonEntryUI", fight.place, says(fight.textKey)},
						   {"DungeonSeriesUI", "@choice", {}, 1},
						   {"DungeonSeriesUI", "@wanted"}}});
		const int handInGuide = fight.guide + 1; // as in TASKS
		guides.push_back({handInGuide, kind, {tapTask("guide.introduction_submit_task43000101_1_1"), handIn}});
	}

	for(const TaskGuides &task : TASKS) {
		const bool isOnlyTalk = task.start == task.finish;
		if(isOnlyTalk)
			guides.push_back({task.start, Guide::free, {goToNpc, accept, goToNpc, handIn}});
	}
}
}

std::span<const Guide> allGuides()
{
	static const std::vector<Guide> guides = [] {
		auto newGuides = createFeatureGuides();
		addTaskGuides(newGuides);
		return newGuides;
	}();
	return guides;
}

const Guide *findGuide(int id)
{
	const auto guides = allGuides();
	const auto guide = std::find_if(guides.begin(), guides.end(), [id](auto &entry) { return entry.id == id; });
	return guide == guides.end() ? nullptr : &*guide;
}

std::span<const TaskGuides> allTaskGuides()
{
	return TASKS;
}

bool isTaskGuide(int id)
{
	return std::any_of(std::begin(TASKS), std::end(TASKS),
					   [id](auto &task) { return task.start == id || task.finish == id; });
}
