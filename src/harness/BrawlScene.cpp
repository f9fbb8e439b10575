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
constexpr int HELPERS[] = {4, 5}, BANDITS[] = {42000001, 42000004, 42000005};
constexpr size_t MOST_BANDITS = 6;
constexpr int SPEAR_SKILLS = 30101;
constexpr BattleAttr HERO{
	.hp = 5000, .hpLim = 5000, .force = 200, .forceLim = 200, .total_attack = 80, .total_defence = 40};

std::vector<const SkillMoveLevelRow *> movesOf(const std::vector<int> &skills)
{
	std::vector<const SkillMoveLevelRow *> moves;
	for(int id : skills)
		if(const auto *row = the<SkillCfg>().getSkillMoveLevel(id, 1, 1))
			moves.push_back(row);
	return moves;
}

void join(ObjType::Value type, int id, const std::vector<int> &skills)
{
	the<ArmCache>().addResourceId(id);
	const auto made = the<ObjMgr>().create(type, id);
	const auto moves = movesOf(skills);
	if(!made || moves.empty())
		return;
	const bool bandit = type == ObjType::eMonster;
	const bool fromRight = bandit && the<GameRandom>().fromOneTo(2) == 1;
	made->setPosition(fromRight ? BRAWL_GROUND.right() : BRAWL_GROUND.x,
					  BRAWL_GROUND.y + the<GameRandom>().fromOneTo(BRAWL_GROUND.height));
	if(!bandit)
		made->attr = HERO;
	made->brain = std::make_unique<Brawler>(*made, moves);
	the<Scene>().objJoinScene(made);
}

// Adds the player's hero, with a skill in every slot.
void joinHero()
{
	auto &role = the<RoleController>().getRoleInfo();
	role.name = "灯影";
	role.career = Career::eSpear;
	role.gender = GenderType::Male;
	role.lv = 12;
	the<RoleController>().setRoleID(ObjId(1));
	for(uint8_t slot = 1; slot <= 4; slot++)
		the<SkillController>().set_skill_info({SPEAR_SKILLS + slot - 1, 1, 1, slot});
	the<Game>().createMainRole();
	MainRole &hero = *the<Game>().getMainRole();
	hero.attr = HERO;
	hero.setPosition(BRAWL_GROUND.middle());
	the<Scene>().objJoinScene(std::static_pointer_cast<Obj>(hero.shared_from_this()));
}

void refill()
{
	const auto &scene = the<Scene>();
	if(MainRole *hero = scene.hero(); hero && hero->attr.hp <= 0 && !hero->currentAct()) {
		hero->hpRecover();
		hero->interruptAndStand();
	}
	for(Obj *obj : scene.findObjsByType(ObjType::eRole))
		if(obj->attr.hp <= 0 && !obj->currentAct())
			obj->removeSelf();
	if(scene.findObjsByType(ObjType::eRole).empty())
		for(int id : HELPERS) {
			const int career = (id + 1) / 2 * 100 + 30000;
			join(ObjType::eRole, id, {career, career + 1, career + 2, career + 3});
		}
	if(scene.findObjsByType(ObjType::eMonster).size() >= MOST_BANDITS)
		return;
	const int id = BANDITS[the<GameRandom>().fromOneTo(std::size(BANDITS)) - 1];
	std::vector<int> skills;
	for(auto &skill : the<MonsterCfg>().get(id)->skill)
		skills.push_back(skill.id);
	join(ObjType::eMonster, id, skills);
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
	for(const char *layer : {"sky", "far", "near"})
		stage->addNew<Sprite>(std::string("map/ridge_") + layer + ".png").setAnchor({0, 0});
	the<Game>().start(*stage);
	the<Scene>().areas.current = ground;
	return stage;
}

std::shared_ptr<Stage> createBrawlScene()
{
	auto stage = createBattleground(BRAWL_GROUND);
	joinHero();
	the<Huds>().registerHud<FightingUI>();
	the<Huds>().battleMode(SIMULATOR_SCENE_ID);
	stage->add(the<Huds>().at(HudKind::fighting)->shared_from_this(), LayerOrder::eULFighting);
	stage->everyFrame([](double) { refill(); });
	return stage;
}
