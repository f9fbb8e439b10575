/*
 * Compares the layout files with the screens that use them. One test opens the dialogs and the
 * registered views in three window sizes, strikes the layouts it finds on the stage off a list of
 * all files, and reports buttons outside the window and layouts left on the list. The other loads
 * every layout by itself and reports what it lacks.
 */
#include "GameTest.h"
#include "Shown.h"
#include "engine/Controls.h"
#include "engine/ScrollView.h"
#include "engine/Theatre.h"
#include "ui/AlertManager.h"
#include "ui/Screens.h"
#include "ui/UIMgr.h"
#include "ui/UiFiles.h"
#include <filesystem>

namespace {
// Returns paths below res without their extension, such as "ui/arena/reportItem". The root nodes
// of layouts bear the same names, which is how `removeShownLayouts` recognizes them.
std::set<std::string> layoutFiles()
{
	const std::filesystem::path root = SOURCE_ROOT "/res";
	std::set<std::string> paths;
	for(auto &entry : std::filesystem::recursive_directory_iterator(root / "ui"))
		if(entry.path().extension() == ".xml" && entry.path().filename() != "styles.xml")
			paths.insert(std::filesystem::relative(entry.path(), root).replace_extension().string());
	return paths;
}

// Reports buttons outside the window, with the names of their layouts.
void reportButtonsOutside(Node &parent, std::string layout)
{
	const Size window = the<Theatre>().visibleSize();
	const auto isInside = [&](Vec2 point) {
		return point.x > -1 && point.y > -1 && point.x < window.width + 1 && point.y < window.height + 1;
	};
	// The nearest ancestor that is named after a layout appears in the report. `layout` is passed
	// by value, so a change here doesn't reach the siblings.
	if(parent.name.starts_with("ui/"))
		layout = parent.name;

	if(const auto *button = dynamic_cast<MenuItem *>(&parent)) {
		// Tests all four corners after the transformation to the world, so the scale and rotation
		// of the parents count too.
		const auto corners = button->transformToWorld().apply(button->bounds()).corners();
		EXPECT_TRUE(std::all_of(corners.begin(), corners.end(), isInside))
			<< layout << " has a button outside the window: " << parent.name << " at " << button->localToWorld({}).x
			<< ", " << button->localToWorld({}).y;
	}

	if(!dynamic_cast<ScrollView *>(&parent) && parent.name != "nodeMap") // content that scrolls may lie outside
		for(Node *child : parent.children())
			if(child->visible())
				reportButtonsOutside(*child, layout);
}

// Unlike the search for buttons, this also descends into hidden nodes and scrolling content, so a
// layout counts as shown even there.
void removeShownLayouts(Node &parent, std::set<std::string> &paths)
{
	paths.erase(parent.name);
	for(Node *child : parent.children())
		removeShownLayouts(*child, paths);
}
}

class LayoutScreensTest : public GameTest, public testing::WithParamInterface<Size> {
protected:
	LayoutScreensTest() : GameTest(nullptr, {}, GetParam()) {}
};
INSTANTIATE_TEST_SUITE_P(Windows, LayoutScreensTest, testing::Values(Size{1136, 640}, Size{960, 640}, Size{1024, 768}));

// Shows every layout with the screen that uses it. The test fails if one of them names something that the other lacks.
TEST_P(LayoutScreensTest, ScreensMatchTheirLayoutsAndFitIntoTheWindow)
{
	advanceToTuesdayEvening();
	enterGame();
	setLatency(0); // replies must arrive at once, since each screen is shown only briefly

	std::set<std::string> unused = layoutFiles();
	const auto showAndCheck = [&](const std::function<void()> &show) {
		const auto oldNodes = the<Theatre>().stage()->children();
		const auto newNodes = [&] {
			auto nodes = the<Theatre>().stage()->children();
			std::erase_if(nodes, [&](Node *node) { return std::ranges::count(oldNodes, node) > 0; });
			return nodes;
		};

		show();
		tick(0.4);
		removeShownLayouts(*the<Theatre>().stage(), unused);
		for(Node *node : newNodes())
			reportButtonsOutside(*node, "");

		the<UIMgr>().closeAllDlg();
		hideAlert();
		// Asks for the new nodes again, as closing the dialogs may have removed some. The loop
		// runs over a separate list, so removing nodes doesn't disturb it.
		for(Node *node : newNodes())
			node->remove();
		tick();
	};
	for(auto &info : allDialogs())
		showAndCheck([&] { the<Screens>().show(info.name); });
	Shown::showEach(showAndCheck);

	// These need data that this player doesn't have. The tests of their features show them.
	for(const char *path : {"yuanbaopeiyang",
							"wuqizhuling_uplevel",
							"talentAndSkill/talentPointView1",
							"talentAndSkill/talentPointView2",
							"sacredWeapon/sacred_weapon_item_activated",
							"sacredWeapon/sacred_weapon_compose_item_1",
							"sacredWeapon/sacred_weapon_compose_item_3",
							"mingjiang_xing",
							"mingjiang_item",
							"parkour/result",
							"mail/saodang_item",
							"attackFormStepUpgrade",
							"alert/handbookPowerDetail",
							"alert/dailyTaskCityUI",
							"alert/divinationUI",
							"showActivities/activityRankListItem",
							"union/unionJoinListItem",
							"lianmenghongbao_detail_item",
							"arena/reportItem",
							"guardbarrier/yifudangguan",
							"gongchengluedi_exploit",
							"gongchengluedi_rob",
							"gongchengluedi_rewards",
							"gongchengluedi_log_item",
							"guidePowerSlash",
							"powerSlashReward"})
		unused.erase(std::string("ui/") + path);
	// These failures don't end the test, so one run names every layout that is left.
	for(auto &path : unused)
		ADD_FAILURE() << "no screen shows the layout " << path
					  << ". Enter its screen in its controller's `start`, or register how to open it, see Shown.h.";
}

// A layout must load all its sprite sheets itself, and not rely on those that another layout has loaded.
TEST(LayoutFilesTest, EveryLayoutLoadsAllThatItShows)
{
	for(auto &path : layoutFiles()) {
		// With a new `Runtime` for each path, the sheets loaded for the previous layout can't make
		// up for a missing one.
		const Runtime run;
		useGameFiles();
		const auto layout = Layout::load(path);
		// The layout is loaded without the screen that would supply its handlers, so their absence
		// is expected.
		for(auto &problem : layout->problems())
			if(!problem.starts_with("code for the handler "))
				ADD_FAILURE() << "the layout " << path << " lacks: " << problem;
	}
}
