/*
 * Checks the data files in res/ini twice over: as raw text, and as the rows that the loaders make
 * of them. The constructor of DesignData parses each file into `files`, ordered by table, section
 * and key, and notes repeated lines on the way. Most tests only search these maps for missing
 * rows, texts, pictures or prices, often through forEachValue(). The others load the real tables
 * and compare them with the raw text or check how their rows fit together. Failures name the
 * table, section and key to correct.
 */
#include "config/GameCfg.h"
#include "config/ShippedTables.h"
#include "config/tables/ExerciseCfg.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/PushCfg.h"
#include "config/tables/ResCfg.h"
#include "config/tables/SanityCfg.h"
#include "config/tables/SimulatorCfg.h"
#include "config/tables/SkillCfg.h"
#include "config/tables/StateMutexCfg.h"
#include "config/tables/StoryCfg.h"
#include "config/tables/TalentCfg.h"
#include "core/Enums.h"
#include "core/Texts.h"
#include "engine/FileSystem.h"
#include <filesystem>
#include <fstream>
#include <set>

// Checks the raw files of the tables, and what the loaders read from them.
class DesignData : public ShippedTables {
protected:
	using Row = std::map<std::string, std::string>;
	using Rows = std::map<std::string, Row>;

	// Only files directly in the folder are read. Each is stored under its name without the
	// extension, which is the table name used in all tests below.
	DesignData()
	{
		for(auto &entry : std::filesystem::directory_iterator(SOURCE_ROOT "/res/ini"))
			if(entry.path().extension() == ".ini")
				parse(entry.path());
	}

	// A table name without a file makes at() throw, so a misspelt name in a test fails instead of
	// passing unnoticed.
	bool exists(const std::string &table, int id) const { return files.at(table).contains(std::to_string(id)); }

	// Holds references into `files` and to the keys of its maps, so it is cheap to pass but must
	// not outlive the fixture.
	struct Value {
		const std::string &table, &section, &key, &text;
		std::string place() const { return table + " [" + section + "] " + key; } // for the messages of failed tests
	};
	void forEachValue(const std::function<void(const Value &)> &callback) const
	{
		for(auto &[table, rows] : files)
			for(auto &[section, row] : rows)
				for(auto &[key, text] : row)
					callback({table, section, key, text});
	}

	std::map<std::string, Rows> files; // by the names of their tables
	// Filled while parsing, because the maps keep only the first of two equal keys and the
	// repetition couldn't be found afterwards.
	std::string repeatedLines;

private:
	// Reads a file more simply than the game does: spaces stay, and numbers remain text. Lines
	// before the first section, comments and lines without an equal sign are ignored.
	void parse(const std::filesystem::path &path)
	{
		Rows &rows = files[path.stem()];
		Row *row = nullptr;
		std::ifstream file(path);
		for(std::string line; std::getline(file, line);) {
			const size_t equalSign = line.find('=');
			bool isNew = true;
			if(line.starts_with('[')) {
				// A repeated section continues the existing row, so its keys are compared with
				// those of the first occurrence too. Cutting one character from each end turns
				// [12] into 12, so the closing bracket must end the line.
				const auto section = rows.try_emplace(line.substr(1, line.size() - 2));
				row = &section.first->second;
				isNew = section.second;
			} else if(row && equalSign != line.npos && !line.starts_with(';')) {
				// Splits at the first equal sign: a=b=c gives the key a and the text b=c. A
				// repeated key keeps its first text.
				isNew = row->try_emplace(line.substr(0, equalSign), line.substr(equalSign + 1)).second;
			}
			if(!isNew)
				repeatedLines += path.stem().string() + " " + line + "\n";
		}
	}
};

TEST_F(DesignData, NoSectionOrKeyIsRepeated)
{
	EXPECT_EQ(repeatedLines, "");
}

