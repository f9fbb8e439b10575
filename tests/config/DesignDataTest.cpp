#include "config/GameCfg.h"
#include "config/LoadList.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/ResCfg.h"
#include "config/tables/SkillCfg.h"
#include "config/tables/StateMutexCfg.h"
#include "config/tables/StoryCfg.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "engine/Files.h"
#include <filesystem>
#include <fstream>
#include <set>

// The design tables as they are shipped.
class DesignData : public testing::Test
{
protected:
	DesignData()
	{
		the<Files>().setSearchPaths({SOURCE_ROOT "/res/"});
		for(auto &entry : std::filesystem::directory_iterator(SOURCE_ROOT "/res/ini"))
			if(entry.path().extension() == ".ini")
				names.push_back(entry.path().stem());
	}

	Runtime run;
	std::vector<std::string> names;
};

TEST_F(DesignData, NoSectionOrKeyStandsTwice)
{
	for(const std::string &name : names) {
		std::ifstream file(SOURCE_ROOT "/res/ini/" + name + ".ini");
		std::set<std::string> sections, keys;
		for(std::string line; std::getline(file, line);) {
			if(line.starts_with('[')) {
				EXPECT_TRUE(sections.insert(line).second) << name << " " << line;
				keys.clear();
			} else if(const size_t equals = line.find('='); equals != line.npos && !line.starts_with(';')) {
				EXPECT_TRUE(keys.insert(line.substr(0, equals)).second)
					<< name << " " << *sections.rbegin() << " " << line;
			}
		}
	}
}

TEST_F(DesignData, EveryTableOfTheStartHasRows)
{
	std::string errors;
	the<Log>().notifyException = [&](const std::string &line) { errors += line + "\n"; };
	the<GameCfg>().loadConfigFiles({}, {});
	for(auto &entry : LOAD_LIST)
		EXPECT_FALSE(entry.table && entry.table().ids().empty()) << entry.name;
	EXPECT_EQ(errors, "");
}

TEST_F(DesignData, WhatARowNamesExists)
{
	struct Reference {
		const char *key, *table;
	};
	constexpr Reference references[] = {{"monster_id", "monster"},
										{"mon_id", "monster"},
										{"mons", "monster"},
										{"scene_id", "base_scene"},
										{"scene", "base_scene"},
										{"scene_res_id", "base_scene"},
										{"targetSceneID", "base_scene"},
										{"start_npc", "npc"},
										{"end_npc", "npc"},
										{"skill_id", "skill"},
										{"active_skill", "skill"},
										{"normalSkill", "skill"},
										{"steps", "storysteps"},
										{"barrier_list", "base_barrier"},
										{"res_id", "resources"},
										{"attackLightID", "resources"}};

	std::map<std::string, ConfParser> files;
	std::map<std::string, std::set<std::string>> ids;
	for(const std::string &name : names) {
		files[name] = ConfParser::load("ini/" + name + ".ini");
		const auto sections = files[name].getSections();
		ids[name] = {sections.begin(), sections.end()};
	}
	const auto exists = [&](const std::string &table, const std::string &id) {
		// A trial on horseback names a course of the runner in place of a scene.
		return ids[table].contains(id) || (table == "base_scene" && ids["base_parkour_barrier"].contains(id));
	};
	for(auto &[name, file] : files) {
		if(name == "base_title" || name == "base_guild_skill") // pictures and skills of their own
			continue;
		for(const std::string &section : ids[name]) {
			for(auto &[key, table] : references)
				for(int id : digitRuns(file.getString(section, key)))
					EXPECT_TRUE(id == 0 || exists(table, std::to_string(id)))
						<< name << " [" << section << "] " << key << " " << id;
		}
	}
}

