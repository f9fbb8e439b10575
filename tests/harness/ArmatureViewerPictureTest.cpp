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

	template <class T> static void collect(Node &in, std::vector<T *> &found)
	{
		for(Node *child : in.children()) {
			if(T *it = dynamic_cast<T *>(child); it && it->visibleInTree())
				found.push_back(it);
			collect(*child, found);
		}
	}
	template <class T> static std::vector<T *> all()
	{
		std::vector<T *> found;
		collect(*the<Theatre>().stage(), found);
		return found;
	}
	static Label *label(const std::string &text)
	{
		for(Label *it : all<Label>())
			if(it->text() == text)
				return it;
		return nullptr;
	}
	static float heightOf(const std::string &text) { return label(text)->localToWorld({0, 0}).y; }
	void choose(const std::string &text)
	{
		const Label *it = label(text);
		ASSERT_TRUE(it) << text;
		if(const float below = heightOf(text); below < 0)
			drag({750, 20}, {750, 60 - below}); // the menu at the right scrolls
		EXPECT_GE(heightOf(text), 0) << text;
		tap(*it);
	}
	void key(const std::string &name)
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
		auto &box = *all<EditBox>().at(0);
		box.setText("");
		tap(box);
		for(const char c : name) {
			the<Input>().typeText({c});
			key({c});
		}
		choose("Search");
	}
	const std::string first = "1"; // the first figure in the list
};
}

TEST_F(ArmatureViewerPictureTest, ShowsFiguresSideBySideAndPlaysThem)
{
	choose(first);
	choose(first);
	auto figures = all<Armature>();
	ASSERT_EQ(figures.size(), 2u);
	tick(0.5);
	drag(figures[1]->visibleBounds().middle(), figures[1]->visibleBounds().middle() + Vec2{-200, 60});
	const float middle = the<Theatre>().visibleSize().width / 2;
	EXPECT_EQ(figures[1]->position(), (Vec2{middle - 200, 160}));
	EXPECT_EQ(figures[0]->position(), (Vec2{middle, 100}));
	picture("viewer");

	const std::string last = figures[1]->movementNames().back();
	choose(last);
	EXPECT_EQ(figures[1]->currentMovement(), last);
	choose("慢/正常速度");
	EXPECT_FLOAT_EQ(figures[1]->speedScale(), 0.2f);
	choose("慢/正常速度");
	EXPECT_EQ(figures[1]->speedScale(), 1);
	choose("X镜像");
	EXPECT_LT(figures[1]->scaleX(), 0);
	choose("回原点");
	EXPECT_EQ(figures[1]->position(), figures[0]->position());
	choose("同步播放");
	EXPECT_EQ(figures[1]->currentMovement(), last);

	key("1");
	EXPECT_FALSE(label(first));
	EXPECT_GT(heightOf(first + "_100"), heightOf(first + "_101"));
	choose(first + "_100");
	choose("最上");
	tick(0.2);
	EXPECT_LT(heightOf(first + "_100"), heightOf(first + "_101"));
	key("`");
	tick();
	picture("viewer_loaded");
	choose("删除");
	EXPECT_FALSE(label(first + "_100") || label("删除"));
	EXPECT_EQ(all<Armature>().size(), 1u);
	key("1");
	EXPECT_TRUE(label(first));
}

TEST_F(ArmatureViewerPictureTest, SearchesAndScrollsItsList)
{
	const float top = heightOf(first), page = the<Theatre>().visibleSize().height - TestLayer::LINE_SPACE;
	key("keypad pagedown");
	EXPECT_FLOAT_EQ(heightOf(first), top + page);
	key("keypad pageup");
	EXPECT_FLOAT_EQ(heightOf(first), top);
	drag({300, 100}, {300, 150});
	EXPECT_FLOAT_EQ(heightOf(first), top + 50);

	search("1000"); // while typing, the key 1 doesn't switch the list
	tick(0.6);
	ASSERT_TRUE(label("10001"));
	EXPECT_FLOAT_EQ(heightOf("10001"), top);
	search("nobody");
	EXPECT_TRUE(label("can't find") && label("nobody"));
	picture("viewer_search");
	tick(1.1);
	EXPECT_FALSE(label("can't find"));
}