// A misspelt key or an invalid number would silently leave the default value.
TEST_F(DesignData, EveryValueInTheDataFilesIsLoaded)
{
	std::map<std::string, Rows> loadedFiles;
	// Records each row as the loaders read it, under the same table and section names as in
	// `files`. It has to be set before the first table loads, or rows would be missed. A line
	// without an equal sign becomes its own key and value, since npos + 1 is 0.
	the<RowObserver>().onRow = [&](const std::string &path, const std::string &section, const std::string &text) {
		Row &row = loadedFiles[std::filesystem::path(path).stem()][section];
		for(const std::string &line : split(text, "\n"))
			row[line.substr(0, line.find('='))] = line.substr(line.find('=') + 1);
	};
	// These calls together have to cover every file in the folder. A new table that none of them
	// loads shows up below as missing values.
	the<GameCfg>().loadAllTablesAtOnce();
	loadTable<TalentCfg>();
	loadTable<ExerciseCfg>();
	loadTable<SanityCfg>();
	loadTable<SimulatorCfg>();
	loadTable<PushCfg>();
	the<SkillCfg>().loadLazyData();

	// A file with fewer than two sections is reported, which also catches one from which nothing
	// could be parsed.
	for(auto &[name, rows] : files)
		EXPECT_GT(rows.size(), 1u) << name;

	const std::set<std::string> usedByServerOnly = {"base_camp visitor_num_limit", "base_camp visitor_type_possibility",
													"base_camp_visitor reward", "base_target condition",
													"base_task prev"};
	// A rough test of the characters only: "1.2.3" passes as well, but a list with commas or
	// brackets doesn't.
	const auto isNumber = [](const std::string &text) {
		return !text.empty() && text.find_first_not_of("-.0123456789") == text.npos;
	};
	forEachValue([&](const Value &value) {
		// If the section was never loaded, this creates an empty row, so that each of its keys is
		// reported as missing.
		const Row &loadedRow = loadedFiles[value.table][value.section];
		const auto loadedValue = loadedRow.find(value.key);
		if(loadedValue == loadedRow.end()) {
			EXPECT_TRUE(usedByServerOnly.contains(value.table + " " + value.key)) << value.place();
			return;
		}

		// A list with a single number is read without its sign and its brackets.
		const std::string &loadedText = loadedValue->second;
		// Texts are compared only if at least one side looks like a number. So -5 may be loaded as
		// 5 and [7] as 7, but a number that became 0 or an empty text fails. Of other values, only
		// the presence is checked.
		if(isNumber(value.text) || isNumber(loadedText)) {
			EXPECT_TRUE(value.text == loadedText || value.text == "-" + loadedText ||
						value.text == "[" + loadedText + "]")
				<< value.place() << " " << value.text << " is loaded as " << loadedText;
		}
	});
}

// Tables look up rows by these columns. Of two rows with the same values, the table would keep only one.
TEST_F(DesignData, NoTwoRowsHaveTheSameKeyColumns)
{
	struct KeyColumns {
		const char *table;
		std::vector<std::string> keys;
	};
	const KeyColumns keyColumns[] = {{"base_attform_attack", {"form", "lv", "pos"}},
									 {"base_barrier", {"chapter_id", "chapter_order"}},
									 {"base_camp_visitor", {"type", "color"}},
									 {"base_camp_visitor_res", {"visitor_type"}},
									 {"base_compose", {"material_id"}},
									 {"base_draw_breeze", {"goods_id"}},
									 {"base_draw_breeze10", {"goods_id"}},
									 {"base_draw_golden", {"goods_id"}},
									 {"base_draw_golden10", {"goods_id"}},
									 {"base_dungeon", {"barrier_id", "barrier_order"}},
									 {"base_general", {"spirit_id"}},
									 {"base_general_upgrade", {"target_lv"}},
									 {"base_general_upstar", {"target_star"}},
									 {"base_guild_skill", {"skill_id", "skill_lv"}},
									 {"base_month_card", {"amount"}},
									 {"base_parkour_reward", {"barrier_lv", "points"}},
									 {"base_playingmethod", {"act_id"}},
									 {"base_recharge", {"amount"}},
									 {"base_sacred_weapon_level", {"weapon_id", "level"}},
									 {"base_sacred_weapon_star", {"weapon_id", "star"}},
									 {"base_target", {"target_type", "phase"}},
									 {"base_trial_barrier_vip_welfare", {"trial_barrier_id"}},
									 {"base_trial_dungeon", {"type", "difficulty"}},
									 {"base_weapon", {"career", "forge_step"}},
									 {"base_weapon_stone", {"stone_id", "lv"}},
									 {"base_weapon_strengthen", {"weapon_id", "step"}},
									 {"qte_config", {"mon_id"}},
									 {"resources", {"resID"}},
									 {"skillLevel", {"skillId", "level"}},
									 {"skillMoves", {"skillId", "step"}},
									 {"skillMovesLevel", {"moveId", "level"}},
									 {"storys", {"scene_id", "stage"}},
									 {"storysteps", {"step_id"}}};

	for(auto &[table, keys] : keyColumns) {
		std::set<std::string> identities;
		for(auto &[section, row] : files.at(table)) {
			// Joins the key columns into one text. The space after each value keeps them apart: 1
			// and 23 give "1 23 ", while 12 and 3 give "12 3 ". A missing column counts as "-", so
			// two rows that both lack it can collide.
			std::string identity;
			for(const std::string &key : keys)
				identity += row.contains(key) ? row.at(key) + " " : "- ";
			const bool isNew = identities.insert(identity).second;
			EXPECT_TRUE(isNew) << table << " [" << section << "] " << identity;
		}
	}
}

