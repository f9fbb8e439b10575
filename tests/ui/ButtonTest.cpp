/*
 * Drives buttons, long presses and tabs with simulated fingers. The handlers append letters or
 * numbers to the shared string `events`, so one comparison shows which of them ran, how often and
 * in what order. Unless a test clears the string, a later expected value includes the earlier
 * events.
 */
#include "ui/widgets/Button.h"
#include "TestFiles.h"
#include "engine/ScrollView.h"
#include "ui/WidgetTest.h"
#include "ui/widgets/List.h"
#include "ui/widgets/SpriteButton.h"
#include "ui/widgets/Tab.h"

namespace {
class ButtonTest : public WidgetTest {
protected:
	Node &addBox(Node &parent, Vec2 at)
	{
		Node &node = parent.addNew<Node>();
		node.setSize({100, 100});
		node.setPosition(at);
		return node;
	}
	std::string events;
};
}

TEST_F(ButtonTest, TapStillCountsIfTheFingerMovesLessThanTenUnits)
{
	// Both boxes cover the same place. The one added last gets the tap, and the box behind it gets
	// nothing as long as the front one has a handler.
	Node &behind = addBox(stage(), {0, 0}), &node = addBox(stage(), {0, 0});
	Button::addClickHandler(behind, [&] { events += 'b'; });
	Button::addClickHandler(node, [&] { events += 'x'; });
	Button::addClickHandler(node, [&] { events += 'a'; }); // replaces the previous handler of this node

	drag({50, 50}, {9, 0});
	drag({50, 50}, {0, 10});
	EXPECT_EQ(events, "a");

	node.parent()->setVisible(false);
	tap({50, 50});
	node.parent()->setVisible(true);

	Button::removeEventListener(node);
	tap({50, 50});
	EXPECT_EQ(events, "ab");
}

TEST_F(ButtonTest, ClippedPartOfAnIconInAListCannotBeTapped)
{
	auto &list = stage().addNew<List<int>>(ListOptions{100, 100, 1, 1, DIRECTION_VERTICAL});
	list.renderItemHandler = [&](ListItem &cell, int) {
		Node &icon = addBox(cell, {-50, -50});
		Button::addClickHandler(icon, [&] { events += std::to_string(cell.get_cell_id()); });
	};
	list.clickItemHandler = [&](int, ListTap) { events += "cell"; };
	list.set_data({1, 2, 3});

	tap({50, 50});
	EXPECT_EQ(events, "1");

	// The first page has the offset -200, so the drag leaves the list at -200 + 60 = -140. Cell 1
	// then reaches from 60 to 160, of which the view shows the part up to 100.
	drag({50, 20}, {0, 60});
	tick(0.5);
	EXPECT_EQ(list.offset().y, -140);
	tap({50, 110}); // on the clipped part of the first icon
	EXPECT_EQ(events, "1");

	// The boxes overlap between x = 250 and 300. The tap at 220 hits only `node`, the one at 270
	// hits both, and just one of the two adds an 'n'.
	Node &node = addBox(stage(), {200, 0}), &reference = addBox(stage(), {250, 0});
	Button::addClickHandler(
		node, [&] { events += 'n'; }, &reference);
	tap({220, 50});
	tap({270, 50});
	EXPECT_EQ(events, "1n");
}

TEST_F(ButtonTest, TapOnACardStillCountsIfItScrollsTheViewALittle)
{
	auto &view = stage().addNew<ScrollView>(Size{100, 100});
	view.setContentSize({100, 400});
	view.setOffset({0, -150});
	Button::addCardClickHandler(addBox(view.container(), {0, 150}), [&] { events += 'c'; });
	drag({50, 40}, {0, 20});
	EXPECT_EQ(events, "c");
	EXPECT_NE(view.offset().y, -150);

	view.setOffset({0, -150});
	drag({50, 40}, {0, 30});
	EXPECT_EQ(events, "c");
}

