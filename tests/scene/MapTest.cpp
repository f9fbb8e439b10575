/*
 * Checks how a tile map fills the scene: areas, monster waves, obstacles that block the way,
 * followers, and maps that are missing or have no areas. The tests write tiny map and monster
 * files, load them, let the hero join and then move on through map.waves and goNextArea, reading
 * back what the scene holds. The map, the scene and the tables are shared objects reached through
 * the<>, so a table is loaded again after its file changes. The last test turns to the shipped
 * maps and looks up their ids in the shipped tables.
 */
#include "battle/FightTest.h"
#include "battle/fighter/Acts.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/NpcCfg.h"
#include "config/tables/PortalCfg.h"
#include "config/tables/ResCfg.h"
#include "config/tables/SceneCfg.h"
#include "core/Format.h"
#include "core/Texts.h"
#include "engine/Files.h"
#include "scene/actors/Allies.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/map/MapLayer.h"

namespace {
// The game's own scene without a window, on a map with two areas, each 1000 units wide.
class MapTest : public FightTest {
protected:
	// Monster 2 is the obstacle. Its hit range of 40 is centred on its position, so at x=400 it
	// occupies 380 to 420, which the expected sub-areas below rely on.
	MapTest()
	{
		files.write("ini/monster.ini",
					"[1]\nname=贼\nmonster_type=1\nres_id=1\nhp=10\n"
					"[2]\nname=拒马\nmonster_type=4\nres_id=1\nhp=10\nbe_atk_range_x=40\nbe_atk_range_y=60\n");
		the<MonsterCfg>().load();
	}

	// The map file counts y downwards, the scene upwards. With a map height of 4 * 160 = 640,
	// y=540 becomes 100 in the scene.
	static std::string monsterObject(int id, int x, const std::string &properties = {})
	{
		return "<object name=\"" + std::to_string(id) + "\" x=\"" + std::to_string(x) + "\" y=\"540\"><properties>" +
			   properties + "</properties></object>";
	}
	static std::string property(const std::string &name, const std::string &value)
	{
		return "<property name=\"" + name + "\" value=\"" + value + "\"/>";
	}

	// Area b comes first in the file although it lies to the right; the hero at x=100 still starts
	// in a, which gets the properties in firstArea. In the scene both areas begin at y = 640 - 490
	// - 130 = 20.
	int enterMap(const std::string &monsters, const std::string &firstArea = {}, float heroX = 100)
	{
		files.write("map/7.tmx",
					"<map width=\"5\" height=\"4\" tilewidth=\"480\" tileheight=\"160\"><objectgroup name=\"area\">"
					"<object name=\"b\" x=\"1000\" y=\"490\" width=\"1000\" height=\"130\"/>"
					"<object name=\"a\" x=\"0\" y=\"490\" width=\"1000\" height=\"130\"><properties>" +
						firstArea + "</properties></object></objectgroup><objectgroup name=\"monster\">" + monsters +
						"</objectgroup></map>");
		EXPECT_TRUE(map.changeTiledMap(7));
		hero = std::make_shared<MainRole>(BODY);
		hero->attr = plainAttributes();
		hero->setPosition(heroX, 100);
		game.objJoinScene(hero);
		return map.mainRoleIn(*hero);
	}
	std::vector<Obj *> monsters() { return game.findObjsByType(ObjType::eMonster); }

	// MonsterCfg must already hold the shipped table. These objects are checked against the width
	// of the road map alone, as no areas are read here.
	void checkRoadObjects(int id)
	{
		const auto roadMap = the<TileMaps>().load("map/" + std::to_string(id) + ".tmx");
		ASSERT_TRUE(roadMap) << id;
		EXPECT_FALSE(roadMap->groups.empty());
		for(auto &group : roadMap->groups)
			for(auto &object : group.objects) {
				EXPECT_TRUE(the<MonsterCfg>().get(std::atoi(object.name.c_str()))) << group.name << " " << object.name;
				EXPECT_LT(object.at.x, roadMap->size().width);
			}
	}

	Scene &game = the<Scene>();
	MapLayer &map = the<MapLayer>();
	std::shared_ptr<MainRole> hero;
};
}

