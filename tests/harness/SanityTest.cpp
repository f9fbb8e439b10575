/*
 * Runs the sanity simulator over a small table of cases that the fixture writes. The test doesn't
 * fight: it waits for a case to start, checks the hero and shows a result screen, which makes the
 * simulator note the result and go on. At the end the saved files are compared with the expected
 * text.
 */
#include "AlertHand.h"
#include "GameTest.h"
#include "app/GameMgr.h"
#include "config/tables/SanityCfg.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "features/skill/SkillController.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "ui/AlertManager.h"
#include "ui/Screens.h"
#include <filesystem>

// Two rounds with two cases. The last row is never played, since number 3 is missing before it.
class SanityTest : public GameTest {
protected:
	SanityTest() : GameTest(nullptr, {{"simulator_mode", "sanity"}, {"simulator_parameter", "2"}})
	{
		the<Files>().setSearchPaths({files.path(""), SOURCE_ROOT "/res/"});
		files.write("ini/base_sanity_case.ini", "[1]\nbarrier_id=41000201\ncareer=1\nlv=2\nhp=1390\ntotal_attack=100\n"
												"skill_1=30101 1\n"
												"[2]\nbarrier_id=41000202\ncareer=2\nlv=2\nhp=1390\nskill_1=30201 2\n"
												"[4]\nbarrier_id=41000203\ncareer=3\nlv=4\nhp=1770\n");
		// Must come after the file is written, since the cases are read from it.
		the<SanityCfg>().load();
	}

	void expectFight(int barrier, int maxHealth)
	{
		ASSERT_TRUE(
			wait([&] { return the<Game>().getSceneID() == barrier && the<SceneEntry>().isEnterSceneCompleted(); }, 30));
		EXPECT_EQ(the<Game>().getMainRole()->attr.hpLim, maxHealth);
		// Full health makes the saved RemainHp predictable for the case that is won.
		the<Game>().getMainRole()->attr.hp = maxHealth;
	}

	std::vector<std::string> resultFiles()
	{
		std::vector<std::string> all;
		// The order of this iteration is unspecified. That doesn't matter here, because both
		// expected files have the same text.
		for(auto &entry : std::filesystem::directory_iterator(the<Files>().writablePath()))
			if(entry.path().filename().string().starts_with("sanity_result_"))
				all.push_back(*readFile(entry.path()));
		return all;
	}
};

TEST_F(SanityTest, EachRoundPlaysAllCasesAndSavesTheirResults)
{
	for(int round = 1; round <= 2; round++) {
		expectFight(41000201, 1390);
		the<Screens>().show("DungeonResultUI");
		expectFight(41000202, 1390);
		EXPECT_EQ(the<SkillController>().get_skill_info_by_seq(1)->id, 30201); // not the skill of the previous hero
		EXPECT_FALSE(isAlertActive());
		the<Screens>().show("DungeonFailUI");
	}
	// Case 1 ends with DungeonResultUI and keeps its 1390 health; case 2 ends with DungeonFailUI
	// and is saved with zeros.
	const std::string file = "ID,RemainHp,Evaluation,UsedTime\n1,1390,3,0\n2,0,0,0\n";
	EXPECT_EQ(resultFiles(), (std::vector{file, file}));
	tick(12); // no other dialog replaces the alert
	EXPECT_EQ(alertText(), "测试结束");
	EXPECT_FALSE(the<GameMgr>().isQuitRequested());
}
