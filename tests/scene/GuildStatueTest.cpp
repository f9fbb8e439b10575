/*
 * Checks that the guild statue in town becomes visible after the server names the guild that holds
 * the capital, and saves a picture of it.
 */
#include "scene/actors/GuildStatue.h"
#include "GameTest.h"
#include "net/messages/pt_40.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "scene/map/MapView.h"

class GuildStatuePictureTest : public GamePictureTest {};

TEST_F(GuildStatuePictureTest, StandsInTownForTheGuildThatHoldsTheCapital)
{
	enterGame();
	const auto statues = the<Scene>().findObjsByType(ObjType::eGuildBattleStatue);
	ASSERT_EQ(statues.size(), 1u);
	Obj &statue = *statues[0];
	// Two guilds are sent in a row, so the second must replace the first; leftovers would raise
	// the child count above 2.
	for(const char *guild : {"听风阁", "长明会"})
		server().onlinePlayers()[0]->push(
			GuildBattleState{.top_city_owner_career_gender = 12, .top_city_owner_guild_name = guild});
	tick(0.2);
	EXPECT_TRUE(statue.visible());
	the<Game>().getMainRole()->setPosition(statue.position() + Vec2{-160, -20});
	the<MapView>().jumpCameraToHero();
	tick(0.2);
	savePicture("statue");
	EXPECT_EQ(statue.children().size(), 2u); // the latest picture and the name
}