TEST_F(MapTest, MonsterWavesComeInOrderAndEmptyOnesAreSkipped)
{
	const auto wave = [](int number) { return property("inWave", std::to_string(number)); };
	// Objects with inWave=0 and those without inWave appear at once, so the monsters at 500 and
	// 600 are there after entering.
	enterMap(monsterObject(1, 500) + monsterObject(1, 600, wave(0)) + monsterObject(1, 700, wave(3)) +
				 monsterObject(1, 800, wave(4)) + monsterObject(9, 500) + monsterObject(1, 1500),
			 property("waves", "3"));
	ASSERT_EQ(monsters().size(), 2u); // 4 is no wave here, 9 no monster, and the last stands in the other area
	EXPECT_EQ(monsters()[0]->position(), (Vec2{500, 100}));
	EXPECT_EQ(map.getCurAreaIndex(), 1);

	EXPECT_TRUE(map.waves.moreWavesInCurArea());
	// Waves 1 and 2 have no monsters here, so this goes straight to wave 3. It doesn't wait for
	// earlier monsters to die: those two and the one at 700 make three.
	EXPECT_TRUE(map.waves.checkNextWaveInCurArea());
	EXPECT_EQ(map.waves.get_cur_monster_wave(), 3);
	ASSERT_EQ(monsters().size(), 3u);
	EXPECT_FALSE(map.waves.checkNextWaveInCurArea());

	// 0 reports a move to the next area, where the monster at 1500 joins as the fourth; -1 means
	// there is no further area, and the index stays.
	EXPECT_EQ(map.goNextArea(), 0);
	EXPECT_EQ(monsters().size(), 4u);
	EXPECT_EQ(map.getCurAreaIndex(), 2);
	EXPECT_EQ(map.goNextArea(), -1);
	EXPECT_EQ(map.getCurAreaIndex(), 2);
}

TEST_F(MapTest, ObstacleBlocksTheWayUntilItIsDestroyed)
{
	const std::string blocking = property("isBlocking", "true");
	// The obstacle at 800 is in the scene from the start despite inWave=9, so the bandit at 600
	// stands between two obstacles.
	enterMap(monsterObject(2, 400, blocking) + monsterObject(2, 800, blocking + property("inWave", "9")) +
			 monsterObject(1, 600) + monsterObject(2, 1500, blocking));
	map.readyAll();

	ASSERT_EQ(monsters().size(), 3u);
	// The hero's stretch ends at 400 - 40 / 2 = 380. The bandit's runs from 420 to 800 - 20 = 780
	// and is thus 360 wide.
	EXPECT_EQ(hero->subArea, (Rect{0, 20, 380, 130}));
	Obj *bandit = monsters()[2];
	EXPECT_EQ(bandit->subArea, (Rect{420, 20, 360, 130}));

	hero->setPosition(390, 100);
	// 390 lies beyond the limit of 380, so keepInside moves the hero back and reports this with
	// true.
	EXPECT_TRUE(game.areas.keepInside(*hero));
	EXPECT_LE(hero->position().x, 380);

	Obj *barrier = monsters()[0]; // an attack can't push the obstacle away
	barrier->beatBack(*hero, {300, 0}, 0.1);
	barrier->step(0.2);
	EXPECT_FALSE(barrier->floatFly({.riseSeconds = 0.1, .height = 50, .horizontalDistance = 300}));
	EXPECT_EQ(barrier->position().x, 400);

	map.waves.checkAndRemoveBlockingMon(*monsters()[0]);
	EXPECT_EQ(hero->subArea, (Rect{0, 20, 780, 130}));
	EXPECT_EQ(bandit->subArea, hero->subArea);

	map.goNextArea(); // the obstacle that remains in the previous area blocks nobody
	hero->setPosition(1200, 100);
	// The hero must have moved before the sub-areas are worked out again. Here the obstacle at
	// 1500 leaves him 1000 to 1480.
	map.waves.updateNonMonObjsSubAreas();
	EXPECT_EQ(hero->subArea, (Rect{1000, 20, 480, 130}));
	map.waves.checkAndRemoveBlockingMon(*monsters().back());
	// With no obstacle left in this area there is no sub-area at all, rather than one as wide as
	// the area.
	EXPECT_EQ(hero->subArea, std::nullopt);
}

TEST_F(MapTest, FollowerCanWalkAfterChangingMapsDuringAnAttack)
{
	enterMap(monsterObject(1, 300));
	const auto ally = createAssistNPC({200, 100}, 1, {.joins = true});
	hero->followers->addFollower(*ally);
	// The ally leaves the scene in the middle of this move. If the skill state survived the
	// change, he couldn't walk afterwards.
	ally->launchSkillMove(makeSkillMove({}));
	game.objLeaveScene(*ally);
	map.mainRoleIn(*hero);
	EXPECT_EQ(ally->scene(), &game);
	EXPECT_TRUE(ally->canChangeToState(ObjState::eWALK));

	ally->attr.hp = 0;
	game.objLeaveScene(*ally);
	map.mainRoleIn(*hero);
	EXPECT_FALSE(ally->scene()); // the dead stay behind
}