// A column that contains text in one row of a table must contain text in all of them.
TEST_F(DesignData, NoTextIsMissing)
{
	// Columns that may lack a text in some rows, as table and column. They are left out when the
	// text columns are collected, so they are never required.
	const std::set<std::string> optional = {"base_barrier pass_condition_desc",
											"base_tower_barrier pass_condition_desc",
											"base_boss_audio recover_audio",
											"base_playingmethod act_time",
											"registry desc",
											"registry value",
											"skill desc",
											"skillLevel desc",
											"storysteps dialogues",
											"storysteps npcName"};
	// Any byte from 0x80 on belongs to a character outside ASCII, such as a Chinese one in UTF-8.
	// The parameter must be unsigned, because a signed char is never that large.
	const auto isText = [](const std::string &value) {
		return std::ranges::any_of(value, [](unsigned char c) { return c >= 0x80; });
	};

	for(auto &[name, rows] : files) {
		// This needs two passes: a column is known to hold text only after all rows were seen, and
		// rows before the first text must be checked as well.
		std::set<std::string> textColumns;
		for(auto &[section, row] : rows)
			for(auto &[key, value] : row)
				if(isText(value) && !optional.contains(name + " " + key))
					textColumns.insert(key);

		for(auto &[section, row] : rows)
			for(const std::string &key : textColumns)
				EXPECT_TRUE(row.contains(key) && isText(row.at(key))) << name << " [" << section << "] " << key;
	}
}

