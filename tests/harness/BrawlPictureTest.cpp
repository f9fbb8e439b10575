#include "GameTest.h"
#include "engine/Input.h"

class BrawlPictureTest : public GamePictureTest {
protected:
	BrawlPictureTest() : GamePictureTest({{"testScene", "brawl"}}) {}
};

TEST_F(BrawlPictureTest, AHeroWithStickAndButtons)
{
	tick(3);
	the<Input>().padDown("buttonA");
	tick(0.1);
	the<Input>().padUp("buttonA");
	the<Input>().touchBegan(1, {140, 110});
	tick(2);
	picture("brawl");
}
