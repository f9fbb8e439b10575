/*
 * Lets a test describe skills in a few fields and play a hero by posting joystick events, without
 * an input device. `defineSkills` writes the skill tables and loads them, `putSkillIntoSlot`
 * equips a skill, and `addHero` creates a hero who listens to `controls`. The tests define their
 * skills before they add the hero.
 */
#pragma once
#include "battle/FightTest.h"
#include "features/role/RoleController.h"
#include "features/skill/SkillController.h"
#include "hud/JsEventIntf.h"
#include "scene/actors/MainRole.h"

// A fight with a hero. The test defines his skills and presses his buttons.
class HeroTest : public FightTest {
protected:
	// The defaults make `{}` the normal attack: skill 1 with one step, no cooldown and no cost.
	struct Skill {
		int id = 1, steps = 1;
		double oaTime = 0, cd = 0;
		int cost = 0, prio = 0;
		bool oneKey = false;
	};
	// Each step of a skill takes 0.5 s and reaches 200 units ahead. Skill 1 is the normal attack.
	void defineSkills(const std::vector<Skill> &skills)
	{
		std::string skillRows, levelRows, moveRows, moveLevelRows, effectRows;
		// Runs on across skills because move ids are row keys: skills with 4 and 1 steps get moves
		// 1 to 4 and 5.
		int moveId = 0;
		for(const Skill &skill : skills) {
			const std::string skillId = std::to_string(skill.id);
			skillRows += iniRow(skill.id, {{"name", skillId},
										   {"AIPrio", std::to_string(skill.prio)},
										   {"oneKeyLaunch", std::to_string(skill.oneKey)}});
			levelRows += iniRow(skill.id, {{"skillId", skillId}, {"level", "1"}, {"cd", std::to_string(skill.cd)}});
			for(int step = 1; step <= skill.steps; step++) {
				moveId++;
				moveRows += iniRow(moveId, {{"skillId", skillId}, {"step", std::to_string(step)}});
				moveLevelRows += iniRow(moveId, {{"moveId", std::to_string(moveId)},
												 {"level", "1"},
												 {"actionIndex", "1"},
												 {"prepareTime", "1"},
												 {"oaTime", std::to_string(skill.oaTime)},
												 {"consumeMP", std::to_string(skill.cost)}});
				effectRows += iniRow(moveId, {{"moveLevelId", std::to_string(moveId)},
											  {"actType", "2"},
											  {"actValue2", "1"},
											  {"targetFilters", "A,F"},
											  {"rangeRight", "200"},
											  {"rangeTop", "100"}});
			}
		}
		files.write("ini/skillInit.ini", "[1]\nnormalSkill=1\n");
		files.write("ini/skill.ini", skillRows);
		files.write("ini/skillLevel.ini", levelRows);
		files.write("ini/skillMoves.ini", moveRows);
		files.write("ini/skillMovesLevel.ini", moveLevelRows);
		files.write("ini/skillEffect.ini", effectRows);
		// Has to come after the writes, since it reads the tables just written.
		the<SkillCfg>().load();
	}

	void putSkillIntoSlot(int skillId, int slot) // equips a skill in slot 1 to 4
	{
		the<SkillController>().set_skill_info({.id = skillId, .level = 1, .activated = 1, .seq = uint8_t(slot)});
	}

	template <class T> T &addRole(const std::shared_ptr<T> &role, Vec2 at)
	{
		BattleAttr attr = plainAttributes();
		// Starts with full force, so a skill that costs 30 leaves 70.
		attr.force = attr.forceLim = 100;
		role->mCareer = Career::eSpear;
		return FightTest::addToScene(role, at, attr);
	}
	MainRole &addHero(Vec2 at = {100, 0})
	{
		const auto role = std::make_shared<MainRole>(BODY);
		role->setInstID(HERO_ID);
		// The controller gets the same id as the role, which marks him as the player's own.
		the<RoleController>().setRoleID(HERO_ID);
		auto &hero = addRole(role, at);
		hero.listenJoystick(controls);
		return hero;
	}

	// A press carries the current time; a release leaves the value out.
	void pressButton(EventType::Value button) { controls.post({button, the<GameClock>().timeSinceAppStart()}); }
	void releaseButton(EventType::Value button) { controls.post({button}); }
	// The event holds the reversed direction: {-90, 0} is posted to walk right.
	void moveStick(Vec2 stick) { controls.post({.type = EventType::eJoystick, .stick = -stick}); }

	static constexpr ObjId HERO_ID{7};
	JsEventIntf controls;
};