TEST_F(DesignData, ReferencedRowsExist)
{
	// Matches a column name, in whatever table it occurs, with the table that its numbers refer
	// to.
	struct Reference {
		const char *key, *table;
		size_t step = 1; // 2 if only every other number in the value is an id
	};
	constexpr Reference references[] = {{"act_id", "base_function"},
										{"act_list", "base_off_act_instance"},
										{"act_template_id", "base_off_act_template"},
										{"active_skill", "skill"},
										{"attackLightID", "resources"},
										{"barrier_list", "base_barrier"},
										{"barrier_lv", "base_parkour_barrier"},
										{"carrer_1_skill", "skill"},
										{"carrer_2_skill", "skill"},
										{"carrer_3_skill", "skill"},
										{"chapter_id", "base_chapter"},
										{"collect_res_id", "resources"},
										{"dropItemResOverride", "resources"},
										{"effectResId", "resources"},
										{"end_npc", "npc"},
										{"form", "base_attform"},
										{"function_id", "base_function"},
										{"function_ids", "base_function"},
										{"functionID", "base_function"},
										{"ground_id", "base_hunt_ground"},
										{"image", "monster"},
										{"mon_id", "monster"},
										{"mons", "monster"},
										{"monster_id", "monster"},
										{"moveId", "skillMoves"},
										{"moveLevelId", "skillMovesLevel"},
										{"normalSkill", "skill"},
										{"prev_barrier", "base_barrier"},
										{"recommend_id", "base_function"},
										{"res_id", "resources"},
										{"res_ids", "resources"},
										{"scene", "base_scene"},
										{"scene_id", "base_scene"},
										{"scene_res_id", "base_scene"},
										{"scenes", "base_scene", 2},
										{"serie_id", "base_abyss_series"},
										{"skill_id", "skill"},
										{"skillId", "skill"},
										{"start_npc", "npc"},
										{"steps", "storysteps"},
										{"suit_id", "base_weapon_stone_suit"},
										{"targetSceneID", "base_scene"},
										{"trial_barrier_id", "base_trial_barrier"},
										{"weapon_id", "base_sacred_weapon"}};

	// Zero stands for no reference. If the id isn't in the expected table, the cases below accept
	// the few other places where it may be defined.
	const auto isValidReference = [&](const std::string &table, int id) {
		if(id == 0 || exists(table, id))
			return true;
		if(table == "base_scene") // trials on horseback name a course of the runner game instead of a scene
			return exists("base_parkour_barrier", id);
		if(table == "base_function") { // the map of barriers, the bank and the store are always open and have no row
			constexpr int ALWAYS_OPEN[] = {1, 9998, 9999};
			return std::ranges::count(ALWAYS_OPEN, id) > 0;
		}
		// Columns named weapon_id occur for both kinds of weapons, so a row in either table will
		// do.
		if(table == "base_sacred_weapon")
			return exists("base_weapon", id);
		return false;
	};
	// The columns of these tables share a name with a reference above but mean something else, so
	// the whole table is skipped.
	const std::set<std::string> tablesWithOtherIds = {"base_title", "base_guild_skill"}; // their ids refer to no table
	forEachValue([&](const Value &value) {
		if(tablesWithOtherIds.contains(value.table))
			return;
		for(const Reference &reference : references) {
			if(value.key != reference.key)
				continue;
			const std::vector<int> numbers = parseIntegers(value.text);
			// With a step of 2, a value with the numbers 1001, 3, 1002, 5 has only 1001 and 1002
			// looked up.
			for(size_t i = 0; i < numbers.size(); i += reference.step)
				EXPECT_TRUE(isValidReference(reference.table, numbers[i])) << value.place() << " " << numbers[i];
		}
	});
}

TEST_F(DesignData, ReferencedPicturesAndSoundsExist)
{
	struct Asset {
		const char *table, *key, *path; // a path without a folder is a frame in any sprite sheet
	};
	// The value of the column replaces %s. A column can be listed twice if it needs two pictures,
	// as act_id does for the small and the big one.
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

	// The text of all sprite sheets in one string. This is enough to look for a frame name, but
	// doesn't tell which sheet holds it.
	std::string frames;
	for(auto &entry : std::filesystem::recursive_directory_iterator(SOURCE_ROOT "/res"))
		if(entry.path().extension() == ".plist")
			frames += readFile(entry.path()).value_or("");

	for(auto &[table, key, path] : assets) {
		for(auto &[section, row] : files.at(table)) {
			const auto value = row.find(key);
			// A missing column or a 0 means that the row has no such picture or sound.
			if(value == row.end() || value->second == "0")
				continue;
			// With "cz_%s.png", the value 6 gives cz_6.png. It must be a file of its own or a
			// frame. The search includes the key tags, so 1.png isn't found inside 11.png.
			const std::string asset = fillPlaceholders(path, {value->second});
			EXPECT_TRUE(the<Files>().has(asset) || frames.find("<key>" + asset + "</key>") != frames.npos)
				<< table << " [" << section << "] " << key << " " << asset;
		}
	}
}

TEST_F(DesignData, LivingMonstersHaveSoundsForHitsAndDeath)
{
	for(auto &[section, row] : files.at("monster")) {
		const bool isCaptive = section.starts_with("4203"); // captives to be rescued are silent
		// Objects that don't live need no sounds either. Each monster must have a numeric type,
		// since at() and stoi() throw otherwise.
		if(isCaptive || std::stoi(row.at("monster_type")) == MonsterType::eNonLiving)
			continue;
		EXPECT_TRUE(row.contains("hitted_audios") && row.contains("dead_audio")) << row.at("name");
	}
}

