/*
 * Tests how the tables for skills, monsters, figures, scenes and fighter states read their ini
 * files, using small made-up files instead of the shipped ones. A test writes its files first,
 * then calls load on the tables and compares what they return with the text. Many cases concern
 * gaps, unknown IDs and malformed values, where a table must fall back to a default, return
 * nothing or report an error. The fixture gathers these reports in one string that the tests
 * search.
 */
#include "TestFiles.h"
#include "config/tables/BossAudioCfg.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/ResCfg.h"
#include "config/tables/RoleTpltCfg.h"
#include "config/tables/SceneCfg.h"
#include "config/tables/SkillCfg.h"
#include "config/tables/StateMutexCfg.h"
#include "core/Enums.h"
#include "core/Log.h"

class FighterTables : public testing::Test {
protected:
	FighterTables()
	{
		// Collects the reported lines, so a test can check that a bad value was reported, or that
		// nothing was.
		the<Log>().notifyException = [this](const std::string &line) { errors += line + "\n"; };
	}

	Runtime run;
	TestFiles files;
	std::string errors;
};

TEST_F(FighterTables, MaximumSkillLevelEndsBeforeAMissingRow)
{
	// Levels 1, 2 and 4 exist, so counting stops at the gap and the maximum is 2. The row for
	// level 4 can still be fetched directly.
	files.write("ini/skill.ini", "[30101]\nname=thrust\nrefloatLimit=3\n");
	files.write("ini/skillLevel.ini", "[1]\nskillId=30101\nlevel=1\n[2]\nskillId=30101\nlevel=2\n[3]\nskillId=30101\n"
									  "level=4\n[4]\nskillId=7\nlevel=1\n");
	files.write("ini/skillMoves.ini",
				"[51]\nskillId=30101\nstep=1\n[52]\nskillId=30101\nstep=2\n[53]\nskillId=7\nstep=1\n");
	files.write("ini/skillMovesLevel.ini",
				"[1]\nmoveId=52\nlevel=1\n[2]\nmoveId=52\nlevel=2\n[4]\nmoveId=52\nlevel=4\n");
	files.write("ini/skillInit.ini", "[1]\nnormalSkill=30100\n");
	auto &skills = the<SkillCfg>();
	skills.load();

	EXPECT_EQ(skills.getMaxSkillLevel(30101), 2);
	EXPECT_TRUE(skills.getSkillLevel(30101, 4));
	// The arguments after the skill are level and step. The file gives this row just a move ID, so
	// its skill_id must come from move 52.
	ASSERT_TRUE(skills.getSkillMoveLevel(30101, 2, 2));
	EXPECT_EQ(skills.getSkillMoveLevel(30101, 2, 2)->skill_id, 30101);
	EXPECT_FALSE(skills.getSkillMoveLevel(30101, 4, 2)); // level 4 lies beyond the gap
	// Levels start at 1, the skill has no third step, and the move of skill 7 has no level rows;
	// all three requests must yield null.
	EXPECT_FALSE(skills.getSkillMoveLevel(30101, 0, 2));
	EXPECT_FALSE(skills.getSkillMoveLevel(30101, 1, 3));
	EXPECT_FALSE(skills.getSkillMoveLevel(7, 1, 1));

	// The way back: row 2 belongs to move 52 at level 2, and that move is step 2 of skill 30101.
	// An unknown row gives skill 0 instead of failing.
	const SkillCfg::Place place = skills.moveLevelIdToSkillId(2);
	EXPECT_EQ(place.skillId, 30101);
	EXPECT_EQ(place.level, 2);
	EXPECT_EQ(place.step, 2);
	EXPECT_EQ(skills.moveLevelIdToSkillId(99).skillId, 0);

	// Section 1 names its normal attack. For an ID without a section, the ID itself comes back.
	EXPECT_EQ(skills.getNormalAttackId(1), 30100);
	EXPECT_EQ(skills.getNormalAttackId(9), 9);
}

