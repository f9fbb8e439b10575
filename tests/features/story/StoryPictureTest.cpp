/*
 * Plays the story of a map and takes pictures of its text and dialogs, moving on with taps in the
 * middle of the screen. The constructor sets name, career and gender before it creates the main
 * role, and changes the map before it adds the scene's elements.
 */
#include "GameTest.h"
#include "engine/Theatre.h"
#include "features/role/RoleController.h"
#include "features/story/StoryMgr.h"
#include "scene/Game.h"
#include "scene/map/MapLayer.h"

class StoryPictureTest : public GamePictureTest {
protected:
	StoryPictureTest()
	{
		enterGame();
		auto &role = the<RoleController>().getRoleInfo();
		role.name = "灯影";
		role.career = Career::eSpear;
		role.gender = GenderType::Male;
		the<Game>().start(*the<Theatre>().stage());
		the<Game>().createMainRole();
		the<MapLayer>().changeTiledMap(41000200);
		the<MapLayer>().addSceneElement();
	}

	void tapToContinue() { tap(Vec2{568, 320}); }
};

TEST_F(StoryPictureTest, ScreenTextAndDialogs)
{
	the<StoryMgr>().playStory(41000200, {}, [] {});
	tick(2.5);
	savePicture("story_text");

	tapToContinue();
	tapToContinue();
	tick(1.6);
	savePicture("story_hero");

	tapToContinue();
	tapToContinue();
	tick(1.6);
	savePicture("story_bandits");
}
