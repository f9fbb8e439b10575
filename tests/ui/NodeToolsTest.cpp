/*
 * Checks hit testing and world rectangles of nodes that are scaled, mirrored or hidden through
 * their parent.
 */
#include "ui/NodeTools.h"
#include "ui/WidgetTest.h"

using NodeTools = WidgetTest;

TEST_F(NodeTools, TouchHitsOnlyVisibleNodes)
{
	auto &parent = stage().addNew<Node>();
	parent.setPosition(100, 100);
	parent.setScale(2);
	auto &node = parent.addNew<Node>();
	node.setSize({20, 10});
	node.setScale(-2, 2);
	node.setPosition(50, 50);
	// Points are in the parent's coordinates: 20 x 10 scaled by 2 spans x 30 to 70 and y 40 to 60,
	// edges included, mirrored or not.
	for(auto [point, hit] : {std::pair{Vec2{30, 40}, true}, {Vec2{70, 60}, true}, {Vec2{71, 50}, false}})
		EXPECT_EQ(containTouchPoint(node, point), hit) << point.x;
	parent.setVisible(false);
	EXPECT_FALSE(containTouchPoint(node, {50, 50}));
	node.setScale(2, 2);
	// Both scales count here: 100 + 2 * 50 = 200 and 20 * 2 * 2 = 80.
	EXPECT_EQ(getNodeWorldSpaceRect(node), (Rect{200, 200, 80, 40}));
}
