/*
 * Builds the table of guides as constant data. Small helpers turn braced rows into steps: Steps
 * flattens nested groups into one list, skippable, hint and unless mark steps, and ring and grid
 * put the way to a feature in front. The first call of allGuides runs all this once and joins the
 * feature guides, the unused ones and the task guides into one vector. Step numbers are positions
 * in the flattened list, counted from 1, so an inserted step shifts the numbers of those behind
 * it.
 */
#include "features/guide/GuideTable.h"
#include "core/Enums.h"
#include "features/guide/TaskGuides.h"
#include <algorithm>

namespace {
using enum GuideId::Value;

// `says`, `box` and `bubble` differ only in the kind of words they create. They pass the key on
// and don't look up the text here.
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

// One step, written as {screen, control, words}, or several in a row, written as {step, step, ...}.
struct Steps {
	// Not explicit, so that a row such as `{TOWN, "jiangli"}` can turn into a list of one step.
	Steps(const char *screen, const char *control, GuideWords words = {}) : all{{screen, control, words}} {}
	// Lets `AUTOMATIC_STEP` and the results of `hint` and `unless` stand among braced rows.
	Steps(GuideStep step) : all{std::move(step)} {}
	// Each part may hold several steps, and they are joined in order, so groups can be nested.
	// GUIDE_ON_MOUNT_SUBGUIDE has three parts: an automatic step, `btnClose`, and a ring with one
	// more step. They become 1 + 1 + 3 = 5 steps. A pair of strings isn't mistaken for a list of
	// two parts, because no constructor takes a single string.
	Steps(std::initializer_list<Steps> parts)
	{
		for(auto &part : parts)
			all.insert(all.end(), part.all.begin(), part.all.end());
	}
	// Hands the flattened steps to a table row. A row that has `skippable` or `ring` groups
	// directly in its list has to begin with `Steps{`, because a plain brace list there is read as
	// single steps, and a group can't be converted to one.
	operator std::vector<GuideStep>() const { return all; }

