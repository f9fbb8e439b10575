/*
 * Translates a tutorial guide and its step into the HUD node to point at. The town's HUD takes
 * precedence, and the battle's HUD is asked only if there is no town. In town, the RING table is
 * searched first, then come the task guides, the grid and the level reward. A default GuideTarget
 * means that the step has nothing to show on the HUD. In the other direction, ringIconLanded()
 * reports to GuideManager that the ring has opened.
 */
#include "hud/HudGuide.h"
#include "features/guide/GuideManager.h"
#include "hud/Huds.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"

namespace {
using namespace GuideId;

// Guides that open the ring of icons and tap one of them.
constexpr struct {
	// Must be unique in the table, since inTown() stops at the first match. Several guides may
	// share an icon.
	int guide;
	int icon; // its tag in the ring
} RING[] = {
	{GUIDE_WEAPON_STRENGTHEN, 1},
	{GUIDE_WEAPON_FORGE, 1},
	{GUIDE_WEAPON_DRAW_STONE, 1},
	{GUIDE_LOAD_EQUIP, 1},
	{GUIDE_SACRED_WEAPON_1, 2},
	{GUIDE_SACRED_WEAPON_2, 2},
	{GUIDE_SACRED_WEAPON_4, 2},
	{GUIDE_SACRED_WEAPON_5, 2},
	{GUIDE_SACRED_WEAPON_7, 2},
	{GUIDE_EQUIP_STRENGTHEN, 3},
	{GUIDE_STONE_INLAY, 3},
	{GUIDE_EQUIP_UPGRADE, 3},
	{GUIDE_SKILL, 4},
	{GUIDE_SKILL_2, 4},
	{GUIDE_ON_MOUNT, 5},
	{GUIDE_ON_MOUNT_SUBGUIDE, 5},
	{GUIDE_MOUNT_TRAIN, 5},
	{GUIDE_MOUNT_UPGRADE, 5},
	{GUIDE_MOUNT_STRENGTHEN, 5},
	{GUIDE_TRIAL_WING, 6},
	{GUIDE_GENERAL, 7},
	{GUIDE_CAMP, 8},
	{GUIDE_ATTACK_FORM, 9},
	{GUIDE_ATTACK_FORM_2, 9},
	{GUIDE_SHINING_WEAPON, 10},
	{GUIDE_UNION, 14},
};

// These begin with a tap on the grid of functions.
constexpr int GRID[] = {
	GUIDE_ARENA,
	GUIDE_EATING_GAME,
	GUIDE_DAILY_TASK,
	GUIDE_HUNT,
	GUIDE_ELITE_DUNGEON,
	GUIDE_GUARD_BARRIER,
	GUIDE_PARKOUR,
	GUIDE_DRAW,
	GUIDE_DRAW_GOLDEN,
	GUIDE_EXP_DUNGEON,
	GUIDE_TRIAL_DUNGEON,
	GUIDE_TRIAL_DUNGEON_PIXIE,
	GUIDE_TRIAL_DUNGEON_WUSHEN,
	GUIDE_TRIAL_DUNGEON_QILIN,
	GUIDE_TEAM_DUNGEON,
	GUIDE_PVP,
	GUIDE_TEAM_3V3,
	GUIDE_WORLD_BOSS,
	GUIDE_EXPEDITION,
};

// The first tag selects a block of the HUD, and each further tag a child of the node found before:
// {2000, 2200} is child 2200 of block 2000. The result is null as soon as one tag isn't found.
Node *under(const Hud &hud, std::initializer_list<int> tags)
{
	Node *node = nullptr;
	for(int tag : tags) {
		node = node ? node->child(tag) : hud.block(tag);
		if(!node)
			break;
	}
	return node;
}

// These come back to the ring in their third step.
bool comesBack(int guide)
{
	return guide == GUIDE_ATTACK_FORM_2 || guide == GUIDE_ON_MOUNT_SUBGUIDE;
}

// Odd steps point at the button that opens the ring, even steps at the icon in it.
// GUIDE_ON_MOUNT_SUBGUIDE, with icon 5, goes to the button in step 1, icon 5 in step 2, the button
// again in step 3 and icon 5 with another picture in step 4. Other guides stop after step 2 unless
// comesBack() names them.
GuideTarget inRing(const Hud &town, int guide, int icon, int step)
{
	const bool goesOn = comesBack(guide);
	if(step == 1 || (step == 3 && goesOn))
		return {town.find("expanseBtn"), {94, 94}, "mainUI_shuoqianniu.png"};
	if(step == 2 || (step == 4 && goesOn))
		return {under(town, {3000, 3300, 1, icon}),
				{83, 98},
				step == 4 && guide == GUIDE_ON_MOUNT_SUBGUIDE ? "mainUI_zuoqi_Normal.png"
															  : "mainUI_duanzao_Normal.png"};
	return {};
}

GuideTarget inTown(const Hud &town, int guide, int step)
{
	for(auto &it : RING)
		if(it.guide == guide)
			return inRing(town, guide, it.icon, step);
	// Task guides point at the task info in step 1 and again in step 3, but those that finish a
	// task do so only in step 1.
	if(GuideManager::is_task_guide(guide) && (step == 1 || (step == 3 && !GuideManager::is_task_finish_guide(guide))))
		return {town.find("nodeTaskInfo"), {120, 120}, "mainUI_youshangjiao_Normal.png"};
	if(step != 1)
		return {};
	if(std::find(std::begin(GRID), std::end(GRID), guide) != std::end(GRID))
		return {under(town, {2000, 2200}), {80, 80}, "mainUI_gongneng_Normal.png"};
	if(guide == GUIDE_TAKE_LEVEL_REWARD)
		return {under(town, {1000, 1100, 1, 1}), {80, 80}, "mainUI_jiangli_Normal.png"};
	return {};
}

// Where the skill that he is taught stands among his buttons; null when he hasn't got it there.
Node *taughtSkill(const Hud &battle)
{
	// Without a hero the loop doesn't run at all, and the result is null. A button's tag is 1000
	// plus its slot.
	const MainRole *hero = the<Game>().getMainRole();
	for(int slot = EventType::eAtkSkill1; hero && slot <= EventType::eAtkSkill5; slot++)
		if(const auto skill = hero->getSkillInfoFromSlot(slot);
		   skill && skill->id == the<GuideManager>().get_guide_skill_id())
			return under(battle, {4000, 1000 + slot});
	return nullptr;
}

GuideTarget inBattle(const Hud &battle, int guide, int step)
{
	// A missing or hidden button falls through to the empty target at the end, because the later
	// conditions are for other guides.
	if(guide == GUIDE_SACRED_WEAPON_3 && step == 1)
		if(Node *button = under(battle, {4000, 1000 + EventTypeSacredWeapon}); button && button->visible())
			return {button, {80, 80}, "common_tubiaokuang.png"};
	if(guide == GUIDE_SKILL_ATTACK_2 && step == 1)
		if(Node *button = taughtSkill(battle))
			return {button, {80, 80}, "common_tubiaokuang.png"};
	if(guide == GUIDE_SKILL_ATTACK && step == 1)
		return {under(battle, {4000, 1002}), {96, 96}, "zhandojiemian_jineng1_Selected.png"};
	if(guide == GUIDE_MOVE_AND_ATTACK && step == 1)
		return {under(battle, {3000, 3100}), {220, 220}, "zhandojiemian_putonggongji_Normal.png"};
	if(guide == GUIDE_MOVE_AND_ATTACK && step == 2)
		return {under(battle, {4000, 1001}), {120, 123}, "zhandojiemian_putonggongji_Normal.png"};
	return {};
}
}

bool isRingGuide()
{
	const int guide = the<GuideManager>().getCurGuideInfo().guide;
	return std::any_of(std::begin(RING), std::end(RING), [&](auto &it) { return it.guide == guide; });
}

void ringIconLanded(int icon)
{
	// Reports to each guide that uses this icon, not just the running one. For icon 9 that is step
	// 1 of GUIDE_ATTACK_FORM and step 3 of GUIDE_ATTACK_FORM_2, the step in which it returns to
	// the ring.
	for(auto &it : RING)
		if(it.icon == icon)
			the<GuideManager>().finishStep(it.guide, comesBack(it.guide) ? 3 : 1);
}

GuideTarget hudGuideTarget(int guide, int step)
{
	const auto &huds = the<Huds>();
	if(const Hud *town = huds.at(HudKind::town))
		return inTown(*town, guide, step);
	const Hud *battle = huds.at(HudKind::fighting);
	return battle ? inBattle(*battle, guide, step) : GuideTarget();
}
