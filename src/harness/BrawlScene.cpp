/*
 * Builds a stage where a fight never runs out. createBattleground loads the tables and starts the
 * game, then createBrawlScene adds the hero and the HUD. A handler that runs each frame revives
 * the hero, replaces the allies and tops up the bandits. The helpers look at the scene itself
 * instead of keeping counters, so they can run again at any time.
 */
#include "harness/BrawlScene.h"
#include "battle/fighter/Obj.h"
#include "battle/show/ArmCache.h"
#include "config/Registry.h"
#include "config/tables/ChangeWeaponCfg.h"
#include "config/tables/DropItemTpltCfg.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/ResCfg.h"
#include "config/tables/RoleTpltCfg.h"
#include "config/tables/StateMutexCfg.h"
#include "core/Random.h"
#include "engine/Sprite.h"
#include "features/role/RoleController.h"
#include "features/skill/SkillController.h"
#include "harness/Brawler.h"
#include "hud/FightingUI.h"
#include "hud/Huds.h"
#include "scene/Game.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"

namespace {
// Shared by the hero and the allies, while bandits keep the attributes they were created with.
constexpr BattleAttr HERO_ATTRIBUTES{
	.hp = 5000, .hpLim = 5000, .force = 200, .forceLim = 200, .total_attack = 80, .total_defence = 40};

std::vector<const SkillMoveLevelRow *> getFirstMoves(const std::vector<int> &skills)
{
	std::vector<const SkillMoveLevelRow *> moves;
	// Ids without a row are left out, so the result can be shorter than the input, or empty.
	for(int id : skills)
		if(const auto *row = the<SkillCfg>().getSkillMoveLevel(id, 1, 1))
			moves.push_back(row);
	return moves;
}

// Allies come from the left, and bandits from both sides.
void addFighter(ObjType::Value type, int id, const std::vector<int> &skills)
{
	the<ArmCache>().addResourceId(id);
	const auto fighter = the<ObjMgr>().create(type, id);
	const auto moves = getFirstMoves(skills);
	// A fighter without moves would have nothing to attack with, so it never joins the scene.
	if(!fighter || moves.empty())
		return;

	const bool isBandit = type == ObjType::eMonster;
	const bool comesFromRight = isBandit && the<GameRandom>().fromOneTo(2) == 1;
	const float x = comesFromRight ? BRAWL_GROUND.right() : BRAWL_GROUND.x;
	// fromOneTo starts at 1, so with a height of 150 and a y of 20 the fighters stand between 21
	// and 170.
	fighter->setPosition(x, BRAWL_GROUND.y + the<GameRandom>().fromOneTo(BRAWL_GROUND.height));
	if(!isBandit)
		fighter->attr = HERO_ATTRIBUTES;
	// The brain is set before the fighter joins, so the scene never holds one without it.
	fighter->brain = std::make_unique<Brawler>(*fighter, moves);
	the<Scene>().objJoinScene(fighter);
}

// Adds the player's hero, with a skill in every slot.
void addHero()
{
	constexpr int FIRST_SPEAR_SKILL = 30101;
	auto &role = the<RoleController>().getRoleInfo();
	role.name = "灯影";
	role.career = Career::eSpear;
	role.gender = GenderType::Male;
	role.lv = 12;
	the<RoleController>().setRoleID(ObjId(1));

	// Slots 1 to 4 get the skills 30101 to 30104.
	for(uint8_t slot = 1; slot <= 4; slot++)
		the<SkillController>().set_skill_info({FIRST_SPEAR_SKILL + slot - 1, 1, 1, slot});

	the<Game>().createMainRole();
	MainRole &hero = *the<Game>().getMainRole();
	// The role data above contains no fighting values, so they are set on the finished hero.
	hero.attr = HERO_ATTRIBUTES;
	hero.setPosition(BRAWL_GROUND.middle());
	the<Scene>().objJoinScene(std::static_pointer_cast<Obj>(hero.shared_from_this()));
}

void reviveHero()
{
	MainRole *hero = the<Scene>().hero();
	// Waits until no act is running, so that the fall is played to its end before the hero stands
	// up.
	if(hero && hero->attr.hp <= 0 && !hero->currentAct()) {
		hero->hpRecover();
		hero->interruptAndStand();
	}
}

// New allies come when all others are defeated.
void replaceAllies()
{
	constexpr int ALLY_FIGURES[] = {4, 5};
	for(Obj *ally : the<Scene>().findObjsByType(ObjType::eRole))
		if(ally->attr.hp <= 0 && !ally->currentAct())
			ally->removeSelf();
	// Asks the scene again after the removals. An ally whose last act is still running counts too,
	// so the new pair waits for it.
	if(!the<Scene>().findObjsByType(ObjType::eRole).empty())
		return;
	for(int figure : ALLY_FIGURES) {
		// Figure 4 gives career 2 and the skills 30200 to 30203; figure 5 gives career 3 and 30300
		// to 30303.
		const int career = (figure + 1) / 2;
		const int firstSkill = career * 100 + 30000;
		addFighter(ObjType::eRole, figure, {firstSkill, firstSkill + 1, firstSkill + 2, firstSkill + 3});
	}
}

void addMissingBandit()
{
	constexpr int BANDITS[] = {42000001, 42000004, 42000005};
	constexpr size_t MAX_BANDITS = 6;
	// Adds at most one bandit per call, so an empty ground fills up over six frames. Defeated
	// bandits count until they leave the scene.
	if(the<Scene>().findObjsByType(ObjType::eMonster).size() >= MAX_BANDITS)
		return;
	// The random number runs from 1 to 3, so one is subtracted for the index.
	const int id = BANDITS[the<GameRandom>().fromOneTo(std::size(BANDITS)) - 1];
	std::vector<int> skills;
	// The row is used without a test, so each id in BANDITS needs one in the monster table.
	for(auto &skill : the<MonsterCfg>().get(id)->skill)
		skills.push_back(skill.id);
	addFighter(ObjType::eMonster, id, skills);
}
}

std::shared_ptr<Stage> createBattleground(const Rect &ground)
{
	the<ResCfg>().load();
	the<SkillCfg>().load();
	the<StateMutexCfg>().load();
	the<Registry>().load();
	the<MonsterCfg>().load();
	the<RoleTpltCfg>().load();
	the<ChangeWeaponCfg>().load();
	the<DropItemTpltCfg>().load();
	the<GeneralCfg>().load();

	auto stage = std::make_shared<Stage>();
	// Added from back to front, so the near layer covers the far ones.
	for(const char *layer : {"sky", "far", "near"})
		stage->addNew<Sprite>(std::string("map/ridge_") + layer + ".png").setAnchor({0, 0});
	the<Game>().start(*stage);
	the<Scene>().areas.current = ground;
	return stage;
}

std::shared_ptr<Stage> createBrawlScene()
{
	// Has to come first, because addHero needs the loaded tables and the started game.
	auto stage = createBattleground(BRAWL_GROUND);
	addHero();
	the<Huds>().registerHud<FightingUI>();
	the<Huds>().battleMode(SIMULATOR_SCENE_ID);
	stage->add(the<Huds>().at(HudKind::fighting)->shared_from_this(), LayerOrder::eULFighting);
	stage->everyFrame([](double) {
		reviveHero();
		replaceAllies();
		addMissingBandit();
	});
	return stage;
}