TEST_F(FighterTables, SkillEffectsAreLoadedOnDemandInTheirOrder)
{
	files.write("ini/skillMoves.ini", "[5]\nskillId=1\nstep=1\n");
	files.write("ini/skillMovesLevel.ini", "[51]\nmoveId=5\nlevel=1\n[52]\nmoveId=5\nlevel=2\n");
	files.write("ini/skillEffect.ini",
				"[a]\nmoveLevelId=51\norder=3\nactType=3\nactValue1=120,-40\nactValue2=0.25\ntargetFilters=A, F\n"
				"[b]\nmoveLevelId=51\norder=1\nactType=2\nactValue1= , \n"
				"[c]\nmoveLevelId=99\n");
	auto &skills = the<SkillCfg>();
	skills.load();
	EXPECT_EQ(errors, ""); // effects aren't read before they are needed

	// This first request reads the effects. Row b comes first because of its order 1, although it
	// stands later in the file, and row c belongs to another move level.
	const auto &effects = skills.getEffects(*skills.getSkillMoveLevelById(51));
	ASSERT_EQ(effects.size(), 2u);
	EXPECT_EQ(effects[0].actType, 2);
	// The unusable value is reported, but its effect stays in the list.
	EXPECT_NE(errors.find("Invalid actValue  ,  for id b"), errors.npos) << errors;

	const SkillEffectRow &lift = effects[1];
	// Positions in a value list count from 1: in 120,-40 the second is -40. The third is missing,
	// so the given default 7 is returned.
	EXPECT_EQ(lift.actValue1.text(), "120");
	EXPECT_EQ(lift.actValue1.at(2), -40);
	EXPECT_EQ(lift.actValue1.at(3, 7), 7);
	// A single number is stored as number and leaves the list empty.
	EXPECT_TRUE(lift.actValue2.list.empty());
	EXPECT_EQ(lift.actValue2.number, 0.25);
	EXPECT_TRUE(lift.targetFilters.has('A') && lift.targetFilters.has('F') && !lift.targetFilters.has('E'));
	// A second request must return the same list, neither read anew nor filled twice, so
	// references handed out earlier stay usable.
	EXPECT_EQ(&skills.getEffects(*skills.getSkillMoveLevelById(51)), &effects);
	EXPECT_EQ(effects.size(), 2u);
	EXPECT_TRUE(skills.getEffects(*skills.getSkillMoveLevelById(52)).empty());
}

// An attribute such as tDefence is split into the prefix t and the name Defence. Buff 1 has no
// attrIn and takes both parts from attrOut. Buff 3 has the unknown prefix x and ends up with s Hp,
// like its attrOut. Buff 4 has neither, so just the three separating spaces remain.
TEST_F(FighterTables, BuffIsBasedOnTheAttributeItChangesByDefault)
{
	files.write("ini/skillBuff.ini",
				"[1]\nattrOut=tDefence\n[2]\nattrOut=tHp\nattrIn=sAttack\n[3]\nattrOut=sHp\nattrIn=xHp\n[4]\nicon=a\n");
	auto &skills = the<SkillCfg>();
	skills.load();
	const auto describeBuff = [&](int id) {
		const SkillBuffRow &buff = *skills.getSkillBuff(id);
		return buff.buffTargetStr + " " + buff.buffTargetAttrStr + " " + buff.buffRefStr + " " + buff.buffRefAttrStr;
	};
	EXPECT_EQ(describeBuff(1), "t Defence t Defence");
	EXPECT_EQ(describeBuff(2), "t Hp s Attack");
	EXPECT_EQ(describeBuff(3), "s Hp s Hp");
	EXPECT_EQ(describeBuff(4), "   ");
}

TEST_F(FighterTables, FighterStateThatFollowsAutomaticallyCannotBeRequested)
{
	// Of these numbers only 1 permits a requested change; 0, 2 and 3 refuse it. The 2 also makes
	// idle the state that follows skill by itself.
	files.write("ini/state_mutex.ini", "[skill]\nidle=2\nwalk=0\nhitted=1\njump=3\n");
	auto &states = the<StateMutexCfg>();
	states.load();
	const StateRow *skill = states.row(ObjState::eSKILL);
	ASSERT_TRUE(skill);

	EXPECT_TRUE(skill->allowsChangeTo(ObjState::eHITTED));
	EXPECT_TRUE(skill->allowsChangeTo(ObjState::eFLOAT)); // not in the table, so it is allowed
	EXPECT_FALSE(skill->allowsChangeTo(ObjState::eIDLE));
	EXPECT_FALSE(skill->allowsChangeTo(ObjState::eWALK));
	EXPECT_FALSE(skill->allowsChangeTo(ObjState::eJUMP));
	// This state is refused although the table doesn't mention it, unlike eFLOAT above.
	EXPECT_FALSE(skill->allowsChangeTo(ObjState::eBullet_Run));

	EXPECT_EQ(states.getNextState(ObjState::eSKILL), ObjState::eIDLE);
	// The file has no section for idle, so nothing follows it.
	EXPECT_EQ(states.getNextState(ObjState::eIDLE), std::nullopt);
	EXPECT_FALSE(states.row(ObjState::eBullet_Run));

	EXPECT_EQ(StateMutexCfg::stringToObjState("recover"), ObjState::eRECOVER);
	EXPECT_EQ(StateMutexCfg::stringToObjState("asleep"), ObjState::eNone);
}

