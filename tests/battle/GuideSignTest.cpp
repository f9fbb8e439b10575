/*
 * Checks that guide signs over fighters wait for their turn, whichever fighter asks first, and
 * don't return once completed.
 */
#include "battle/show/GuideSign.h"
#include "battle/FightTest.h"
#include "battle/show/AtkGuide.h"
#include "config/Registry.h"

class GuideSignTest : public FightTest {
protected:
	GuideSignTest()
	{
		addFigureResource(ARROW, {{"right", 0}});
		files.write("ini/registry.ini", "[atkGuideConf.1]\ntype=3\nvalue={0,205,1,\"A\"}\n"
										"[atkGuideConf.2]\ntype=3\nvalue={1,205,2,\"B\"}\n");
		the<Registry>().load();
	}
	static const AtkGuide *guideSignOver(Obj &fighter)
	{
		const auto shown = fighter.sayNode().getExtraChildren();
		return shown.empty() ? nullptr : dynamic_cast<AtkGuide *>(shown.front());
	}
	static constexpr int ARROW = 205;
};

TEST_F(GuideSignTest, GuidesAreShownOnceAndInOrder)
{
	auto &first = addFighter(ObjType::eMonster, {100, 0}), &second = addFighter(ObjType::eMonster, {200, 0});
	// Guide 2 is requested first but stays hidden until guide 1 has been completed on the other
	// fighter.
	second.attachedData<GuideSign>().addAtkGuide(second, 2);
	EXPECT_FALSE(guideSignOver(second));
	first.attachedData<GuideSign>().addAtkGuide(first, 1);
	ASSERT_TRUE(guideSignOver(first));
	EXPECT_EQ(guideSignOver(first)->position(), (Vec2{0, 100}));
	first.attachedData<GuideSign>().completeGuide();
	EXPECT_FALSE(guideSignOver(first));
	ASSERT_TRUE(guideSignOver(second));
	// The figure is 100 high and 60 wide, so this is the middle of its left edge, while guide 1
	// sat at the top.
	EXPECT_EQ(guideSignOver(second)->position(), (Vec2{-30, 50}));
	first.attachedData<GuideSign>().addAtkGuide(first, 1);
	EXPECT_FALSE(guideSignOver(first));
}
