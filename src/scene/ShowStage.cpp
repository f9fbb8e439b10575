/*
 * Runs a small scene of its own, in which characters perform on request and then return to their
 * places. Each frame, step first advances the scene and then looks at every person: whoever has
 * rested long enough walks home, or turns to his initial direction if he is near.
 */
#include "scene/ShowStage.h"
#include "config/tables/RoleTpltCfg.h"
#include "scene/actors/Role.h"

ShowStage::ShowStage(float halfWidth)
{
	constexpr float HALF_DEPTH = 10;
	auto &figures = addNew<Node>();
	show = std::make_unique<BattleShow>(figures, addNew<Node>());
	scene.show = show.get();
	scene.areas.current = Rect{-halfWidth, -HALF_DEPTH, 2 * halfWidth, 2 * HALF_DEPTH};
	everyFrame([this](double dt) { step(dt); });
}

ShowStage::~ShowStage()
{
	// Runs while show still exists: as a later member, it is destroyed before scene, which holds a
	// plain pointer to it.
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
	for(auto &person : people) {
		if(person.role.get() != &character)
			continue;
		character.clearState();
		character.setPosition(person.home);
		person.faceInitialDirection();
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
	constexpr double REST_SECONDS = 0.4; // after a skill, before the character walks back to his place
	constexpr float MAX_DISTANCE = 20; // a character who is closer to his place stays where he is
	scene.step(dt);
	for(auto &person : people) {
		const bool rests = !person.role->currentAct() && !person.role->hasNextSkillStep();
		// A current act or a pending skill step sets the count back to zero, so the full pause
		// starts again afterwards.
		person.restedFor = rests ? person.restedFor + dt : 0;
		if(person.restedFor < REST_SECONDS)
			continue;
		// Someone 30 away walks, someone 15 away only turns.
		if((person.role->position() - person.home).length() > MAX_DISTANCE)
			person.role->walkTo(person.home);
		else
			person.faceInitialDirection();
	}
}
