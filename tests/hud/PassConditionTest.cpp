#include "hud/PassCondition.h"
#include "Shown.h"
#include "TestFiles.h"
#include "app/GameMgr.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/DungeonCfg.h"
#include "config/tables/MonsterCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "engine/Files.h"
#include "engine/Label.h"
#include "hud/HudTimers.h"
#include "ui/WidgetTest.h"

namespace {
const Shown timeLimit([] {
	the<GameMgr>().getGameScene()->add(PassCondition::createTimeLimit(90, TimerType::eDungeon));
});
}

// A barrier of two maps.
class PassConditionTest : public WidgetTest {
protected:
	PassConditionTest()
	{
		the<Files>().setSearchPaths({files.path(""), SOURCE_ROOT "/res/"});
		files.write("ini/base_dungeon.ini", "[1]\nbarrier_id=5\nbarrier_order=1\nscene_res_id=71\n"
											"[2]\nbarrier_id=5\nbarrier_order=2\nscene_res_id=72\n");
		the<DungeonCfg>().load();
		the<MonsterCfg>().load();
		the<MultiLang>().load();
		writeMap(71, mapObject("monster", "42000001", {{"inWave", "2"}, {"initState", "3"}}));
		writeMap(72, mapObject("monster", "42000001", {{"inWave", "4"}, {"initState", "3"}}) +
						 mapObject("area", "1", {{"oneForAll", "42000101"}}));
	}
	static std::string mapObject(const std::string &group, const std::string &name,
								 const std::map<std::string, std::string> &properties)
	{
		std::string text =
			"<objectgroup name=\"" + group + "\"><object name=\"" + name + "\" x=\"0\" y=\"0\"><properties>";
		for(auto &[key, value] : properties)
			text += "<property name=\"" + key + "\" value=\"" + value + "\"/>";
		return text + "</properties></object></objectgroup>";
	}
	void writeMap(int id, const std::string &objectGroups)
	{
		files.write("map/" + std::to_string(id) + ".tmx",
					"<map width=\"10\" height=\"5\" tilewidth=\"100\" tileheight=\"100\">" + objectGroups + "</map>");
	}
	// Shows the goal of a barrier with this condition instead of the last one, and returns its text.
	std::string showGoal(int condition, int seconds = 0)
	{
		BarrierRow barrier;
		barrier.id = 5;
		barrier.pass_condition = condition;
		barrier.time_limit = seconds;
		shown = PassCondition::create(barrier);
		if(!shown)
			return "-";
		stage().add(shown);
		tick(0.1);
		return shownText();
	}
	std::string shownText() const { return shown->find<Label>("ttfConditionDesc")->text(); }

	TestFiles files;
	std::shared_ptr<PassCondition> shown;
};

TEST_F(PassConditionTest, ShowsTheGoalOfTheLevel)
{
	using namespace BarrierPassCondition;
	EXPECT_NE(showGoal(eResist).find("/4"), std::string::npos);
	EXPECT_NE(showGoal(eKill).find(the<MonsterCfg>().get(42000101)->name), std::string::npos);
	EXPECT_EQ(showGoal(eStrike), "-");
	EXPECT_EQ(showGoal(eStrike, 90), "00:01:30");
	the<HudTimers>().createTimer(TimerType::eDungeon, 65.37, {});
	tick(0.1);
	EXPECT_EQ(shownText(), "01:05:03");
	EXPECT_EQ(showGoal(0), "-");
	showGoal(eRescue);
	for(const char *count : {"0/2", "1/2", "2/2", "2/2"}) {
		EXPECT_NE(shownText().find(count), std::string::npos) << shownText();
		shown->onCaptiveRescued();
	}
	EXPECT_EQ(showGoal(eEscort), "-"); // there is nobody to escort
	showGoal(eEliminate);
	EXPECT_TRUE(shown->showsLoopMapProgress());
	shown->showProgressBar({});
	shown->setProgress(50);
	EXPECT_TRUE(shown->find("ttfConditionDesc")->visibleInTree() && shown->find("nodeProgress")->visibleInTree());
}
