/*
 * Checks how layouts written in XML become trees of nodes, with sizes, handlers and lookup by
 * name. The layout files are written through TestFiles before they are loaded, as a layout and the
 * parts it includes are found by file name. A layout's root has to be on the stage before taps
 * reach its buttons. Mistakes don't throw: they are listed in problems() or passed to onProblem,
 * and a lookup that fails yields an invisible substitute that can still be called.
 */
#include "engine/Layout.h"
#include "engine/Controls.h"
#include "engine/EngineTest.h"

TEST_F(EngineTest, LayoutNodesAndHandlersAreFoundByName)
{
	const TestFiles files;
	files.write("part.xml", "<layout><node name='inner' x='5'/></layout>");
	files.write("page.xml", R"(<layout>
		<node name="box" w="50%" h="100%-40" x="10" scale="2">
			<button name="go" handler="onGo" tag="7" w="100" h="50" x="50" y="50"/>
			<button handler="onNothing" w="10" h="10"/>
			<press name="hold" text="…" w="30" h="30" x="200" y="200"/>
			<sprite name="hole" frame="none.png" w="30" h="20"/>
		</node>
		<include file="part"/></layout>)");
	int lastValue = 0;
	const auto layout = Layout::load("page", {{"onGo", [&](int tag, Node &) { lastValue += tag; }}});
	stage().add(layout->root());

	EXPECT_EQ(layout->node("box").size(), (Size{480, 600}));
	EXPECT_EQ(layout->node("hole").size(), (Size{30, 20})); // has its size although the picture is missing
	EXPECT_EQ(layout->node("inner").position().x, 5);
	EXPECT_EQ(layout->find<Label>("go"), nullptr);

	// The box is at (10, 0) with scale 2, so its button at (50, 50) is at x = 10 + 2 * 50 = 110
	// and y = 2 * 50 = 100 on the stage.
	tap({110, 100});
	tap({10, 0}); // a handler without code
	EXPECT_EQ(lastValue, 7);

	layout->node<PushButton>("hold").onTouchStage = [&](PushButton::TouchStage what) { lastValue = int(what); };
	tap({410, 400});
	EXPECT_EQ(lastValue, int(PushButton::TouchStage::upInside));
	EXPECT_EQ(layout->problems(), (std::vector<std::string>{"frame none.png", "code for the handler onNothing"}));

	layout->node<Label>("missing").setText("for nobody");
	EXPECT_EQ(layout->problems().size(), 3u);
}

TEST_F(EngineTest, LayoutSizesCanBePercentagesOfTheParent)
{
	const TestFiles files;
	files.write("part.xml", "<layout><node name='half' w='50%' h='100%'/></layout>");
	files.write("page.xml", R"(<layout><node w="400" h="200">
		<scroll name="list" w="50%" h="100%-20" contentH="300%"><fill name="row" w="100%" h="10%"/></scroll>
		<label name="text" text="一二三四五六七八九十" size="20" w="25%" h="50%"/>
		<clip name="clip" w="50%" h="50%"><node name="inner" x="100%" w="50%"/></clip>
		<include file="part" w="50%" h="50%"/></node></layout>)");
	const auto layout = Layout::load("page");
	// Percentages refer to the parent, but in a scroll view to its content: contentH is 300% of
	// 180 = 540, so the row gets 10% of that, 54. The included half is measured against the 200 x
	// 100 given at its include.
	const struct {
		const char *name;
		Size size;
	} cases[] = {{"list", {200, 180}}, {"row", {200, 54}},	{"text", {100, 100}},
				 {"clip", {200, 100}}, {"inner", {100, 0}}, {"half", {100, 100}}};
	for(auto &expected : cases)
		EXPECT_EQ(layout->node(expected.name).size(), expected.size) << expected.name;

	stage().add(layout->root());
	EXPECT_TRUE(layout->node("row").canBeTouchedAt({150, 5})); // the view clips no part of the row
	EXPECT_EQ(layout->problems(), std::vector<std::string>{});
}

TEST_F(EngineTest, ErrorsInALayoutAreReported)
{
	const TestFiles files;
	std::vector<std::string> reports;
	the<LayoutStyles>().onProblem = [&](const std::string &, const std::string &problem) {
		reports.push_back(problem);
	};
	files.write("cut.xml", "<layout>\n<node");
	files.write("odd.xml", R"(<layout sheets="none"><what/><node colour="red"/><panel anchor="a b" color="#zz"/>
		<include file="odd"/><include file="odd"/><include file="odd"/><include file="odd"/><include file="odd"/>
		</layout>)");

	for(const char *name : {"absent", "cut", "../odd"})
		EXPECT_TRUE(Layout::load(name)->loadFailed()) << name;
	EXPECT_EQ(reports,
			  (std::vector<std::string>{"layout", "layout (line 2: Error parsing start element tag)", "layout"}));

	reports.clear();
	// Wrong content alone doesn't make the load fail. As the file includes itself five times, its
	// copies would multiply without a limit: 5, 25, 125 and so on.
	EXPECT_FALSE(Layout::load("odd")->loadFailed());
	ASSERT_GE(reports.size(), 5u);
	EXPECT_EQ(reports[0], "sheet none");
	EXPECT_EQ(reports[1], "element what");
	EXPECT_EQ(reports[2], "attribute node colour");
	EXPECT_EQ(reports[3], "color #zz");
	EXPECT_EQ(reports.back(), "layout odd"); // a layout that includes itself is cut off
}

TEST_F(EngineTest, MissingChildIsReplacedByAnInvisibleNode)
{
	const auto parent = std::make_shared<Node>();
	parent->add(std::make_shared<Node>(), 0, 7);
	EXPECT_EQ(&parent->requireChild(7), parent->findChild(7));
	Label &name = parent->requireChild<Label>(7); // node 7 exists, but isn't a label
	name.setText("nobody reads this");
	EXPECT_FALSE(name.visible());
	// Asking again returns the same substitute, so repeated lookups don't pile up nodes.
	EXPECT_EQ(&parent->requireChild<Label>(7), &name);
}
