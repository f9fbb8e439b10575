/*
 * Pictures the town, then a barrier shortly after entering it.
 */
#include "GameTest.h"

TEST_F(GamePictureTest, TheTownAndTheFirstBarrier)
{
	enterGame();
	picture("town");
	enterBarrier(41000201);
	tick(2);
	picture("barrier");
}
