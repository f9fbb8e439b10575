#include "WindowPictureTest.h"
#include "features/guildbattle/BattleDay.h"
#include "features/guildbattle/GuildBattleEntry.h"
#include "features/guildbattle/GuildBattleResults.h"
#include "scene/actors/MainRole.h"

namespace {
using enum GUILD_BATTLE_STATE::Value;

class GuildBattlePictureTest : public BattleDay<WindowPictureTest> {
protected:
	void picture(const std::string &name) { WindowPictureTest::savePictureWithWidth("guild_battle_" + name); }
	template <class Shown, class... Args> void openAndPicture(const std::string &name, Args &&...args)
	{
		Shown::showDlg(std::forward<Args>(args)...);
		tick(1.5);
		picture(name);
	}
};
INSTANTIATE_TEST_SUITE_P(Windows, GuildBattlePictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
}

TEST_P(GuildBattlePictureTest, FromTheCitiesToTheFinalResult)
{
	openAndPicture<GuildBattleEntry>("cities");
	openAndPicture<GuildBattleIntroductionUI>("rules");
	war().applyForCity(player());
	openCity(6);
	picture("city");
	tap("btnReward");
	tick(1);
	picture("rewards");
	tap("btnOwnerReward");
	tick(0.5);
	picture("keep");
	const auto own = serverGuild().id;
	enterPhase(QUALIFY);
	war().addQualifyingResult(Guild::of(player()), {90000, 70}, 90000);
	enterPhase(FINAL_PREPARE);
	enterPhase(FINAL);
	openCity(6);
	picture("final");
	tap("btnEnterGame");
	tick(1.5);
	picture("matching");
	waitForScene();
	tick(4);
	the<Game>().getMainRole()->AIStart();
	tick(5);
	picture("fight");
	ASSERT_TRUE(wait([] { return GuildBattleFinalSingleResultUI::getBuiltInstance(); }, 100));
	tick(1);
	picture("fight_result");
	tap("btnLeave");
	tick(0.5);
	if(findVisibleNode("btnOk"))
		tap("btnOk");
	ASSERT_TRUE(wait([this] { return isInTown(); }, 20));
	tick(1);
	enterPhase(FINAL_END);
	tick(1.5);
	picture("final_result");
	the<UIMgr>().closeAllDlg();
	tick(1);
	openAndPicture<GuildBattleQualifyResultUI>("qualify_result",
											   GuildQualifyingResult{{{1, ObjId(1), "夜航社", 2410300, 238},
																	  {2, own, "松风寨", 1862400, 276},
																	  {3, ObjId(3), "铁马堂", 1715900, 291},
																	  {4, ObjId(4), "晚照阁", 1340200, -1}}});
	the<UIMgr>().closeAllDlg();
	tick(1);
	player().push(GuildBattleState{.open_remain_time = 190800});
	tick(0.2);
	openAndPicture<GuildBattleEntry>("closed");
}
