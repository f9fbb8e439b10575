/*
 * Plays the opening for two heroes, takes pictures of it, and checks that it ends by itself,
 * leaves its parent and puts the time scale back to 1. A last part removes the layer in mid-leap
 * instead.
 */
#include "GameTest.h"
#include "engine/Theatre.h"
#include "features/story/MDNewOpenLayer.h"

class OpeningPictureTest : public GamePictureTest {};

// The opening shows figure 1 on deck, but not figure 3. With both it must end and restore the normal speed of time.
TEST_F(OpeningPictureTest, OpeningEndsAndRestoresTheNormalSpeed)
{
	enterGame();
	for(int hero : {1, 3}) {
		bool over = false;
		const auto layer = MDNewOpenLayer::create(hero, [&] { over = true; });
		the<Theatre>().stage()->add(layer, 9999);
		for(const char *when : {"crossing", "fire"}) {
			tick(5);
			savePicture(std::string("opening_") + when + "_" + std::to_string(hero));
		}

		// The wait stands first, so hero 3 runs through it too, but its result counts only for
		// hero 1.
		ASSERT_TRUE(wait([] { return the<Theatre>().timeScale() < 1; }, 5) || hero != 1);
		if(hero == 1)
			savePicture("opening_leap");
		EXPECT_TRUE(wait([&] { return over; }, 5)) << hero;
		EXPECT_EQ(the<Theatre>().timeScale(), 1);
		EXPECT_FALSE(layer->parent());
	}

	auto layer = MDNewOpenLayer::create(1, {});
	the<Theatre>().stage()->add(layer);
	ASSERT_TRUE(wait([] { return the<Theatre>().timeScale() < 1; }, 16));
	layer->remove();
	// Gives up the test's own reference too, so that it can't keep the removed layer alive.
	layer = nullptr;
	tick();
	EXPECT_EQ(the<Theatre>().timeScale(), 1) << "removing the opening during the leap restores the speed";
}