	std::vector<GuideStep> all;
};

// The game does this step by itself, for example by opening a screen. There is nothing to point at.
const GuideStep AUTOMATIC_STEP;

// The player doesn't get these steps if the control of the first one doesn't exist.
Steps skippable(Steps steps)
{
	// Only the first step carries the count, which covers the whole group including itself.
	// findNextStep adds it to the step number, so from step 4 with a count of 3 it goes on at step
	// 7. Groups may be nested: in GUIDE_TAKE_LEVEL_REWARD, `btnLevel` gets 2, and `@level10`
	// inside gets 1. An inner group has to start after the outer group's first step, or the outer
	// count overwrites the inner one. The group must not be empty.
	steps.all[0].stepsToSkip = steps.all.size();
	return steps;
}

// The guide ends if the player does something else.
GuideStep hint(const char *screen, const char *control, GuideWords words = {})
{
	GuideStep step{screen, control, words};
	// The mark belongs to this one step. In GUIDE_PVP, the first three steps stay without it, and
	// the three hints after them have it.
	step.isOptional = true;
	return step;
}

// If the control `lackControl` is visible, the guide `earlierGuide` has to run before this step.
GuideStep unless(const char *lackControl, int earlierGuide, GuideStep step)
{
	// findMissingGuide looks for this control on the step's own screen, so it has to belong to
	// `step.screen`. If the sleeping bell is visible in `SacredWeaponUI`, the result is
	// GUIDE_SACRED_WEAPON_1, provided that canShowGuide accepts that guide.
	step.lackControl = lackControl;
	step.earlierGuide = earlierGuide;
	return step;
}

// Steps that open a feature by its icon, either in the ring of icons, which unfolds without a tap, or in the grid of
// functions. `icon` is the word in the name of the icon's picture.
Steps ring(const char *icon, GuideWords words, const Steps &nextSteps)
{
	// Two steps in the town come first, so the first of `nextSteps` is step 3. The words belong to
	// the icon; the step before it has none.
	return {{TOWN, "expanseBtn"}, {TOWN, icon, words}, nextSteps};
}

Steps grid(const char *icon, GuideWords atButton, GuideWords atIcon, const Steps &nextSteps)
{
	// The icon is on another screen, `MainUIEntry`, so it can't be tapped before that screen is in
	// front. Each of the two steps can have its own words. With empty `nextSteps`, as in
	// GUIDE_EATING_GAME, the guide ends at the icon, after two steps.
	return {{TOWN, "btnFunctions", atButton}, {"MainUIEntry", icon, atIcon}, nextSteps};
}

// clang-format off
constexpr int FORCED = Guide::forced, URGENT = FORCED | Guide::urgent, RECHECK = URGENT | Guide::recheck;
// Both contain the same number but are searched differently. For `BELL`, findControl takes row or
// tag 30901 inside `nodeWeapons`. For `SLEEPING_BELL`, it asks the screen's findTutorialTarget for
// `30901`, and the rows below rely on getting null once the bell is awake.
constexpr const char *BELL = "nodeWeapons 30901", *SLEEPING_BELL = "@30901"; // the first sacred weapon

// Each row holds the guide's id, its flags and its steps, and in some rows also the id of a
// feature and that of a second guide, such as GUIDE_EQUIP_UPGRADE_SUBGUIDE. The flag sets contain
// each other: RECHECK includes URGENT, and URGENT includes FORCED. A guide that must not block
// everything else can't use them, so GUIDE_GENERAL has `Guide::urgent` alone, and
// GUIDE_SACRED_WEAPON_1 adds just `Guide::recheck`.
std::vector<Guide> createFeatureGuides()
{
	using enum FunctionIDS::Value;
	// GUIDE_SACRED_WEAPON_1 shows how groups are skipped. The ring makes steps 1 and 2, the first
	// group 3 to 5, the second 6 to 9, `BELL` is 10, and the last group has 11 to 14. If
	// `SacredWeaponUI` is in front and the bell is awake, findNextStep goes from 2 to 3 + 3 = 6.
	// If `@btnSkillOrder` doesn't exist either, it goes on to 6 + 4 = 10. After the bell, if the
	// control `missing` isn't there, 11 + 4 = 15 is beyond the 14 steps, so the guide is over.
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
	// The player may still be using the mail or the lottery that the equipment came from.
	{GUIDE_GET_EQUIP, RECHECK | Guide::keepsScreen, {AUTOMATIC_STEP}},

	// ---- level 3
	{GUIDE_SKILL, RECHECK, ring("jineng", says("guide.introduction_skill_1_1"), {
		{"TalentAndSkillUI", "skill3"},
		skippable({"TalentAndSkillUI", "btnSkillActivate", box("guide.tips.learn_skill")}), // unless it is learnt
		{"TalentAndSkillUI", "btnExit", box("guide.tips.go_out_and_try")}}), Skill},

	// ---- level 4
	{GUIDE_EQUIP_STRENGTHEN, URGENT, ring("duanzao", says("guide.introduction_equipstrengthen_1_1"), {
		skippable({"EquipUI", "btnStrengthen", box("guide.tips.strengthen_equip_1")}),
		{"EquipUI", "@coat", box("guide.tips.strengthen_equip_2")},
		{"EquipUI", "btnStrengthen"}}), Strengthen},
	{GUIDE_TAKE_LEVEL_REWARD, URGENT, Steps{
		{TOWN, "jiangli"},
		skippable({ // unless the reward is claimed already
			{"WelfareUI", "btnLevel"},
			skippable({"WelfareUI", "@level10", box("guide.tips.get_level_rewards")})})}, Reward},

	// ---- level 5
	{GUIDE_DRAW, RECHECK, grid("choujiang", says("guide.introduction_draw_1_1"), {}, {
		skippable({ // unless the free draw is used already
			{"DrawUI", "@btnBreezeShow"},
			{"DrawUI", "btnDrawBreezeOnce", box("guide.tips.draw_free")},
			{"DrawUI", "btnConfirm"},
			{"DrawUI", "btnClose"}})}), Draw},
	{GUIDE_SKILL_2, URGENT, ring("jineng", {}, {
		skippable({ // unless the fourth skill is learnt and upgraded
			{"TalentAndSkillUI", "@fourth"},
			skippable({"TalentAndSkillUI", "btnSkillActivate"}),
			{"TalentAndSkillUI", "btnSkillUpgrade", box("guide.tips.upgrade_skill")}})})},

	// ---- level 7
	{GUIDE_EQUIP_UPGRADE, URGENT, ring("duanzao", {}, {
		{"EquipUI", "btnTabQuality"},
		skippable({
			{"EquipUI", "@ready", box("guide.tips.upgrade_equip")},
			{"EquipUI", "btnUpgradeQuality"}}),
		{"EquipUI", "@shoes"},
		{"EquipUI", "@material", box("guide.tips.equip_upgrade_material")},
		{ALERT, "source1"},
		{"MaterialOutPutUI", "openBarrier"},
		{"DungeonSeriesUI", "btnEnter"}}), StrengthenUpgradeQuality, GUIDE_EQUIP_UPGRADE_SUBGUIDE},
	{GUIDE_EQUIP_UPGRADE_SUBGUIDE, RECHECK, {
		AUTOMATIC_STEP,
		{"EquipUI", "@readyShoes"},
		{"EquipUI", "btnUpgradeQuality"}}},

	// ---- level 8
	{GUIDE_ELITE_DUNGEON, URGENT, grid("guoguanzhanjiang", {}, box("guide.tips.elite_dungeon_output"), {
		{"EliteDungeonUI", "btnEnter"}}), EliteDungeon},
	{GUIDE_SACRED_WEAPON_1, Guide::urgent | Guide::recheck, ring("shenbing", says("guide.introduction_sacred_weapon_1_1"), {
		skippable({ // unless the bell is awake already
			{"SacredWeaponUI", SLEEPING_BELL},
			{"SacredWeaponActivateUI", "btnActivate", box("guide.tips.activate_sacred_weapon")},
			{"SacredWeaponActivateSuccessUI", "btnOk"}}),
		skippable({
			{"SacredWeaponUI", "@btnSkillOrder"},
			{"SacredWeaponSkillSettingUI", "nodeSlot1", box("guide.tips.set_sacred_weapon")},
			{"SacredWeaponSelectSkillUI", "nodeList 1"},
			{"SacredWeaponSkillSettingUI", "btnSave"}}),
		{"SacredWeaponUI", BELL},
		skippable({
			{"SacredWeaponUpgradeUI", "missing", box("guide.tips.sacred_weapon_hungry")},
			skippable({"SacredWeaponComposeUI", "ingredient1"}),
			skippable({ // unless the barrier is locked
				{"SacredWeaponComposeUI", "openBarrier"},
				{"DungeonSeriesUI", "btnEnter"}})})}), SacredWeapon},
	{GUIDE_DRAW_GOLDEN, RECHECK, grid("choujiang", {}, {}, {
		skippable({ // unless the free draw is used already
			{"DrawUI", "@btnGoldenShow"},
			{"DrawUI", "btnGoldenOnce", box("guide.tips.draw_free")},
			{"DrawUI", "btnGoInlay"},
			{"EquipUI", "@coatForJade"},
			{"EquipUI", "@hole", box("guide.tips.inlay_hole")},
			{"EquipInlayUI", "btnInlay"},
			{ALERT, "btnOk"}})}), DrawGolden},

	// ---- level 9
	{GUIDE_ON_MOUNT, RECHECK, ring("zuoqi", {}, {
		{"ZuoqiUI", "btnRide", box("guide.tips.mount_ride_on")},
		{"ZuoqiUI", "btnFodder", box("guide.tips.check_mount_material")},
		{ALERT, "source1"},
		{"TrialBarrierUI", "btnPixie"},
		skippable({"TrialDungeonUI", "@ready", box("guide.tips.mount_challenge_click_check")})}),
		Mount, GUIDE_ON_MOUNT_SUBGUIDE},
	{GUIDE_ON_MOUNT_SUBGUIDE, RECHECK, Steps{
		AUTOMATIC_STEP,
		{"TrialBarrierUI", "btnClose"},
		ring("zuoqi", {}, {"ZuoqiUI", "btnTrain"})}},
	{GUIDE_TRIAL_DUNGEON, URGENT, grid("shilianfuben", says("guide.introduction_trial_1_1"), {}, {
		{"TrialBarrierUI", "@open"},
		skippable({"TrialDungeonUI", "@ready"})}), TrialBarrier},

	// ---- level 10
	{GUIDE_EXP_DUNGEON, URGENT, grid("jingyanfuben", says("guide.introduction_guide_exp_dungeon"), {}, {
		{"ExpDungeonUI", "btnChallenge"}}), ExpDungeon},
	{GUIDE_GENERAL, Guide::urgent, ring("mingjiang", {}, {
		{"GeneralUI", "btnOpenGeneralList"},
		{"GeneralListUI", "general1"},
		skippable({"GeneralDetailUI", "@winHim", box("guide.tips.activate_general")}),
		{"GeneralDetailUI", "btnUpgrade"},
		skippable({ // unless the player has no books
			{"GeneralUpgradeUI", "nodeMaterialList 1", box("guide.tips.general_book")},
			{"GeneralMaterialNumUI", "btnConfirm"},
			{"GeneralUpgradeUI", "btnUpgrade"}}),
		{"GeneralUpgradeUI", "btnExit"},
		skippable({"GeneralUI", "@btnGetReady", box("guide.tips.general_get_ready")}), // unless the general is in use
		{"GeneralUI", "btnExit"}}), General},
	{GUIDE_SACRED_WEAPON_6, RECHECK, Steps{
		AUTOMATIC_STEP,
		unless(SLEEPING_BELL, GUIDE_SACRED_WEAPON_1, {"SacredWeaponUI", BELL}),
		skippable({
			{"SacredWeaponUpgradeUI", "slot1"},
			{"SacredWeaponEquipMaterialUI", "btnEquip"}}),
		skippable({
			{"SacredWeaponUpgradeUI", "slot2"},
			{"SacredWeaponEquipMaterialUI", "btnEquip"}}),
		skippable({
			{"SacredWeaponUpgradeUI", "missing", box("guide.tips.sacred_weapon_lack_material")},
			{"SacredWeaponComposeUI", "openBarrier"},
			{"DungeonSeriesUI", "btnSweep", box("guide.tips.sacred_weapon_sweep")},
			{"DungeonSweepUI", "btn3Times"},
			{"DungeonSweepUI", "btnStartSweep"},
			{"DungeonSweepUI", "@wayBack", box("guide.tips.back_to_sacred_weapon")},
			{"SacredWeaponEquipMaterialUI", "btnEquip"}}),
		skippable({
			{"SacredWeaponUpgradeUI", "slot2", box("guide.tips.equip_sacred_weapon_material")},
			{"SacredWeaponEquipMaterialUI", "btnEquip"}}),
		skippable({
			{"SacredWeaponUpgradeUI", "slot3", box("guide.tips.equip_sacred_weapon_material_2")},
			{"SacredWeaponEquipMaterialUI", "btnEquip"}})}},
	{GUIDE_SACRED_WEAPON_7, URGENT, ring("shenbing", {}, {
		unless(SLEEPING_BELL, GUIDE_SACRED_WEAPON_1, {"SacredWeaponUI", BELL, box("guide.tips.sacred_weapon_upstar")}),
		skippable({"SacredWeaponUpgradeUI", "btnUpStar", box("guide.tips.go_upstar_sacred_weapon")}),
		{"SacredWeaponUpgradeUI", "btnAdvice", box("guide.tips.check_where_to_get_upstar_goods")},
		{ALERT, "source2", box("guide.tips.get_sacred_weapon_upstar_goods")}})},

	// ---- level 11
	{GUIDE_GUARD_BARRIER, URGENT, grid("yifudangguan", {}, {}, {
		{"GuardBarrierEntry", "btnEnter", box("guide.tips.guard_barrier_challenge")}}), GuardBarrier},
	{GUIDE_TRIAL_DUNGEON_QILIN, URGENT, grid("shilianfuben", says("guide.introduction_trial_qilin_1_1"), {}, {
		{"TrialBarrierUI", "btnQilin", box("guide.tips.trial_qilin")},
		skippable({"TrialDungeonUI", "@ready"})}), TrialBarrier_QILIN},

	// ---- level 12
	{GUIDE_TRIAL_DUNGEON_WUSHEN, URGENT, grid("shilianfuben", says("guide.introduction_trial_wushen_1_1"), {}, {
		{"TrialBarrierUI", "btnWushen", box("guide.tips.trial_wushen")},
		skippable({"TrialDungeonUI", "@ready"})}), TrialBarrier_WUSHEN},
	{GUIDE_ATTACK_FORM, URGENT, ring("pozheng", {}, {
		{"AttackFormUI", "btnAddVitality", box("guide.tips.attack_form_vitality_sources")},
		{ALERT, "source1", box("guide.tips.attack_form_trial_barrier")},
		{"TrialBarrierUI", "btnWushen"},
		skippable({"TrialDungeonUI", "@ready"})}), AttForm, GUIDE_ATTACK_FORM_2},
	{GUIDE_ATTACK_FORM_2, URGENT, Steps{
		AUTOMATIC_STEP,
		{"TrialBarrierUI", "btnClose"},
		ring("pozheng", {}, {"AttackFormUI", "btnAttackForm"})}},
	{GUIDE_TOWER, Guide::free, {{"TowerUI", "nodeReward", box("guide.tips.tower_reward")}}},
	{GUIDE_UNION, URGENT, ring("lianmeng", {}, {
		hint("UnionListUI", "btnApply", box("union.guide_tips"))}), Union},
	{GUIDE_ARENA, URGENT, grid("jingji", {}, {}, {
		{"CombatEntry", "btnEnter1"},
		{"ArenaUI", "@challenge"}}), Arena},
	{GUIDE_EATING_GAME, URGENT, grid("baowangzhengba", {}, {}, {}), EatingGame},

	// ---- level 13
	{GUIDE_CAMP, URGENT, ring("bingying", {}, {
		// Skips each visitor who has been sent off.
		skippable({"CampUI", "@visitor1", bubble("camp.guide_desc_1")}),
		skippable({"CampUI", "@visitor2", bubble("camp.guide_desc_2")}),
		skippable({"CampUI", "@visitor3", bubble("camp.guide_desc_3")}),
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
	{GUIDE_EXPEDITION_SUBGUIDE, RECHECK, Steps{
		AUTOMATIC_STEP,
		skippable({
			{"ExpeditionUI", "@box", box("guide.tips.take_expedition_rewards")},
			{"ExpeditionBoxRewardUI", "btnClose"}}),
		{"ExpeditionUI", "btnGenerals", box("guide.tips.upgrade_general_from_expedition")},
		{"GeneralUI", "btnUpgrade"},
		skippable({ // unless the player has no books
			{"GeneralUpgradeUI", "nodeMaterialList 1"},
			{"GeneralMaterialNumUI", "btnConfirm"},
			{"GeneralUpgradeUI", "btnUpgrade"}})}},
	{GUIDE_SHINING_WEAPON, URGENT, ring("1_wuqizhuling", {}, {
		{"ShiningWeaponUI", "btnSource", box("guide.tips.check_shining_weapon_consume_goods")},
		{ALERT, "source1", box("guide.tips.get_shining_weapon_consume_goods")}}), ShiningWeapon},
	};
}

// Nothing starts these guides yet. To let a new feature start its guide, add the feature's id at the end of the row.
std::vector<Guide> createUnusedGuides()
{
	// allGuides contains these rows too, so findGuide finds them, and their ids must differ from
	// the others. One control may serve several steps: in GUIDE_WEAPON_DRAW_STONE, steps 7 and 9
	// both point at `btnUpgrade`, and only the step number tells them apart. If `btnSwallow` in
	// step 8 is missing, findStepOnScreen tries step 7 before step 9.
	return {
	{GUIDE_TRIAL_DUNGEON_PIXIE, URGENT, grid("shilianfuben", {}, {}, {
		{"TrialBarrierUI", "btnPixie", box("guide.tips.trial_pixie")},
		skippable({"TrialDungeonUI", "@ready"})})},
	{GUIDE_TEAM_3V3, URGENT, grid("jingji", {}, {}, {
		{"CombatEntry", "btnEnter4"},
		{"Team3v3Entry", "btnDesc", box("guide.tips.show_3v3_desc")}})},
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
	{GUIDE_WEAPON_STRENGTHEN, URGENT, {{"WeaponUI", "btnStrengthen"}, {"WeaponUI", "btnClose"}}},
	{GUIDE_WEAPON_FORGE, URGENT, {{"WeaponUI", "btnTabForge"}, {"WeaponUI", "btnForge"}, {"WeaponUI", "btnClose"}}},
	{GUIDE_MOUNT_TRAIN, RECHECK, ring("zuoqi", {}, {"ZuoqiUI", "btnClose"})},
	{GUIDE_MOUNT_UPGRADE, RECHECK, ring("zuoqi", {}, {"ZuoqiUI", "btnClose"})},
	{GUIDE_MOUNT_STRENGTHEN, RECHECK, ring("zuoqi", {}, {"ZuoqiUI", "btnClose"})},
	{GUIDE_PARKOUR, URGENT, {{"ParkourEntrance", "btnStartGame"}}},
	{GUIDE_HUNT, URGENT, {{"HuntEntrance", "btnStartHunt"}}},
	{GUIDE_SACRED_WEAPON_2, RECHECK, ring("shenbing", {}, {
		{"SacredWeaponUI", BELL},
		skippable({{"SacredWeaponUpgradeUI", "slot1"}, {"SacredWeaponEquipMaterialUI", "btnEquip"}}),
		skippable({{"SacredWeaponUpgradeUI", "slot2"}, {"SacredWeaponEquipMaterialUI", "btnEquip"}}),
		skippable({{"SacredWeaponUpgradeUI", "slot3"}, {"SacredWeaponEquipMaterialUI", "btnEquip"}}),
		{"SacredWeaponUpgradeUI", "btnClose"},
		{"SacredWeaponUI", "btnClose"}})},
	{GUIDE_SACRED_WEAPON_4, URGENT, ring("shenbing", {}, {
		{"SacredWeaponUI", BELL},
		skippable({{"SacredWeaponUpgradeUI", "slot3"}, {"SacredWeaponEquipMaterialUI", "btnEquip"}}),
		{"SacredWeaponUpgradeUI", "btnUpLevel"},
		{ALERT, "btnOk"}})},
	{GUIDE_SACRED_WEAPON_5, RECHECK, ring("shenbing", {}, {
		{"SacredWeaponUI", BELL},
		{"SacredWeaponUpgradeUI", "missing"},
		{"SacredWeaponComposeUI", "ingredient1"},
		{"SacredWeaponComposeUI", "openBarrier"}})},
	{GUIDE_STONE_INLAY, RECHECK, ring("duanzao", {}, {
		{"EquipUI", "btnTabInlay"},
		{"EquipUI", "@coatForJade"},
		{"EquipUI", "@hole"},
		{"EquipInlayUI", "btnInlay"},
		{ALERT, "btnOk"}})},
	};
}
// clang-format on
}

std::span<const Guide> allGuides()
{
	// Built at the first call and never changed afterwards, so the span, and pointers to its
	// guides, stay valid until the program ends. GuideRun holds such a pointer while a guide runs.
	// Adding guides later could move the others in memory and leave it dangling.
	static const std::vector<Guide> guides = [] {
		std::vector<Guide> newGuides;
		// The braced list keeps the three vectors alive until the loop ends. Its elements are
		// const, so the guides are copied, not moved.
		for(auto &part : {createFeatureGuides(), createUnusedGuides(), createTaskGuides()})
			newGuides.insert(newGuides.end(), part.begin(), part.end());
		return newGuides;
	}();
	return guides;
}

const Guide *findGuide(int id)
{
	const auto guides = allGuides();
	// If an id occurred twice, the first row would win, in the order feature guides, unused
	// guides, task guides.
	const auto guide = std::find_if(guides.begin(), guides.end(), [id](auto &entry) { return entry.id == id; });
	// `guides` is only a view, so the pointer refers to the static table and outlives this
	// function. Callers have to expect null for an id without a row.
	return guide == guides.end() ? nullptr : &*guide;
}
