/*
 * Drives the developers' figure viewer with simulated touches and keys, and reads the result back
 * from the node tree. Labels are found by their exact text, so a tap begins as a text search,
 * scrolls the menu if needed and ends as a touch on the label. One test shows, moves, mirrors and
 * deletes figures; the other scrolls and searches the list. A greater y is further up.
 */
#include "GameTest.h"
#include "engine/Armature.h"
#include "engine/Controls.h"
#include "engine/EditBox.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include "harness/TestLayer.h"

namespace {
// Starts the developers' figure viewer, and controls it with taps and keys.
struct ArmatureViewerPictureTest : GamePictureTest {
	ArmatureViewerPictureTest() : GamePictureTest({{"testScene", "armature"}}) {}

	// Walks the tree depth first, parents before their children. The search goes on below nodes
	// that are hidden or of another type, and `parent` itself is not collected.
	template <class T> static void collectVisibleNodes(Node &parent, std::vector<T *> &found)
	{
		for(Node *child : parent.children()) {
			auto *node = dynamic_cast<T *>(child);
			if(node && node->visibleInTree())
				found.push_back(node);
			collectVisibleNodes(*child, found);
		}
	}
	template <class T> static std::vector<T *> visibleNodes()
	{
		std::vector<T *> found;
		collectVisibleNodes(*the<Theatre>().stage(), found);
		return found;
	}
	static Label *findLabel(const std::string &text)
	{
		for(Label *label : visibleNodes<Label>())
			if(label->text() == text)
				return label;
		return nullptr;
	}
	// The label must exist, since the pointer is used unchecked.
	static float labelY(const std::string &text) { return findLabel(text)->localToWorld({0, 0}).y; }
	void tapText(const std::string &text)
	{
		const Label *label = findLabel(text);
		ASSERT_TRUE(label) << text;
		const float y = labelY(text);
		// At y = -100 the finger moves from 20 to 160. The menu follows by 140, which brings the
		// label to 40.
		if(y < 0)
			drag({750, 20}, {750, 60 - y}); // the menu at the right scrolls
		EXPECT_GE(labelY(text), 0) << text;
		tap(*label);
	}
	void pressKey(const std::string &name)
	{
		the<Input>().keyDown(name);
		the<Input>().keyUp(name);
		tick();
	}
	void drag(Vec2 from, Vec2 to)
	{
		the<Input>().touchBegan(1, from);
		the<Input>().touchMoved(1, to);
		the<Input>().touchEnded(1, to);
		tick();
	}
	void search(const std::string &name)
	{
		auto &box = *visibleNodes<EditBox>().at(0);
		// The box may still hold the previous name, and typing would add to it.
		box.setText("");
		tap(box);
		for(const char c : name) {
			the<Input>().typeText({c});
			pressKey({c});
		}
		tapText("Search");
	}
	const std::string firstFigure = "1"; // the first figure in the list
};
}

TEST_F(ArmatureViewerPictureTest, ShowsFiguresSideBySideAndPlaysThem)
{
	tapText(firstFigure);
	tapText(firstFigure);
	auto figures = visibleNodes<Armature>();
	ASSERT_EQ(figures.size(), 2u);
	tick(0.5);

	drag(figures[1]->visibleBounds().middle(), figures[1]->visibleBounds().middle() + Vec2{-200, 60});
	// Both figures start at (middle, 100), so the drag by (-200, 60) must leave the second one at
	// (middle - 200, 160) and the first where it was.
	const float middle = the<Theatre>().visibleSize().width / 2;
	EXPECT_EQ(figures[1]->position(), (Vec2{middle - 200, 160}));
	EXPECT_EQ(figures[0]->position(), (Vec2{middle, 100}));
	savePicture("viewer");

	const std::string lastMovement = figures[1]->movementNames().back();
	tapText(lastMovement);
	EXPECT_EQ(figures[1]->currentMovement(), lastMovement);

	tapText("慢/正常速度");
	EXPECT_FLOAT_EQ(figures[1]->speedScale(), 0.2f);
	tapText("慢/正常速度");
	EXPECT_EQ(figures[1]->speedScale(), 1);

	tapText("X镜像");
	EXPECT_LT(figures[1]->scaleX(), 0);

	tapText("回原点");
	EXPECT_EQ(figures[1]->position(), figures[0]->position());

	tapText("同步播放");
	EXPECT_EQ(figures[1]->currentMovement(), lastMovement);

	// The key 1 swaps the list: the entry "1" disappears and entries such as "1_100" take its
	// place. The same key brings the old list back at the end.
	pressKey("1");
	EXPECT_FALSE(findLabel(firstFigure));
	EXPECT_GT(labelY(firstFigure + "_100"), labelY(firstFigure + "_101"));
	tapText(firstFigure + "_100");

	tapText("最上");
	tick(0.2);
	EXPECT_LT(labelY(firstFigure + "_100"), labelY(firstFigure + "_101"));
	pressKey("`");
	tick();
	savePicture("viewer_loaded");

	tapText("删除");
	EXPECT_FALSE(findLabel(firstFigure + "_100") || findLabel("删除"));
	EXPECT_EQ(visibleNodes<Armature>().size(), 1u);

	pressKey("1");
	EXPECT_TRUE(findLabel(firstFigure));
}

TEST_F(ArmatureViewerPictureTest, SearchesAndScrollsItsList)
{
	const float top = labelY(firstFigure);
	// A page is one LINE_SPACE shorter than the screen, so a strip of the old page stays in view.
	const float pageHeight = the<Theatre>().visibleSize().height - TestLayer::LINE_SPACE;

	pressKey("keypad pagedown");
	EXPECT_FLOAT_EQ(labelY(firstFigure), top + pageHeight);
	pressKey("keypad pageup");
	EXPECT_FLOAT_EQ(labelY(firstFigure), top);

	drag({300, 100}, {300, 150});
	EXPECT_FLOAT_EQ(labelY(firstFigure), top + 50);

	search("1000"); // while typing, the key 1 doesn't switch the list
	tick(0.6);
	ASSERT_TRUE(findLabel("10001"));
	// The search has scrolled the list: the match stands where the first figure stood at the
	// start.
	EXPECT_FLOAT_EQ(labelY("10001"), top);

	search("nobody");
	EXPECT_TRUE(findLabel("can't find") && findLabel("nobody"));
	savePicture("viewer_search");
	tick(1.1);
	EXPECT_FALSE(findLabel("can't find"));
}