TEST_F(DesignData, PricesAndRewardsAreNeverZero)
{
	// Names of columns that hold a price or an amount, in whatever table they occur.
	const std::set<std::string> prices = {"price",		"currency_num", "currency_value", "amount",
										  "investment", "spirit_num",	"call_consume",	  "donate_consume"};

	forEachValue([&](const Value &value) {
		if(prices.contains(value.key)) {
			// atoi() gives 0 for an empty or non-numeric text, so such a price fails as well.
			EXPECT_GT(std::atoi(value.text.c_str()), 0) << value.place();
		}

		// Any column with "reward" in its name counts, such as first_pass_reward, so a new column
		// must hold a list of rewards if it is named like this.
		const bool isReward = value.key.find("reward") != value.key.npos || value.key == "welfare";
		if(!isReward)
			return;
		for(const RewardEntry &item : parseRewards(value.text)) {
			EXPECT_GT(item.num, 0) << value.place();
			// Holds in both directions: goods need an id, and experience or another reward without
			// goods must not have one.
			EXPECT_EQ(item.type == RewardType::eGoods, item.goods_id != 0) << value.place();
		}
	});
}

// Only ids have eight digits, so each such number must be the id of an existing row.
TEST_F(DesignData, EveryReferencedEightDigitIdExists)
{
	// The ids of all tables are put together, so this test shows only that an id exists somewhere.
	// ReferencedRowsExist checks the right table for the columns it knows.
	std::set<int> knownIds;
	for(auto &[name, rows] : files)
		for(auto &[section, row] : rows)
			knownIds.insert(std::atoi(section.c_str()));

	forEachValue([&](const Value &value) {
		// Icons are names of pictures, which may be long numbers without being ids of rows.
		if(value.key == "icon")
			return;
		// Adding 10000 raises the career digit by one: 85200300 for any career is accepted if
		// 85210300 for career 1 exists.
		for(int id : parseIntegers(value.text)) {
			// Equipment of career 0 stands for the career of the player who receives it.
			EXPECT_TRUE(id < 10'000'000 || knownIds.contains(id) || knownIds.contains(id + 10000))
				<< value.place() << " " << id;
		}
	});
}

