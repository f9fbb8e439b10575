#include "WindowPictureTest.h"
#include "features/GrownTest.h"
#include "features/team3v3/FlagFight.h"
#include "features/team3v3/Team3v3Controller.h"
#include "features/team3v3/Team3v3Entry.h"
#include "features/team3v3/Team3v3InviteUI.h"
#include "features/team3v3/Team3v3ResultUI.h"
#include "features/team3v3/Team3v3TeamUI.h"
#include "gameserver/Battle.h"
#include "gameserver/Strength.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"

namespace {
class FlagPictureTest : public Grown<WindowPictureTest> {
protected:
	FlagPictureTest() : Grown(42, 5000000) { updateAndSendAttributes(player()); }
	void pictureFlags(const std::string &name) { savePictureWithWidth("flags_" + name); }
};
INSTANTIATE_TEST_SUITE_P(Windows, FlagPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
}

TEST_P(FlagPictureTest, AllScreensFromEntryToResult)
{
	Team3v3Entry::showDlg();
	tick(2);
	pictureFlags("entry");
	Team3v3RankUI::showDlg();
	tick(1);
	pictureFlags("ranks");
	Team3v3RankUI::closeDlg();
	Team3v3PositionRewardUI::showDlg(3);
	tick(1);
	pictureFlags("position");
	Team3v3PositionRewardUI::closeDlg();
	Team3v3IntroductionUI::showDlg();
	tick(1);
	pictureFlags("rules");
	Team3v3IntroductionUI::closeDlg();
	the<Team3v3Controller>().createTeam(true);
	tick(2);
	pictureFlags("room");
	Team3v3InviteUI::showDlg();
	tick(1);
	tapRow("nodeListBg", 1);
	pictureFlags("invite");
	Team3v3InviteUI::closeDlg();
	ASSERT_TRUE(wait([] { return the<Team3v3Controller>().getMember(3); }, 20));
	tick(4);
	pictureFlags("team");
	tap(Team3v3TeamUI::getBuiltInstance()->node("btnMatch"));
	tick(2);
	pictureFlags("matching");
	ASSERT_TRUE(wait([] { return the<SceneFeatures>().getCurrentBout<FlagFight>(); }, 20));
	tick(9);
	the<Game>().getMainRole()->AIStart();
	tick(6);
	pictureFlags("battle");
	Battle::of(player())->sendToHost(SetFighterLife{.instance_id = player().id, .hp = 0});
	player().push(FighterLifeChanged{.instance_id = player().id, .hp = 0});
	tick(2);
	pictureFlags("fallen");
	player().push(FlagBattleResult{.result = 1,
								   .remain_times = 4,
								   .total_times = 5,
								   .exp = 40,
								   .experience = 504,
								   .result_items = {{player().id, "灯影", 1, 1, 1, 48210, 21300, 3, 5, 1},
													{{}, "燕小七", 1, 1, 1, 52640, 9870, 5, 2, 2}}});
	tick(2);
	pictureFlags("result");
}
