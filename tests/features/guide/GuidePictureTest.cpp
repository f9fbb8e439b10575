/*
 * Takes pictures of guides in two window sizes, and checks that their texts stay inside the window
 * and off the highlighted control. The tests bring a guide to the wanted step with
 * advanceToStep(), then let checkAndPicture() wait for the finger, save the picture and compare
 * the areas. Further tests cover a screen that loads slowly and the display of new equipment and
 * skills.
 */
#include "WindowPictureTest.h"
#include "config/GameCfg.h"
#include "engine/Theatre.h"
#include "features/GrownTest.h"
#include "features/equip/EquipController.h"
#include "features/guide/GuideManager.h"
#include "features/guide/GuideSight.h"

namespace {
using enum GuideId::Value;

class GuidePictureTest : public Grown<WindowPictureTest> {
protected:
	GuidePictureTest() { the<GameCfg>().tutorial = true; }

	// Takes a picture, and checks that the guide's text is inside the window and doesn't cover the control that the
	// finger points at.
	void checkAndPicture(const std::string &name, bool hasText = true)
	{
		auto &guides = the<GuideManager>();
		// A width of 0 means that the finger points at nothing yet.
		ASSERT_TRUE(wait([&] { return guides.getHighlightedArea().width > 0; })) << name;
		tick(0.7);
		savePictureWithWidth("guide_" + name);
		if(!hasText)
			return;
		const Node *words = the<Theatre>().stage()->find("guideWords");
		ASSERT_TRUE(words) << name;
		const Rect at = getControlArea(*words);
		const Size window = the<Theatre>().visibleSize();
		EXPECT_TRUE(at.x >= 0 && at.y >= 0 && at.right() <= window.width && at.top() <= window.height) << name;
		EXPECT_FALSE(at.intersects(guides.getHighlightedArea())) << name;
	}
	// Starts the guide anew and taps its targets until the step is reached, with at most nine
	// taps.
	void advanceToStep(int guide, int step)
	{
		auto &guides = the<GuideManager>();
		guides.close_cur_guide();
		guides.showGuide(guide);
		for(int taps = 0; taps < 9 && guides.getCurGuideInfo().step < step; taps++) {
			ASSERT_TRUE(
				wait([&] { return guides.getCurGuideInfo().step == step || guides.getHighlightedArea().width > 0; }));
			// The step may have been reached during the wait, without a tap. Another tap would
			// then lead past it.
			if(guides.getCurGuideInfo().step < step)
				tap(guides.getHighlightedArea().middle());
		}
	}
};
INSTANTIATE_TEST_SUITE_P(Windows, GuidePictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
}

TEST_P(GuidePictureTest, TextsDoNotCoverWhatTheFingerPointsAt)
{
	the<GuideManager>().onArrivedInTown();
	checkAndPicture("keeper");
	advanceToStep(GUIDE_EXP_DUNGEON, 1);
	checkAndPicture("keeper_left");
	advanceToStep(GUIDE_SKILL, 4);
	checkAndPicture("box");
	advanceToStep(GUIDE_SKILL, 5);
	checkAndPicture("box_at_edge");
	the<GuideManager>().close_cur_guide();
	enterBarrier(41000201);
	the<GuideManager>().close_cur_guide();
	the<GuideManager>().showGuide(GUIDE_MOVE_AND_ATTACK);
	checkAndPicture("stick");
	the<GuideManager>().finishStep(GUIDE_MOVE_AND_ATTACK, 1);
	checkAndPicture("attack");
}

// Until then, all of the screen's controls are in the middle of the window, too small to be seen.
TEST_P(GuidePictureTest, FingerWaitsUntilTheScreenHasLoaded)
{
	advanceToStep(GUIDE_SKILL, 2);
	const auto area = [] { return the<GuideManager>().getHighlightedArea(); };
	ASSERT_TRUE(wait([&] { return area().width > 0; }));
	// Keeps the next screen from loading until read() is called, so the finger has to stay away in
	// the meantime.
	SlowDisk disk;
	tap(area().middle());
	tick(0.1);
	EXPECT_FALSE(wait([&] { return area().width > 0; }, 1));

	disk.read();
	ASSERT_TRUE(wait([&] { return area().width > 0; }));
	// A control that is still too small to be seen would fail here.
	EXPECT_GT(area().width, 40);
}

TEST_P(GuidePictureTest, NewEquipmentAndSkillsAreShown)
{
	putIntoBag(player(), 81310404, 1);
	ASSERT_TRUE(wait([] { return the<GuideManager>().getCurGuideInfo().guide == GUIDE_GET_EQUIP; }));
	tick(1.5);
	putIntoBag(player(), 81500101, 1); // Shoes arrive before the player has looked at the coat.
	tick(1.5);
	savePictureWithWidth("guide_new_equip");

	// One tap has to put on both the coat and the shoes.
	tap(Vec2{400, 300});
	tick(1);
	for(int cell : {EquipSubtype::eCloth, EquipSubtype::eShoes})
		EXPECT_TRUE(the<EquipController>().get_load_equip_by_cell(cell)) << cell;

	enterBarrier(41000201);
	the<GuideManager>().close_cur_guide();
	the<GuideManager>().showGuide(GUIDE_SKILL_ATTACK);
	for(int frame = 1; frame <= 4; frame++) {
		tick(0.5);
		savePictureWithWidth("guide_skills_fly_" + std::to_string(frame));
	}
	checkAndPicture("skill", false);
}