TEST_F(DesignData, SkillsAreCompleteAndMonstersUseExistingSkills)
{
	// Has to be set before the tables load, so that the lines they log are collected in `errors`.
	the<Log>().debugBuild = true;
	the<Log>().onConsoleLine = [&](const std::string &line) { errors += line + "\n"; };
	auto &skills = loadTable<SkillCfg>();
	the<MonsterCfg>().load();
	the<ResCfg>().load();

	// Follows the effects of one move in their order. Begin, launch, begin, store counts 1, 0, 1,
	// 0 and passes, while two begins in a row reach 2 and fail.
	const auto checkBullets = [&](int skillId, const SkillMoveLevelRow &move) {
		int openBullets = 0; // each bullet has to be launched or stored before the next one begins
		for(const SkillEffectRow &effect : skills.getEffects(move)) {
			if(effect.actType == SkillEffectType::aBeginBulletEffect)
				openBullets++;
			// Stands between the two changes of the counter, so it sees the highest count at each
			// effect.
			EXPECT_LE(openBullets, 1) << skillId;
			if(effect.actType == SkillEffectType::aLaunchBullet || effect.actType == SkillEffectType::aStoreAsQTEBullet)
				openBullets--;
		}
		// A bullet that was begun but neither launched nor stored leaves 1 here.
		EXPECT_EQ(openBullets, 0) << skillId;
	};
	const auto checkBuffs = [&](int skillId, const SkillMoveLevelRow &move) {
		// For an effect that starts a buff, the first value is the id of the buff, which must have
		// a row.
		for(const SkillEffectRow &effect : skills.getEffects(move))
			if(effect.actType == SkillEffectType::aBuffStart) {
				EXPECT_TRUE(skills.getSkillBuff(static_cast<int>(effect.actValue1.number))) << skillId;
			}
	};
	for(auto &[id, skill] : skills.all()) {
		// Skills of career 0 may go without a description.
		EXPECT_TRUE(skill.career == 0 || !skill.desc.empty()) << id;
		for(int level = 1; level <= skills.getMaxSkillLevel(id); level++) {
			if(level > 1) { // each level has to describe its own effect
				EXPECT_NE(skills.getSkillLevel(id, level)->desc, skills.getSkillLevel(id, level - 1)->desc) << id;
			}
			// Steps are numbered from 1, and the count ends at the first gap. Each step needs a
			// row for every level of the skill.
			for(int step = 1; step <= countKeysUntilGap(skill.moves); step++) {
				const SkillMoveLevelRow *move = skills.getSkillMoveLevel(id, level, step);
				// Stops the whole test, because the checks after it use the pointer.
				ASSERT_TRUE(move) << id << " " << level << " " << step;
				EXPECT_FALSE(skills.getEffects(*move).empty()) << id;
				checkBullets(id, *move);
				checkBuffs(id, *move);
			}
		}
	}

	for(auto &[id, monster] : the<MonsterCfg>().all()) {
		EXPECT_GT(monster.hpLim, 0) << id;
		// Having the first step at level 1 is taken as proof that the skill exists.
		for(const MonsterSkill &skill : monster.skill)
			EXPECT_TRUE(skills.getSkillMoveLevel(skill.id, 1, 1)) << id << " " << skill.id;
		for(int skill : monster.standup_skill)
			EXPECT_TRUE(skills.getSkillMoveLevel(skill, 1, 1)) << id << " " << skill;
	}
}

TEST_F(DesignData, AllowedTransitionsAreDefinedForEveryFighterState)
{
	const auto &states = loadTable<StateMutexCfg>();
	// Relies on the states having consecutive values from eNone to eJUMP, so a state added after
	// eJUMP would not be covered.
	for(int state = ObjState::eNone; state <= ObjState::eJUMP; state++) {
		const StateRow *row = states.row(state);
		ASSERT_TRUE(row) << state;
		// No state may list either of these two as an allowed change.
		EXPECT_FALSE(row->allowsChangeTo(ObjState::eNone) || row->allowsChangeTo(ObjState::eATTACK)) << row->state;
		// A missing entry would allow the change.
		EXPECT_EQ(files.at("state_mutex").at(row->state).size(), 12u) << row->state;
	}

	// These states have to lead back to standing when they end, or the fighter would go on into
	// some other state.
	for(int state : {ObjState::eATTACK, ObjState::eSKILL, ObjState::eHITTED, ObjState::eRECOVER, ObjState::eJUMP})
		EXPECT_EQ(states.getNextState(state), ObjState::eIDLE);

	// A knocked-down fighter lies, gets up and stands. A hit on the ground must not start that again.
	EXPECT_EQ(states.getNextState(ObjState::eCOLLAPSE), ObjState::eLAY);
	EXPECT_EQ(states.getNextState(ObjState::eLAY), ObjState::eRECOVER);
	EXPECT_FALSE(states.row(ObjState::eLAY)->allowsChangeTo(ObjState::eCOLLAPSE));
}

TEST_F(DesignData, StoriesHaveExistingStepsAndCompleteDialogues)
{
	const auto &storys = loadTable<StoryCfg>();
	// Keeps the loop from passing without a single check if no story was loaded.
	EXPECT_FALSE(storys.getAllStories().empty());
	for(auto &[place, story] : storys.getAllStories())
		for(int step : story.steps) {
			const StoryStepRow *row = storys.getStoryStepData(step);
			// Must stop the test here, since the row is used right below.
			ASSERT_TRUE(row) << step;
			if(row->action == "showDialogue") {
				EXPECT_FALSE(row->dialogues.empty()) << step;
				// Only dialogues need a side. Steps with other actions may leave it unset.
				EXPECT_TRUE(row->side == 1 || row->side == 2) << step;
			}
		}
}
