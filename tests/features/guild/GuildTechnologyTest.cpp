/*
 * Checks how guild technologies are shown, studied and upgraded. The fixture sets the levels
 * directly on the server and then lets the client ask for them: coins can be studied and upgraded,
 * experience is still locked, and vitality has reached the top. The tests move the wall clock to
 * let a bonus expire, or raise the latency to look at a screen while a request is still on its
 * way.
 */
#include "Shown.h"
#include "features/guild/GuildTest.h"
#include "features/guild/UnionTechDialogs.h"
#include "features/guild/UnionTechUI.h"

namespace {
const Shown technologies([] {
	joinOpenGuild();
	UnionTechUI::showDlg();
});
const Shown technologyUpgrade([] { UnionTechUpgradeUI::showDlg(GuildTech{}); });
const Shown technologyDescription([] { UnionTechDescUI::showDlg(GuildTech{}); });
const Shown technologyRules([] { UnionTechAbout::showDlg(); });
}

// Technologies that the chief upgrades. Members study them to get their bonus for a day.
class GuildTechnologyTest : public GuildTest {
protected:
	GuildTechnologyTest()
	{
		using namespace UnionTechAddType;
		serverGuild().level = HIGHEST_LEVEL;
		serverGuild().wealth = 1000000;
		serverGuild().skills = {{eCoin, 2}, {eExp, 0}, {eVitality, HIGHEST_LEVEL}};
		*currencyAmount(player(), RewardType::eGuildDonate) = 1000;
		guild().query_basic_info();
		tick(0.1);
	}

	// Starts at 1 because the items of the list do.
	enum Cell { COINS = 1, EXPERIENCE, VITALITY }; // in the order on the screen
	Layout &cell(Cell technology) { return findList("nodeList").get_item(technology)->layout(); }
	// The bonus in percent as the client knows it, so after a request it changes only when the
	// answer has arrived.
	static int coinBonus() { return guild().getCurTechPerByType(UnionTechAddType::eCoin); }

	static constexpr int HIGHEST_LEVEL = 5, DAY = 86400;
};

TEST_F(GuildTechnologyTest, LockedTechnologyShowsTheRequiredGuildLevel)
{
	showScreen("UnionTechUI");
	// The text names guild level 1 as the condition. It is shown in a guild of level 5 because the
	// technology itself is still at level 0.
	EXPECT_EQ(cell(EXPERIENCE).node<Label>("ttfNotOpen").text(), "联盟1级开启");
	EXPECT_FALSE(cell(EXPERIENCE).node("nodeOpen").visible());
	EXPECT_TRUE(cell(COINS).node("nodeOpen").visible());
}

// ---------------------------------------------------------------- studying

TEST_F(GuildTechnologyTest, StudiedTechnologyExpiresAfterADay)
{
	setLatency(0); // the test counts seconds
	guild().study_skill(UnionTechAddType::eCoin);
	tick(0.1);
	// Leaves about three seconds. showScreen() uses up at least half of one, so 00:00:02 is the
	// first time to expect. Each wait of 1.1 seconds has room for one step of the countdown.
	the<WallClock>().advance(DAY - 3);
	showScreen("UnionTechUI");
	const auto remainingTime = [this] { return cell(COINS).node<Label>("ttfTime").text(); };
	EXPECT_FALSE(cell(COINS).node("nodeStudy").visible());
	for(const char *time : {"剩余：00:00:02", "剩余：00:00:01"})
		EXPECT_TRUE(wait([&] { return remainingTime() == time; }, 1.1)) << remainingTime();

	EXPECT_TRUE(wait([this] { return cell(COINS).node("nodeStudy").visible(); }, 1.1));
}

TEST_F(GuildTechnologyTest, ExpiredTechnologyCanBeStudiedAgainAtItsNewLevel)
{
	constexpr int BONUS_PER_LEVEL = 2;
	guild().study_skill(UnionTechAddType::eCoin);
	ASSERT_TRUE(wait([] { return coinBonus() == 2 * BONUS_PER_LEVEL; }));

	// Changed on the server only. The bonus of 4% from level 2 ends after the day, and studying
	// again must give 3 * 2 = 6%.
	serverGuild().skills[UnionTechAddType::eCoin] = 3;
	the<WallClock>().advance(DAY);
	showScreen("UnionTechUI");
	tap(cell(COINS).node("btnGet"));
	EXPECT_TRUE(wait([] { return coinBonus() == 3 * BONUS_PER_LEVEL; })) << coinBonus();
}

// ---------------------------------------------------------------- upgrades

TEST_F(GuildTechnologyTest, UpgradeDialogShowsTheNextBonusAndItsCondition)
{
	showScreen("UnionTechUI");
	tap(cell(COINS).node("btnAdd"));
	ASSERT_TRUE(wait([] { return UnionTechUpgradeUI::getBuiltInstance(); }));
	// Coins are at level 2, so the next level gives 3 * 2%, and the guild has to be at level 3 for
	// it.
	EXPECT_EQ(readLabel("ttfNextAdd"), "+6%");
	EXPECT_EQ(readLabel("ttfRequiredLv"), "3级");
}

TEST_F(GuildTechnologyTest, TechnologyOfTheHighestLevelCannotBeUpgraded)
{
	showScreen("UnionTechUI");
	tap(cell(VITALITY).node("btnAdd"));
	// Waits for something that must not happen. getInstance() is meant to find a dialog that isn't
	// built yet, too.
	EXPECT_FALSE(wait([] { return UnionTechUpgradeUI::getInstance(); }, 0.5));
}

// Otherwise the chief would pay for a different level than the one shown.
TEST_F(GuildTechnologyTest, UpgradeDialogShowsTheLevelAfterAPendingUpgrade)
{
	constexpr double LATENCY = 0.5;
	showScreen("UnionTechUI");
	// Set after the screen has opened, so that only the upgrade is slow.
	setLatency(LATENCY);
	guild().upgrade_skill(UnionTechAddType::eCoin);
	tap(cell(COINS).node("btnAdd"));
	// The time limit is the latency itself, so the dialog has to open while the upgrade is pending
	// and still shows the old level.
	ASSERT_TRUE(wait([] { return UnionTechUpgradeUI::getBuiltInstance(); }, LATENCY));
	const auto shownLevel = [] { return UnionTechUpgradeUI::getBuiltInstance()->node<Label>("ttfLevel").text(); };
	EXPECT_EQ(shownLevel(), "Lv2");

	EXPECT_TRUE(wait([&] { return shownLevel() == "Lv3"; }, 3 * LATENCY));
}
