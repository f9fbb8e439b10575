/*
 * Shows fighters one at a time and lets each perform its moves on three dummies, in an endless
 * cycle. listSkillPerformers() gathers the fighters from the tables, and a Parade object, called
 * every frame, waits for quiet on the stage before it launches the next move. When a fighter has
 * no moves left, the scene is cleared and the next fighter and new dummies are created.
 */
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
constexpr Vec2 PERFORMER_POSITION{400, 90}, DUMMY_POSITIONS[] = {{510, 90}, {640, 70}, {300, 110}};
constexpr BattleAttr LASTING_ATTRIBUTES{.hp = 1e6, .hpLim = 1e6, .force = 200, .forceLim = 200, .total_attack = 100};

std::vector<const SkillMoveLevelRow *> getAllMoves(const Performer &performer)
{
	std::vector<const SkillMoveLevelRow *> moves;
	for(int id : performer.skills)
		for(int step = 1; const auto *row = the<SkillCfg>().getSkillMoveLevel(id, 1, step); step++)
			moves.push_back(row);
	return moves;
}

class Parade {
public:
	explicit Parade(Label &title) : title(title), performers(listSkillPerformers()) {}

	void step(double dt)
	{
		constexpr double PAUSE = 0.4; // seconds between two moves
		// Any activity restarts the pause, so 0.4 seconds without interruption have to pass. Time
		// spent loading does count, so a fighter that loads slowly begins as soon as it is ready.
		idleSeconds = isMoveRunning() ? 0 : idleSeconds + dt;
		const bool isLoading = fighter && !fighter->isResLoaded();
		if(idleSeconds < PAUSE || isLoading)
			return;
		idleSeconds = 0;
		// This is also how the parade begins: at first the list is empty, and the fighter is
		// created here before anything below uses it.
		if(remainingMoves.empty())
			return showNextPerformer();

		// Moves can shift the fighters and hurt the dummies, so each move starts from the same
		// positions and with full dummies.
		resetFighters();
		const auto move = std::make_shared<SkillMove>(*remainingMoves.front());
		move->aiTarget = dummies.front()->getInstID();
		fighter->launchSkillMove(move);
		title.setText(describeMove(*remainingMoves.front()));
		remainingMoves.erase(remainingMoves.begin());
	}

private:
	bool isMoveRunning() const
	{
		const auto isBusy = [](const Obj *obj) { return obj->currentAct() || obj->hasNextSkillStep(); };
		// A bullet can still be flying after its shooter has finished the move.
		if(!the<Scene>().findObjsByType(ObjType::eFlyEffect).empty()) // bullets
			return true;
		return (fighter && isBusy(fighter)) || std::ranges::any_of(dummies, isBusy);
	}

	void showNextPerformer()
	{
		constexpr int DUMMY_ID = 42000001;
		// The pointers to the fighter and the dummies refer to objects of the old scene from here
		// on, so both must be replaced before the next frame uses them.
		the<Scene>().clear();
		const Performer &performer = performers[nextPerformer];
		nextPerformer = (nextPerformer + 1) % performers.size();
		remainingMoves = getAllMoves(performer);

		fighter = addFighter(performer.kind, performer.id, 1);
		if(auto *role = dynamic_cast<Role *>(fighter)) { // each career has a male and a female figure
			// Figures 1 and 2 are the man and the woman of career 1, and 3 and 4 those of career
			// 2. listSkillPerformers() numbers them in the same way.
			role->mCareer = (performer.id + 1) / 2;
			role->mGender = performer.id % 2 ? GenderType::Male : GenderType::Female;
		}
		dummies.clear();
		for(size_t i = 0; i < std::size(DUMMY_POSITIONS); i++)
			dummies.push_back(addFighter(ObjType::eMonster, DUMMY_ID, 2));
		resetFighters();
	}

	static Obj *addFighter(ObjType::Value kind, int id, int camp)
	{
		the<ArmCache>().addResourceId(id);
		const auto fighter = the<ObjMgr>().create(kind, id);
		if(fighter->brain)
			fighter->brain->stop();
		fighter->attr = LASTING_ATTRIBUTES;
		// The performer is in camp 1 and the dummies are in camp 2, which makes them opponents.
		fighter->side.camp = camp;
		the<Scene>().objJoinScene(fighter);
		// The caller gets a plain pointer, which stays valid only while the scene holds the
		// fighter.
		return fighter.get();
	}

	void resetFighters()
	{
		fighter->setPosition(PERFORMER_POSITION);
		fighter->turnRight();
		for(size_t i = 0; i < dummies.size(); i++) {
			dummies[i]->setPosition(DUMMY_POSITIONS[i]);
			dummies[i]->attr.hp = LASTING_ATTRIBUTES.hp;
		}
	}

	std::string describeMove(const SkillMoveLevelRow &move) const
	{
		const auto *monster = the<MonsterCfg>().get(fighter->mTpltID);
		return fillPlaceholders("%s %d  %s %d", {monster ? monster->name : "", fighter->mRes.mId,
												 the<SkillCfg>().getMove(move.moveId)->name, move.skill_id});
	}

	Label &title;
	const std::vector<Performer> performers;
	size_t nextPerformer = 0; // index in `performers`
	std::vector<const SkillMoveLevelRow *> remainingMoves; // of the current fighter
	Obj *fighter = nullptr;
	std::vector<Obj *> dummies;
	double idleSeconds = 0; // since the end of the last move
};
}

std::vector<Performer> listSkillPerformers()
{
	constexpr int CAREERS = 3;
	std::vector<Performer> performers;
	for(int figure = 1; figure <= 2 * CAREERS; figure++) {
		const int career = (figure + 1) / 2;
		// This reference is valid only until the next insertion into the vector, so the inner loop
		// must not add performers.
		auto &role = performers.emplace_back(Performer{ObjType::eRole, figure, {}});
		for(auto &[id, skill] : the<SkillCfg>().all())
			if(skill.career == career)
				role.skills.push_back(id);
	}
	for(auto &[id, general] : the<GeneralCfg>().all())
		performers.push_back({ObjType::eAssistNPC, general.monster_id, general.active_skill});

	for(auto &[id, monster] : the<MonsterCfg>().all()) {
		auto performer = std::ranges::find(performers, id, &Performer::id); // generals also have a row for monsters
		// Inserting may move the elements, so the iterator has to be replaced by the returned one
		// before it is used below.
		if(performer == performers.end())
			performer = performers.insert(performer, {ObjType::eMonster, id, {}});
		for(auto &skill : monster.skill)
			performer->skills.push_back(skill.id);
	}
	// Done last, since a general without an active skill may have received skills from its monster
	// row.
	std::erase_if(performers, [](auto &performer) { return performer.skills.empty(); });
	return performers;
}

std::shared_ptr<Stage> createSkillParadeScene()
{
	auto stage = createBattleground(BRAWL_GROUND);
	auto &title = stage->addNew<Label>("", TextStyle{.size = 24, .outline = 2});
	title.setPosition(DESIGN_RESOLUTION.width / 2, DESIGN_RESOLUTION.height - 30);
	// The callback owns the parade, which keeps a reference to the title. The title belongs to the
	// same stage.
	stage->everyFrame([parade = std::make_shared<Parade>(title)](double dt) { parade->step(dt); });
	return stage;
}
