/*
 * Saves one picture of the town and one of a battle.
 */
#include "GameTest.h"

TEST_F(GamePictureTest, TownAndBattle)
{
	enterGame();
	tick(1);
	savePicture("scene_town");
	enterBarrier(41000201);
	tick(1);
	savePicture("scene_battle");
}
