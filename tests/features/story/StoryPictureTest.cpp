#include "GameTest.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "features/role/RoleController.h"
#include "features/story/StoryMgr.h"
#include "scene/Game.h"
#include "scene/Scene.h"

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
		the<Scene>().areas.current = Rect{0, 60, 1600, 160};
	}

	void backdrop(const std::string &place)
	{
		int depth = LayerOrder::eBackgroundLayer;
		for(const char *layer : {"sky", "far", "mid", "near"}) {
			Node &into = *the<Game>().layer(++depth);
			into.removeAll();
			into.make<Sprite>("map/" + place + "_" + layer + ".png").setAnchor({0, 0});
		}
	}

	void next() { tap(Vec2{568, 320}); }
};

TEST_F(StoryPictureTest, TheOpeningOnTheRiver)
{
	backdrop("ferry");
	the<StoryMgr>().playStory(41000200, {}, [] {});
	tick(2.5);
	picture("story_text");
	next();
	next();
	tick(1.6);
	picture("story_hero");
	next();
	next();
	tick(1.6);
	picture("story_bandits");
}
