/*
 * Checks that marks on the mini map follow their object, keep a fixed coordinate if asked to, and
 * disappear with the object. Marks are tied to the hero by instance id, and updateDisplay()
 * applies his changes.
 */
#include "hud/MiniMap.h"
#include "battle/FightTest.h"

class MiniMapTest : public FightTest {
protected:
	static std::shared_ptr<Node> makeNode(Size size)
	{
		auto node = std::make_shared<Node>();
		node->setSize(size);
		node->setAnchor({0.5f, 0.5f});
		return node;
	}
};

TEST_F(MiniMapTest, MarksFollowTheirObjectsAndStayInsideTheMap)
{
	MiniMap map(makeNode({240, 32}), {4800, 640});
	const auto hero = std::make_shared<Obj>(BODY, ObjType::eRole);
	hero->setPosition(2400, 320);
	the<Scene>().objJoinScene(hero);
	const auto mark = [&](auto... held) {
		auto node = makeNode({16, 16});
		if constexpr(sizeof...(held) > 0)
			map.addLegendWithSpecificLocation(node, hero->getInstID(), held...);
		else
			map.addLegend(node, hero->getInstID());
		return node;
	};
	const auto free = mark(), fixed = mark(MiniMap::SPECIFIC_LOCATION, Vec2{30, 5}), row = mark(MiniMap::CENTER_Y),
			   column = mark(MiniMap::CENTER_X);
	// The map is 4800 / 240 = 20 times smaller than the scene, so 2400, 320 becomes 120, 16.
	EXPECT_EQ(free->position(), Vec2(120, 16));
	hero->setPosition(0, 0);
	map.updateDisplay();
	// Marks are 16 wide and anchored at their middle, hence 8 at the edge.
	EXPECT_EQ(free->position(), Vec2(8, 8)); // the mark isn't cut off at the edge
	EXPECT_EQ(fixed->position(), Vec2(30, 5));
	EXPECT_EQ(row->position(), Vec2(8, 16));
	EXPECT_EQ(column->position(), Vec2(120, 8));
	the<Scene>().objLeaveScene(*hero);
	map.updateDisplay();
	EXPECT_EQ(map.children().size(), 1u); // only the picture of the map is left
}