TEST_F(ButtonTest, LongPressStartsAfterADelayUnlessTheFingerMoves)
{
	Node &node = addBox(stage(), {0, 0});
	Button::registerLongPressHandler(
		node, {.onHold = [&](bool begins) { events += begins ? '(' : ')'; }, .onShortPress = [&] { events += 'c'; }});
	const auto eventsOfPress = [&](double seconds, Vec2 offset) {
		events.clear();
		pressAt({50, 50});
		moveFinger(Vec2{50, 50} + offset);
		tick(seconds);
		liftFinger();
		return events;
	};

	EXPECT_EQ(eventsOfPress(0.3, {0, 0}), "c");
	EXPECT_EQ(eventsOfPress(0.3, {0, 0}), "c"); // the first press has no effect on the second
	// The finger ends about 14 units away, farther than the 11 of the next press, and the hold
	// still begins.
	EXPECT_EQ(eventsOfPress(0.7, {10, 10}), "()");
	EXPECT_EQ(eventsOfPress(0.7, {0, 11}), "");

	events.clear();
	pressAt({50, 50});
	tick(0.7);
	// Ends the hold at once: the ')' comes before the finger is lifted, and lifting it adds
	// neither a second ')' nor a 'c'.
	Button::cancel_long_press();
	EXPECT_EQ(events, "()");
	liftFinger();
	Button::cancel_long_press(); // nothing is held
	EXPECT_EQ(events, "()");

	pressAt({50, 50});
	node.remove();
	tick(1);
	EXPECT_EQ(events, "()");
	liftFinger();

	Node &removedNode = addBox(stage(), {0, 0});
	// Fifty characters don't fit into the buffer that common string implementations keep inside
	// the object, so using the capture after its destruction would read freed memory.
	const auto removeAndUseCapture = [&, text = std::string(50, '!')](bool) {
		removedNode.remove(); // this must not destroy the running callback
		events = text;
	};
	Button::registerLongPressHandler(removedNode, {.onHold = removeAndUseCapture});
	pressAt({50, 50});
	tick(1);
	EXPECT_EQ(events.size(), 50u);
}

TEST_F(ButtonTest, SetEnabledTrueDisablesASpriteButton)
{
	auto &button = stage().addNew<SpriteButton>(Size{60, 30}, "none");
	button.setSize({60, 30});
	button.setPosition(100, 100);
	button.setClickHandler([&] { events += 'c'; });
	button.setClickHandler(nullptr);
	tap({100, 100});
	button.setEnabled(true);
	tap({100, 100});
	button.setEnabled(false);
	tap({100, 100});
	// Null didn't take the handler away, since taps still count after it. Two of the three taps
	// do, and the string holds their number only, not which one was ignored.
	EXPECT_EQ(events, "cc");
}

TEST_F(ButtonTest, HidingTheSelectedTabSelectsAnother)
{
	std::vector<MenuItem *> items;
	std::vector<Node *> views;
	for(int i = 0; i < 3; i++) {
		items.push_back(&stage().addNew<MenuItem>());
		items[i]->setSize({80, 40});
		items[i]->setPosition(100 + 100 * i, 100);
		views.push_back(&stage().addNew<Node>());
	}
	const auto recordTabs = [&](int newTab, int oldTab) {
		events += std::to_string(oldTab) + std::to_string(newTab) + ' ';
	};
	Tab tab({.items = items, .views = views, .clickHandler = recordTabs});

	tap({300, 100});
	tap({300, 100});
	// Tabs are numbered from 1, and an entry is the old tab followed by the new one. Creating the
	// tabs reports "11", the first tap "13", and the tap on the selected tab "33".
	EXPECT_EQ(events, "11 13 33 ");
	EXPECT_FALSE(views[0]->visible());
	EXPECT_TRUE(views[2]->visible());

	tab.set_tab_visible(3, false);
	EXPECT_EQ(tab.get_cur_tab(), 1);
	tab.set_tab_visible(1, false);
	EXPECT_EQ(tab.get_cur_tab(), 2);
	EXPECT_EQ(items[1]->position().x, 100);
	tab.set_tab_visible(3, true);
	EXPECT_EQ(items[2]->position().x, 200);

	tab.set_cur_tab(4);
	stage().removeChildren(); // the tabs outlive their nodes
	tick();
	// With the nodes gone, hiding the selected tab no longer selects another.
	tab.set_tab_visible(2, false);
	EXPECT_EQ(tab.get_cur_tab(), 2);
}
