#include "harness/SkillParade.h"
#include "battle/fighter/Obj.h"
#include "battle/show/ArmCache.h"
#include "battle/skill/SkillMove.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/ResCfg.h"
#include "core/Format.h"
#include "engine/Label.h"
#include "harness/BrawlScene.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/actors/Role.h"
#include "scene/brains/Brain.h"

namespace {
constexpr Vec2 PLACE{400, 90}, DUMMIES[] = {{510, 90}, {640, 70}, {300, 110}};
constexpr int DUMMY = 42000001, CAREERS = 3;
constexpr double REST = 0.4; // seconds between two moves
constexpr BattleAttr LASTS{.hp = 1e6, .hpLim = 1e6, .force = 200, .forceLim = 200, .total_attack = 100};

std::vector<const SkillMoveLevelRow *> movesOf(const Performer &performer)
{
	std::vector<const SkillMoveLevelRow *> moves;
	for(int id : performer.skills)
		for(int step = 1; const auto *row = the<SkillCfg>().getSkillMoveLevel(id, 1, step); step++)
			moves.push_back(row);
	return moves;
}

class Parade {
public:
	explicit Parade(Label &title) : title(title), all(listSkillPerformers()) {}

	void step(double dt)
	{
		const auto busy = [](const Obj *it) { return it->currentAct() || it->hasNextSkillStep(); };
		const bool bullets = !the<Scene>().findObjsByType(ObjType::eFlyEffect).empty();
		rested = bullets || (star && busy(star)) || std::ranges::any_of(dummies, busy) ? 0 : rested + dt;
		if(rested < REST || (star && !star->isResLoaded()))
			return;
		rested = 0;
		if(moves.empty())
			return next();
		arrange();
		const auto move = std::make_shared<SkillMove>(*moves.front());
		move->aiTarget = dummies.front()->getInstID();
		star->launchSkillMove(move);
		title.setText(nameOf(*moves.front()));
		moves.erase(moves.begin());
	}

private:
	void next()
	{
		the<Scene>().clear();
		const Performer &performer = all[place++ % all.size()];
		moves = movesOf(performer);
		star = join(performer.kind, performer.id, 1);
		if(auto *role = dynamic_cast<Role *>(star)) {
			role->mCareer = (performer.id + 1) / 2;
			role->mGender = performer.id % 2 ? GenderType::Male : GenderType::Female;
		}
		dummies.clear();
		for(size_t i = 0; i < std::size(DUMMIES); i++)
			dummies.push_back(join(ObjType::eMonster, DUMMY, 2));
		arrange();
	}

	static Obj *join(ObjType::Value kind, int id, int camp)
	{
		the<ArmCache>().addResourceId(id);
		const auto made = the<ObjMgr>().create(kind, id);
		if(made->brain)
			made->brain->stop();
		made->attr = LASTS;
		made->side.camp = camp;
		the<Scene>().objJoinScene(made);
		return made.get();
	}

	void arrange()
	{
		star->setPosition(PLACE);
		star->turnRight();
		for(size_t i = 0; i < dummies.size(); i++) {
			dummies[i]->setPosition(DUMMIES[i]);
			dummies[i]->attr.hp = LASTS.hp;
		}
	}

	std::string nameOf(const SkillMoveLevelRow &move) const
	{
		const auto *monster = the<MonsterCfg>().get(star->mTpltID);
		return fillPlaceholders("%s %d  %s %d", {monster ? monster->name : "", star->mRes.mId,
												 the<SkillCfg>().getMove(move.moveId)->name, move.skill_id});
	}

	Label &title;
	const std::vector<Performer> all;
	size_t place = 0;
	std::vector<const SkillMoveLevelRow *> moves; // remaining moves of the current fighter
	Obj *star = nullptr;
	std::vector<Obj *> dummies;
	double rested = 0;
};
}

std::vector<Performer> listSkillPerformers()
{
	std::vector<Performer> all;
	for(int body = 1; body <= 2 * CAREERS; body++) {
		auto &role = all.emplace_back(Performer{ObjType::eRole, body, {}});
		for(auto &[id, skill] : the<SkillCfg>().all())
			if(skill.career == (body + 1) / 2)
				role.skills.push_back(id);
	}
	for(auto &[id, general] : the<GeneralCfg>().all())
		all.push_back({ObjType::eAssistNPC, general.monster_id, general.active_skill});
	for(auto &[id, monster] : the<MonsterCfg>().all()) {
		const auto general = std::ranges::find(all, id, &Performer::id);
		auto &skills =
			general == all.end() ? all.emplace_back(Performer{ObjType::eMonster, id, {}}).skills : general->skills;
		for(auto &skill : monster.skill)
			skills.push_back(skill.id);
	}
	std::erase_if(all, [](auto &it) { return it.skills.empty(); });
	return all;
}

std::shared_ptr<Stage> createSkillParadeScene()
{
	auto stage = createBattleground(BRAWL_GROUND);
	auto &title = stage->addNew<Label>("", TextStyle{.size = 24, .outline = 2});
	title.setPosition(DESIGN_RESOLUTION.width / 2, DESIGN_RESOLUTION.height - 30);
	stage->everyFrame([parade = std::make_shared<Parade>(title)](double dt) { parade->step(dt); });
	return stage;
}
