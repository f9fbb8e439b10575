#include "harness/BrawlScene.h"
#include "battle/fighter/Obj.h"
#include "battle/show/ArmCache.h"
#include "config/Registry.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/ResCfg.h"
#include "config/tables/StateMutexCfg.h"
#include "core/Random.h"
#include "engine/Sprite.h"
#include "harness/Brawler.h"
#include "scene/Game.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"

namespace {
constexpr Rect GROUND{40, 20, 1060, 150};
constexpr int HEROES[] = {1, 4, 5}, BANDITS[] = {42000001, 42000004, 42000005};
constexpr size_t MOST_BANDITS = 6;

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
	const bool fromRight = bandit && the<GameRandom>().upTo(2) == 1;
	made->setPosition(fromRight ? GROUND.right() : GROUND.x, GROUND.y + the<GameRandom>().upTo(GROUND.height));
	if(!bandit) {
		made->attr.hp = made->attr.hpLim = 5000;
		made->attr.total_attack = 80;
		made->attr.total_defence = 40;
	}
	made->brain = std::make_unique<Brawler>(*made, moves);
	the<Scene>().objJoinScene(made);
}

void refill()
{
	const auto &scene = the<Scene>();
	for(Obj *obj : scene.findObjsByType(ObjType::eRole))
		if(obj->attr.hp <= 0 && !obj->currentAct())
			obj->removeSelf();
	if(scene.findObjsByType(ObjType::eRole).empty())
		for(int id : HEROES) {
			const int career = (id + 1) / 2 * 100 + 30000;
			join(ObjType::eRole, id, {career, career + 1, career + 2, career + 3});
		}
	if(scene.findObjsByType(ObjType::eMonster).size() >= MOST_BANDITS)
		return;
	const int id = BANDITS[the<GameRandom>().upTo(std::size(BANDITS)) - 1];
	std::vector<int> skills;
	for(auto &skill : the<MonsterCfg>().get(id)->skill)
		skills.push_back(skill.id);
	join(ObjType::eMonster, id, skills);
}
}

std::shared_ptr<Stage> brawlScene()
{
	the<ResCfg>().load();
	the<SkillCfg>().load();
	the<StateMutexCfg>().load();
	the<Registry>().load();
	the<MonsterCfg>().load();
	auto stage = std::make_shared<Stage>();
	for(const char *layer : {"sky", "far", "near"})
		stage->make<Sprite>(std::string("map/ridge_") + layer + ".png").setAnchor({0, 0});
	the<Game>().start(*stage);
	the<Scene>().areas.current = GROUND;
	stage->everyFrame([](double) { refill(); });
	return stage;
}
