/*
 * Lets a fight run by itself for a while, then takes a picture with the controls in use.
 */
#include "GameTest.h"
#include "engine/Input.h"
#include "hud/HudTimers.h"
#include "hud/PassCondition.h"

class BrawlPictureTest : public GamePictureTest {
protected:
	BrawlPictureTest() : GamePictureTest({{"testScene", "brawl"}}) {}
};

TEST_F(BrawlPictureTest, ShowsAFightWithJoystickAndButtons)
{
	findVisibleNode("nodeTopCenter")->add(PassCondition::createTimeLimit(90, TimerType::eDungeon));
	the<HudTimers>().createTimer(TimerType::eDungeon, 76.4, {});
	tap("btnAutoBattle");
	tick(9.3);
	tap("btnCancelAutoBattle");
	// Neither the finger nor the button is released, so both are still held when the picture is
	// taken.
	the<Input>().touchBegan(1, {140, 110});
	the<Input>().padDown("buttonB");
	tick(0.4);
	savePicture("brawl");
}