TEST_F(DesignData, GoodsExistWhereverTheyAreNamed)
{
	the<GoodsCfg>().load();
	const auto &goods = the<GoodsCfg>().all();
	const auto isGoods = [](int id) {
		return id / 1000000 >= GoodType::eEquipFragment && id / 1000000 <= GoodType::eVipTrailGoods;
	};
	for(const std::string &name : names)
		for(int id : digitRuns(the<Files>().read("ini/" + name + ".ini").value_or(""))) {
			// In a reward, equipment of career 0 is that of the receiver's own.
			EXPECT_TRUE(!isGoods(id) || goods.contains(id) || goods.contains(id + 10000)) << name << " " << id;
		}
}

TEST_F(DesignData, FightersCanDoWhatTheirRowsSay)
{
	std::string errors;
	the<Log>().notifyException = [&](const std::string &line) { errors += line + "\n"; };
	the<Log>().debugBuild = true;
	the<Log>().capture = [&](const std::string &line) { errors += line + "\n"; };
	auto &skills = the<SkillCfg>();
	skills.load();
	the<MonsterCfg>().load();
	the<ResCfg>().load();

	for(auto &[id, skill] : skills.all())
		for(int level = 1; level <= skills.getMaxSkillLevel(id); level++)
			for(int step = 1; step <= runLength(skill.moves); step++) {
				const SkillMoveLevelRow *move = skills.getSkillMoveLevel(id, level, step);
				ASSERT_TRUE(move) << id << " " << level << " " << step;
				EXPECT_FALSE(skills.getEffects(*move).empty()) << id;
				int open = 0; // a flying attack is begun and closed, one after the other
				for(const SkillEffectRow &effect : skills.getEffects(*move)) {
					open += effect.actType == SkillEffectType::aBeginBulletEffect;
					EXPECT_LE(open, 1) << id;
					open -= effect.actType == SkillEffectType::aLaunchBullet ||
							effect.actType == SkillEffectType::aStoreAsQTEBullet;
					if(effect.actType == SkillEffectType::aBuffStart) {
						EXPECT_TRUE(skills.getSkillBuff(static_cast<int>(effect.actValue1.number))) << id;
					}
				}
				EXPECT_EQ(open, 0) << id;
			}

	for(auto &[id, monster] : the<MonsterCfg>().all()) {
		EXPECT_GT(monster.hpLim, 0) << id;
		for(const MonsterSkill &skill : monster.skill)
			EXPECT_TRUE(skills.getSkillMoveLevel(skill.id, 1, 1)) << id << " " << skill.id;
		for(int skill : monster.standup_skill)
			EXPECT_TRUE(skills.getSkillMoveLevel(skill, 1, 1)) << id << " " << skill;
	}
	EXPECT_EQ(errors, "");
}

TEST_F(DesignData, EveryActionStateHasItsRow)
{
	auto &states = the<StateMutexCfg>();
	states.load();
	for(int state = ObjState::eNone; state <= ObjState::eJUMP; state++)
		ASSERT_TRUE(states.row(state)) << state;
	for(int state : {ObjState::eSKILL, ObjState::eHITTED, ObjState::eRECOVER, ObjState::eJUMP})
		EXPECT_EQ(states.getNextState(state), ObjState::eIDLE);
	// Who is thrown down lies, gets up, and stands; a blow to somebody on the ground must not start that again.
	EXPECT_EQ(states.getNextState(ObjState::eCOLLAPSE), ObjState::eLAY);
	EXPECT_EQ(states.getNextState(ObjState::eLAY), ObjState::eRECOVER);
	EXPECT_FALSE(states.row(ObjState::eLAY)->allows(ObjState::eCOLLAPSE));
}

TEST_F(DesignData, StoriesConsistOfStepsThatThePlayerKnows)
{
	auto &storys = the<StoryCfg>();
	storys.load();
	EXPECT_FALSE(storys.stories().empty());
	for(auto &[place, story] : storys.stories())
		for(int step : story.steps) {
			const StoryStepRow *row = storys.getStoryStepData(step);
			ASSERT_TRUE(row) << step;
			if(row->action == "showDialogue") {
				EXPECT_FALSE(row->dialogues.empty()) << step;
				EXPECT_TRUE(row->side == 1 || row->side == 2) << step;
			}
		}
}
