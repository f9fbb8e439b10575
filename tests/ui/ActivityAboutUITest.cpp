/*
 * Tests the dialog that shows an activity's rules, with an optional title and button. Some tests
 * open it in a running game, count the lines in its scroll view and tap its button; others save
 * pictures of short and long rules at several window sizes. Since showDlg does nothing while the
 * dialog is open, a test must close it first or change it with update.
 */
#include "ui/ActivityAboutUI.h"
#include "Shown.h"
#include "WindowPictureTest.h"
#include "core/MultiLang.h"
#include "engine/ScrollView.h"

namespace {
const Shown rules([] { ActivityAboutUI::showDlg("1. 先敲门。"); });

class ActivityAboutUITest : public GameTest {
protected:
	ActivityAboutUITest() { enterGame(); }
	static ActivityAboutUI &screen() { return *ActivityAboutUI::getInstance(); }
	static size_t countRuleLines() { return screen().node<ScrollView>("labelContent").container().children().size(); }
};

class ActivityAboutPictureTest : public WindowPictureTest {
protected:
};
}

TEST_F(ActivityAboutUITest, ShowsTheGivenRulesOrTheDefault)
{
	ActivityAboutUI::showDlg("1. 先敲门。\n2. 再进门。");
	tick(0.5);
	EXPECT_EQ(countRuleLines(), 2u);
	EXPECT_FALSE(findVisibleNode("menuItem"));
	ActivityAboutUI::showDlg("别的"); // ignored while it is open
	tick(0.5);
	EXPECT_EQ(countRuleLines(), 2u);
	ActivityAboutUI::closeDlg();
	tick(0.5);
	ActivityAboutUI::showDlg(); // by default, the rules of the river lamps
	tick(0.5);
	EXPECT_GT(countRuleLines(), 2u);
}

TEST_F(ActivityAboutUITest, ButtonWorksOnlyWhileEnabled)
{
	int entered = 0;
	// The same options serve twice: first disabled, so the tap isn't counted, then enabled through
	// update.
	RulesOptions options{
		.title = "蛮荒来袭", .onMenuItem = [&] { entered++; }, .menuItemTitle = "未开启", .isEnabled = false};
	ActivityAboutUI::showDlg("来十二波。", options);
	tick(0.5);
	EXPECT_EQ(readLabel("labelTitle"), "蛮荒来袭");
	EXPECT_EQ(readLabel("labelMenuItemTitle"), "未开启");
	tap("menuItem");
	EXPECT_EQ(entered, 0);
	options.isEnabled = true;
	screen().update("来了。", options);
	tap("menuItem");
	EXPECT_EQ(entered, 1);
	screen().update("又来了。"); // title and button stay
	tap("menuItem");
	EXPECT_EQ(entered, 2);
}

TEST_P(ActivityAboutPictureTest, Rules)
{
	enterGame();
	closeTownDialogs();
	ActivityAboutUI::showDlg(text("about_mars"));
	tick(1);
	savePictureWithWidth("rules");
	ActivityAboutUI::closeDlg();
	// Gives the closed dialog time to go before the next showDlg.
	tick(1);
	// Three texts in one make the rules long.
	const std::string many = text("about_savage_assault") + "\n" + text("about_mars") + "\n" + text("about_abyss");
	ActivityAboutUI::showDlg(many, RulesOptions{.title = text("union.savage_assault"), .onMenuItem = [] {}});
	tick(1);
	savePictureWithWidth("rules_long");
}

// One window is 4:3, the other about 20:9.
INSTANTIATE_TEST_SUITE_P(Windows, ActivityAboutPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
