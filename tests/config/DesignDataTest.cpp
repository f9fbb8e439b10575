#include "config/GameCfg.h"
#include "config/LoadList.h"
#include "config/ShippedTables.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/ResCfg.h"
#include "config/tables/SkillCfg.h"
#include "config/tables/StateMutexCfg.h"
#include "config/tables/StoryCfg.h"
#include "core/Enums.h"
#include "engine/FileSystem.h"
#include <filesystem>
#include <fstream>
#include <set>

class DesignData : public ShippedTables {
protected:
	DesignData()
	{
		for(auto &entry : std::filesystem::directory_iterator(SOURCE_ROOT "/res/ini"))
			if(entry.path().extension() == ".ini")
				names.push_back(entry.path().stem());
	}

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
	the<GameCfg>().loadConfigFiles({}, {});
	for(auto &entry : LOAD_LIST)
		EXPECT_FALSE(entry.table && entry.table().ids().empty()) << entry.name;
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

TEST_F(DesignData, PicturesAndSoundsThatRowsNameExist)
{
	struct Asset {
		const char *table, *key, *path; // without a folder: a frame of any sheet
	};
	constexpr Asset assets[] = {{"monster", "monster_head", "images/headandhalf/%s"},
								{"monster", "monster_img", "images/headandhalf/%s"},
								{"monster", "role_audio", "sound/boss/%s.mp3"},
								{"monster", "dead_audio", "sound/monster/%s.wav"},
								{"monster", "hitted_audios", "sound/monster/%s.wav"},
								{"npc", "npc_img", "images/headandhalf/%s"},
								{"npc", "npc_head", "images/headandhalf/%s"},
								{"npc", "res_id", "sound/npc/%s.mp3"},
								{"storysteps", "npcHalf", "images/headandhalf/%s"},
								{"base_role_tplt", "headimg", "images/headandhalf/%s"},
								{"base_role_tplt", "halfimg", "images/headandhalf/%s"},
								{"base_role_tplt", "role_audio", "sound/role/%s.mp3"},
								{"base_role_tplt", "dead_audio", "sound/monster/%s.wav"},
								{"base_role_tplt", "hitted_audio", "sound/monster/%s.wav"},
								{"base_role_tplt", "victory_audio", "sound/monster/%s.wav"},
								{"base_scene", "music_path", "sound/scene/%s"},
								{"base_barrier", "entry_img", "images/headandhalf/%s.png"},
								{"base_barrier", "thumb", "images/barrierThumb/%s.jpg"},
								{"base_barrier_series", "entry_img", "%s.png"},
								{"base_expedition_barrier", "entry_img", "%s.png"},
								{"base_abyss_series", "icon", "images/headandhalf/%s.png"},
								{"base_abyss_barrier", "icon", "images/barrierThumb/%s.jpg"},
								{"base_playingmethod", "act_id", "images/playingmethod/small/xiaotu_%s.jpg"},
								{"base_playingmethod", "act_id", "images/playingmethod/big/datu_%s.jpg"},
								{"base_activity", "icon", "images/activity/%s.png"},
								{"base_off_act_template", "icon", "images/activity/%s.png"},
								{"base_demon", "color", "images/demonColors/demon_color_%s.jpg"},
								{"base_task", "icon", "images/taskIcons/%s.png"},
								{"base_everyday_task", "icon", "images/taskIcons/%s.png"},
								{"base_user_prompts_image", "name", "images/preLoad/%s_04.jpg"},
								{"base_guild_play_method", "bg_img", "ui/lianmeng_%s.jpg"},
								{"base_3v3_position", "badge_res", "%s.png"},
								{"base_handbook_level", "function_icon", "%s.png"},
								{"base_recharge", "icon", "cz_%s.png"},
								{"base_month_card", "icon", "cz_%s.png"},
								{"base_title", "res_id", "%s.png"},
								{"base_wing", "icon_id", "%s.png"},
								{"base_goods", "icon", "%s.png"},
								{"base_sacred_weapon", "icon", "%s.png"},
								{"skill", "icon", "skillIcon/%s.png"},
								{"skillBuff", "icon", "%s"},
								{"lack_of_res", "functionIcon", "mainUI_%s_Normal.png"},
								{"lack_of_res", "functionIcon", "mainUI_%s_Selected.png"}};

	std::string frames;
	for(auto &entry : std::filesystem::recursive_directory_iterator(SOURCE_ROOT "/res"))
		if(entry.path().extension() == ".plist")
			frames += readFile(entry.path()).value_or("");
	for(auto &[table, key, path] : assets) {
		const ConfParser file = ConfParser::load("ini/" + std::string(table) + ".ini");
		for(const std::string &section : file.getSections()) {
			const std::string value = file.getString(section, key);
			if(value.empty() || value == "0")
				continue;
			const std::string asset = fill(path, {value});
			EXPECT_TRUE(the<Files>().has(asset) || frames.find("<key>" + asset + "</key>") != frames.npos)
				<< table << " [" << section << "] " << key << " " << asset;
		}
	}
}

TEST_F(DesignData, GoodsExistWhereverTheyAreNamed)
{
	const auto &goods = loaded<GoodsCfg>().all();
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
	the<Log>().debugBuild = true;
	the<Log>().capture = [&](const std::string &line) { errors += line + "\n"; };
	auto &skills = loaded<SkillCfg>();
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
}

TEST_F(DesignData, EveryActionStateHasItsRow)
{
	const auto &states = loaded<StateMutexCfg>();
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
	const auto &storys = loaded<StoryCfg>();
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
