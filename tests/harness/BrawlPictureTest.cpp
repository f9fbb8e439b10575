#include "GameTest.h"
#include "engine/Input.h"

class BrawlPictureTest : public GamePictureTest {
protected:
	BrawlPictureTest() : GamePictureTest({{"testScene", "brawl"}}) {}
};

TEST_F(BrawlPictureTest, AHeroWithStickAndButtons)
{
	tap("btnAutoBattle");
	tick(9.3);
	tap("btnCancelAutoBattle");
	the<Input>().touchBegan(1, {140, 110});
	the<Input>().padDown("buttonB");
	tick(0.4);
	picture("brawl");
}
