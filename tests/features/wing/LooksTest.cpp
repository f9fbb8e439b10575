#include "GameTest.h"
#include "engine/Armature.h"
#include "features/role/RoleController.h"
#include "features/wing/WingController.h"
#include "gameserver/Looks.h"
#include "gameserver/Town.h"
#include "net/messages/pt_15.h"
#include "net/messages/pt_28.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/actors/MainRole.h"

namespace {
constexpr int WING = 47, GLOW = 50;
constexpr const char *BACK = "chibang_duiwei", *HAND = "wuqi_effect";

// What hangs on a bone, by its resource; empty for nothing.
std::string on(const Role &who, const char *bone)
{
	const Armature *figure = who.getArmature();
	const auto *worn = figure ? dynamic_cast<Armature *>(figure->display(bone)) : nullptr;
	return worn ? worn->armatureName().substr(worn->armatureName().rfind('/') + 1) : "";
}

class LooksTest : public GameTest {
protected:
	LooksTest()
	{
		other = server().makeRole("friend", "友人", Career::eFefan, GenderType::Male);
		other->scene = TOWN;
		enterGame();
		hero = server().player("灯影");
	}
	Role *friendsFigure() { return dynamic_cast<Role *>(the<Scene>().findObj(other->id)); }
	Role &heroFigure() { return *the<Game>().getMainRole(); }
	void wears(const std::shared_ptr<Player> &who, int wing)
	{
		showLook<SCMD28004>(*who, WING, &DATA_GEN_ATTR::wing_id, wing);
	}

	std::shared_ptr<Player> other, hero;
};
}

TEST_F(LooksTest, WhatIsPutOnShowsOnEverybodyTheLastOneOnly)
{
	ASSERT_TRUE(friendsFigure());
	for(auto &who : {other, hero}) {
		Role &figure = who == hero ? heroFigure() : *friendsFigure();
		wears(who, 1);
		wears(who, 2); // before the first has loaded
		EXPECT_TRUE(wait([&] { return on(figure, BACK) == "7102"; }));
		wears(who, 1);
		wears(who, 0);
		tick(2);
		EXPECT_EQ(on(figure, BACK), "");
	}
	showLook<SCMD15073>(*other, GLOW, &DATA_GEN_ATTR::shining_weapon, 7301);
	EXPECT_TRUE(wait([&] { return on(*friendsFigure(), HAND) == "37301"; }));
	showLook<SCMD15073>(*other, GLOW, &DATA_GEN_ATTR::shining_weapon, 0);
	tick(0.2);
	EXPECT_EQ(on(*friendsFigure(), HAND), "");
}

TEST_F(LooksTest, WhatChangesWhileASceneIsMadeReadyShowsInIt)
{
	the<Event>().Trigger(ON_ENTER_SCENE_PREPARE, TOWN.value());
	wears(other, 2);
	tick(2);
	EXPECT_EQ(on(*friendsFigure(), BACK), "");
	the<Event>().Trigger(ON_ENTER_SCENE, TOWN.value());
	EXPECT_TRUE(wait([&] { return on(*friendsFigure(), BACK) == "7102"; }));
}