TEST_F(FighterTables, ReadsSkillsDropsAndRageOfMonsters)
{
	// The stray words between the entries check that the reader picks out the entries and skips
	// other text.
	files.write("ini/monster.ini",
				"[1]\nskill=1001:30, stray 1002:70\nhp=1000\next_attack=50\next_defence=20\nstandup_skill=1001,x,1002\n"
				"mon_drop=50#[{2,0,10,7000},{0,0,0,3000}] and 0#[{3,82010101,1,100}]\ntrap_conf=[{3 , 42}]\n"
				"rampage_conf=300,0.5,10,20\n"
				"[2]\nrampage_conf={300\nname=calm\n"
				"[3]\nmon_drop=0#[{1,]\n");
	auto &monsters = the<MonsterCfg>();
	monsters.load();
	const MonsterRow &row = *monsters.get(1);

	ASSERT_EQ(row.skill.size(), 2u);
	// skill puts 1002 with its 70 before 1001 with its 30, while skillUnsort keeps the order of
	// the file. The total is 30 + 70 = 100.
	EXPECT_EQ(row.skill[0].id, 1002);
	EXPECT_EQ(row.skillUnsort[0].id, 1001);
	EXPECT_EQ(row.skillTotalP, 100);
	// The x isn't a number and is left out without losing the IDs around it.
	EXPECT_EQ(row.standup_skill, (std::vector{1001, 1002}));

	ASSERT_EQ(row.monDrop.size(), 2u);
	// Drops are keyed by the number before the #. For key 50 the last values of both entries add
	// up to 7000 + 3000 = 10000.
	EXPECT_EQ(row.monDrop.at(50).totalPer, 10000);
	EXPECT_EQ(row.monDrop.at(0).dropConf[0].id, 82010101);
	EXPECT_EQ(row.trap_conf.at(0).id, 42);

	EXPECT_EQ(row.rampageHpAtkPeriodDelta, 0.5);
	EXPECT_EQ(row.rampageCD, 20);
	EXPECT_EQ(monsters.getMonsterPower(1), 100 + 40 + 100);
	// An unknown monster has power 0, so callers needn't check for it first.
	EXPECT_EQ(monsters.getMonsterPower(9), 0);

	// An invalid rage setting is ignored, but invalid drops discard the whole row.
	ASSERT_TRUE(monsters.get(2));
	EXPECT_EQ(monsters.get(2)->rampageHp, 0);
	EXPECT_NE(errors.find("error monster rampage config for monster 2"), errors.npos) << errors;
	EXPECT_FALSE(monsters.get(3));
	// The report names file, section and column, which is enough to find the bad entry.
	EXPECT_NE(errors.find("ini/monster.ini [3] near mon_drop"), errors.npos) << errors;
}

TEST_F(FighterTables, ReadsFiguresScenesCareersAndBossSounds)
{
	files.write("ini/resources.ini", "[a]\nresID=44\nshowShadow=true\n[b]\nresID=1\nshowShadow=1\nattackLightID=301\n");
	files.write("ini/base_scene.ini", "[12]\nname=ford\n");
	files.write("ini/base_role_tplt.ini", "[4]\ncareer=2\ngender=2\nres_id=77\n");
	files.write("ini/base_boss_audio.ini", "[5]\nrecover_audio=110\nrampage_audio=111#Mine!#60\n");
	the<ResCfg>().load();
	the<SceneCfg>().load();
	the<RoleTpltCfg>().load();
	the<BossAudioCfg>().load();

	EXPECT_FALSE(the<ResCfg>().get(44)->showShadow); // only the value 1 shows a shadow
	EXPECT_TRUE(the<ResCfg>().get(1)->showShadow);
	// Figure 44 has no attackLightID and must not add a 0 to the set.
	EXPECT_EQ(the<ResCfg>().getProjectileResIds(), std::set{301});

	// This long ID must lead to section 12. It doesn't fit into 32 bits, so it must not be
	// narrowed on the way.
	EXPECT_EQ(the<SceneCfg>().get(7000000012)->name, "ford");
	EXPECT_FALSE(the<SceneCfg>().get(13));

	EXPECT_EQ(the<RoleTpltCfg>().getByCareerGender(2, 2).res_id, 77);
	// Unknown roles give an empty row with res_id 0, not null, and an unknown figure counts as
	// career 1 and gender 1.
	EXPECT_EQ(the<RoleTpltCfg>().get(9).res_id, 0);
	EXPECT_EQ(the<RoleTpltCfg>().getCareerGenderByResId(77), std::pair(2, 2));
	EXPECT_EQ(the<RoleTpltCfg>().getCareerGenderByResId(78), std::pair(1, 1));

	auto &audio = the<BossAudioCfg>();
	// A setting may be a sound alone or sound, text and percentage joined by #. Without the third
	// part, percent stays unset or 0.
	EXPECT_EQ(audio.get_boss_audio(5, BOSS_AUDIO_TYPE_RECOVER)->sound, "110");
	EXPECT_FALSE(audio.get_boss_audio(5, BOSS_AUDIO_TYPE_RECOVER)->percent);
	EXPECT_EQ(audio.get_boss_audio(5, BOSS_AUDIO_TYPE_RAMPAGE)->percent, 60);
	// Both an unknown kind of sound and an unknown boss must give null.
	EXPECT_FALSE(audio.get_boss_audio(5, 3));
	EXPECT_FALSE(audio.get_boss_audio(6, BOSS_AUDIO_TYPE_RAMPAGE));
}
