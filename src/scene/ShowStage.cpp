#include "scene/ShowStage.h"
#include "config/tables/RoleTpltCfg.h"
#include "scene/actors/Role.h"

namespace {
constexpr float DEEP = 10, AWAY = 20;
constexpr double PAUSE = 0.4; // seconds that a character rests after a skill before he walks back to his place
}

ShowStage::ShowStage(float halfWidth)
{
	auto &figures = addNew<Node>();
	show = std::make_unique<BattleShow>(figures, addNew<Node>());
	scene.show = show.get();
	scene.areas.current = Rect{-halfWidth, -DEEP, 2 * halfWidth, 2 * DEEP};
	everyFrame([this](double dt) { step(dt); });
}

ShowStage::~ShowStage()
{
	scene.clear();
}

Role &ShowStage::addCharacter(int career, int gender, Vec2 home, bool looksLeft)
{
	const RoleTpltRow &look = the<RoleTpltCfg>().getByCareerGender(career, gender);
	const auto role = std::make_shared<Role>(look.res_id);
	role->mCareer = career;
	role->mGender = gender;
	role->ownIdleMovement = "fightIdle";
	role->setPosition(home);
	people.push_back({role, home, looksLeft});
	people.back().faceInitialDirection();
	scene.objJoinScene(role);
	role->loadAnimate();
	role->interruptAndStand();
	return *role;
}

void ShowStage::removeCharacter(Role &character)
{
	std::erase_if(people, [&](auto &it) { return it.role.get() == &character; });
	scene.objLeaveScene(character);
}

void ShowStage::perform(Role &character, const SkillMoveLevelRow &move)
{
	for(auto &it : people)
		if(it.role.get() == &character) {
			character.clearState();
			character.setPosition(it.home);
			it.faceInitialDirection();
			character.demoSkillMove(move);
		}
}

void ShowStage::Person::faceInitialDirection() const
{
	if(looksLeft)
		role->turnLeft();
	else
		role->turnRight();
}

void ShowStage::step(double dt)
{
	scene.step(dt);
	for(auto &it : people) {
		const bool rests = !it.role->currentAct() && !it.role->hasNextSkillStep();
		it.restedFor = rests ? it.restedFor + dt : 0;
		if(it.restedFor < PAUSE)
			continue;
		if((it.role->position() - it.home).length() > AWAY)
			it.role->walkTo(it.home);
		else
			it.faceInitialDirection();
	}
}
