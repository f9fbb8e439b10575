#include "GameTest.h"

// What the player sees of a town and of a barrier, from the way in to the fight.
TEST_F(GamePictureTest, TownAndBattle)
{
	enterGame();
	tick(1);
	picture("scene_town");
	enterBarrier(41000201);
	tick(1);
	picture("scene_battle");
}
