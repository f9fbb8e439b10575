#pragma once
#include "battle/FightTest.h"
#include "features/role/RoleController.h"
#include "features/skill/SkillController.h"
#include "hud/JsEventIntf.h"
#include "scene/actors/MainRole.h"

// A fight with a hero. The test defines his skills and presses his buttons.
class HeroTest : public FightTest {
protected:
	struct Skill {
		int id = 1, steps = 1;
		double oaTime = 0, cd = 0;
		int cost = 0, prio = 0;
		bool oneKey = false;
	};
	// Each step of a skill takes 0.5 s and reaches 200 units ahead. Skill 1 is the normal attack.
	void defineSkills(const std::vector<Skill> &skills)
	{
		std::string skill, level, move, moveLevel, effect;
		int step = 0;
		for(auto &it : skills) {
			const std::string id = std::to_string(it.id);
			skill += "[" + id + "]\nname=" + id + "\nAIPrio=" + std::to_string(it.prio) +
					 "\noneKeyLaunch=" + std::to_string(it.oneKey) + "\n";
			level += "[" + id + "]\nskillId=" + id + "\nlevel=1\ncd=" + std::to_string(it.cd) + "\n";
			for(int i = 1; i <= it.steps; i++) {
				const std::string key = std::to_string(++step);
				move += "[" + key + "]\nskillId=" + id + "\nstep=" + std::to_string(i) + "\n";
				moveLevel += "[" + key + "]\nmoveId=" + key +
							 "\nlevel=1\nactionIndex=1\nprepareTime=1\noaTime=" + std::to_string(it.oaTime) +
							 "\nconsumeMP=" + std::to_string(it.cost) + "\n";
				effect += "[" + key + "]\nmoveLevelId=" + key +
						  "\nactType=2\nactValue2=1\ntargetFilters=A,F\nrangeRight=200\nrangeTop=100\n";
			}
		}
		files.write("ini/skillInit.ini", "[1]\nnormalSkill=1\n");
		files.write("ini/skill.ini", skill);
		files.write("ini/skillLevel.ini", level);
		files.write("ini/skillMoves.ini", move);
		files.write("ini/skillMovesLevel.ini", moveLevel);
		files.write("ini/skillEffect.ini", effect);
		the<SkillCfg>().load();
	}

	void putSkillIntoSlot(int skillId, int slot) // equips a skill in slot 1 to 4
	{
		the<SkillController>().set_skill_info({.id = skillId, .level = 1, .activated = 1, .seq = uint8_t(slot)});
	}

	template <class T> T &addRole(const std::shared_ptr<T> &role, Vec2 at)
	{
		BattleAttr attr = plainAttributes();
		attr.force = attr.forceLim = 100;
		role->mCareer = Career::eSpear;
		return FightTest::addToScene(role, at, attr);
	}
	MainRole &addHero(Vec2 at = {100, 0})
	{
		const auto role = std::make_shared<MainRole>(BODY);
		role->setInstID(HERO_ID);
		the<RoleController>().setRoleID(HERO_ID);
		auto &made = addRole(role, at);
		made.listenJoystick(controls);
		return made;
	}

	void pressButton(EventType::Value button) { controls.post({button, the<GameClock>().timeSinceAppStart()}); }
	void releaseButton(EventType::Value button) { controls.post({button}); }
	void moveStick(Vec2 stick) { controls.post({.type = EventType::eJoystick, .stick = -stick}); }

	static constexpr ObjId HERO_ID{7};
	JsEventIntf controls;
};