TEST_F(MapTest, MissingMapFileOrAreasDoNotStopTheGame)
{
	files.write("map/8.tmx", "<map width=\"5\" height=\"4\" tilewidth=\"480\" tileheight=\"160\"/>");
	EXPECT_FALSE(map.changeTiledMap(99));
	ASSERT_TRUE(map.changeTiledMap(8));
	hero = std::make_shared<MainRole>(BODY);
	game.objJoinScene(hero);
	EXPECT_EQ(map.mainRoleIn(*hero), 0);
	// A map without areas counts as one area of its full size: 5 * 480 = 2400 by 4 * 160 = 640.
	EXPECT_EQ(game.areas.current, (Rect{0, 0, 2400, 640}));
	EXPECT_EQ(map.goNextArea(), -1);

	EXPECT_FALSE(map.changeTiledMap(99));
	EXPECT_EQ(map.mainRoleIn(*hero), 0);
	hero->setPosition(500, 100);
	EXPECT_FALSE(game.areas.keepInside(*hero));
}

// The alert before a boss has the form "picture,music,sound".
static void checkBossAlert(const std::string &alert)
{
	const auto parts = split(alert, ",");
	// A failed ASSERT returns from this helper, so the lines below don't read parts that aren't
	// there.
	ASSERT_EQ(parts.size(), 3) << alert;
	EXPECT_TRUE(the<ResCfg>().get(std::atoi(parts[0].c_str()))) << alert;
	EXPECT_TRUE(the<Files>().has("sound/scene/" + parts[1] + ".mp3")) << alert;
	EXPECT_TRUE(the<Files>().has("sound/scene/" + parts[2] + ".wav")) << alert;
}

TEST_F(MapTest, ObjectsOnShippedMapsAreKnownAndWithinAnArea)
{
	// The constructor loaded the two test monsters, so MonsterCfg is read again once the search
	// path leads to the shipped files.
	the<Files>().setSearchPaths({SOURCE_ROOT "/res/"});
	the<ResCfg>().load();
	the<MonsterCfg>().load();
	the<SceneCfg>().load();
	the<NpcCfg>().load();
	the<PortalCfg>().load();
	ASSERT_FALSE(the<SceneCfg>().all().empty());

	for(auto &[id, scene] : the<SceneCfg>().all()) {
		const auto tiles = the<TileMaps>().load("map/" + std::to_string(id) + ".tmx");
		if(!tiles) {
			// A scene without a map is reported and the others are still checked, whereas a failed
			// ASSERT in this loop ends the test.
			ADD_FAILURE() << "scene " << id << " has no map";
			continue;
		}
		SCOPED_TRACE(id);
		Areas areas;
		areas.read(*tiles);
		ASSERT_FALSE(areas.all().empty());
		EXPECT_TRUE(areas.findAt({float(scene.bornX), float(scene.bornY)}));

		// Neighbouring areas must touch exactly: a gap would be ground that belongs to no area, an
		// overlap ground that belongs to two.
		for(size_t i = 1; i < areas.all().size(); i++)
			EXPECT_EQ(areas.all()[i].bounds.x, areas.all()[i - 1].bounds.right());

		// A missing group is fine. Otherwise an object's name is its id in the table that isKnown
		// consults, and its place must lie in some area.
		const auto checkObjects = [&](const char *groupName, auto isKnown) {
			const auto *group = tiles->findGroup(groupName);
			if(!group)
				return;
			for(auto &object : group->objects) {
				EXPECT_TRUE(isKnown(object, std::atoi(object.name.c_str()))) << groupName << " " << object.name;
				EXPECT_TRUE(areas.findAt(object.at)) << groupName << " " << object.name;
			}
		};
		checkObjects("monster", [](auto &, int id) { return the<MonsterCfg>().get(id) != nullptr; });
		checkObjects("portal", [](auto &, int id) { return the<PortalCfg>().get(id) != nullptr; });
		checkObjects("npc", [](auto &object, int id) {
			// A nonzero npcType means that the id belongs to the monster table.
			const bool isMonster = object.numberProperty("npcType") != 0;
			return isMonster ? the<MonsterCfg>().get(id) != nullptr : the<NpcCfg>().get(id) != nullptr;
		});

		for(auto &area : areas.all()) {
			if(area.loopMap)
				checkRoadObjects(area.loopMap);
			if(!area.bossAlert.empty())
				checkBossAlert(area.bossAlert);
		}
	}
}
