#include "battle/FightTest.h"
#include "battle/fighter/Acts.h"
#include "config/tables/MonsterCfg.h"
#include "core/Log.h"
#include "scene/actors/Monster.h"
#include "scene/actors/LoopProp.h"
#include "scene/brains/Brain.h"
#include "scene/map/LoopMapLayer.h"
#include "scene/map/MapLayer.h"

namespace {
constexpr float LAP = 1920; // width of the map that repeats; the screen shows 960

std::string mapObject(const char *name, int x, const std::string &content = {})
{
	return "<object name=\"" + std::string(name) + "\" x=\"" + std::to_string(x) + "\" y=\"540\">" + content +
		   "</object>";
}

std::string objectGroup(const std::string &name, const std::string &objects)
{
	return "<objectgroup name=\"" + name + "\">" + objects + "</objectgroup>";
}

// A road that repeats a map, lap after lap. The scene's own map is only one screen wide, so the first lap begins at
// once.
class LoopTest : public FightTest {
protected:
	LoopTest()
	{
		files.write("ini/monster.ini",
					"[1]\nname=贼\nmonster_type=1\nres_id=1\nhp=10\n[2]\nname=灯油\nmonster_type=4\nres_id=1\n");
		the<MonsterCfg>().load();
	}

	LoopMapLayer &loadRoad(const std::string &laps, const std::string &properties, const std::string &extraGroups = {})
	{
		const std::string head = "<map height=\"4\" tilewidth=\"480\" tileheight=\"160\" width=";
		files.write("map/9.tmx", head + "\"4\">" + laps + "</map>");
		files.write(
			"map/7.tmx",
			head + "\"2\">" +
				objectGroup("area", "<object name=\"9\" x=\"0\" y=\"490\" width=\"960\" height=\"130\"><properties>" +
										properties + "</properties></object>") +
				extraGroups + "</map>");
		EXPECT_TRUE(map.changeTiledMap(7));
		layer = map.loops.getLoopMapLayer(9);
		layer->initPosition();
		return *layer;
	}
	static std::string property(const std::string &name, int value)
	{
		return "<property name=\"" + name + "\" value=\"" + std::to_string(value) + "\"/>";
	}
	// The number of props that appear in each of the next laps. A prop appears half a lap early, so only those in the
	// second half of the map count for their own lap.
	std::vector<int> countPropsPerLap(int laps)
	{
		std::vector<int> newPropsPerLap;
		for(int lap = 0; lap < laps; lap++) {
			const int oldCount = props().size();
			for(int distance = 0; distance < LAP; distance += 30)
				layer->updateView(30 / map.loops.getTMXLoopSpeed(9));
			newPropsPerLap.push_back(props().size() - oldCount);
		}
		return newPropsPerLap;
	}
	std::vector<Obj *> props() { return the<Scene>().findObjsByType(ObjType::eSceneObj); }
	std::vector<Obj *> monsters() { return the<Scene>().findObjsByType(ObjType::eMonster); }

	MapLayer &map = the<MapLayer>();
	std::shared_ptr<LoopMapLayer> layer;
};
}

TEST_F(LoopTest, FiniteRoadEndsAfterItsNumberOfLaps)
{
	LoopMapLayer &road =
		loadRoad(objectGroup("loopObjs2", mapObject("2", 1000)) +
					 objectGroup("loopMons1", mapObject("1", 500) + mapObject("9", 600)),
				 property("loopCount", 2) + property("loopSpeed", 600),
				 objectGroup("loopArea9", "<object name=\"mon\" x=\"0\" y=\"490\" width=\"960\" height=\"130\"/>"
										  "<object name=\"role\" x=\"300\" y=\"490\" width=\"500\" height=\"130\"/>") +
					 objectGroup("loopStartPoint", mapObject("9", 250)));
	EXPECT_EQ(map.loops.getLoopMapLayer(9), nullptr); // each layer can only be taken once
	EXPECT_EQ(map.loops.getLoopStartPoint(9), (Vec2{250, 100}));
	EXPECT_EQ(map.loops.getLoopRoleArea(9), (Rect{300, 20, 500, 130}));
	EXPECT_TRUE(road.isFiniteLooMap());
	constexpr double FRAME_SECONDS = 0.05;
	constexpr int STEP = 30; // the road moves by this distance in a frame

	for(int distance = STEP; distance < 500; distance += STEP)
		EXPECT_FALSE(road.updateView(FRAME_SECONDS));
	EXPECT_TRUE(monsters().empty());
	road.updateView(FRAME_SECONDS);
	ASSERT_EQ(monsters().size(), 1u); // monster 9 isn't in the table

	// The monster comes from the left, as its area lies left of the hero's.
	EXPECT_EQ(monsters()[0]->position(), (Vec2{-200, 100}));
	if(monsters()[0]->brain) {
		EXPECT_TRUE(monsters()[0]->brain->isActive());
	}

	int distance = 510;
	for(; props().empty(); distance += STEP)
		ASSERT_FALSE(road.updateView(FRAME_SECONDS));
	EXPECT_NEAR(distance, LAP + 1000 - LAP / 2, 31);
	EXPECT_EQ(props()[0]->position(), (Vec2{960 + LAP + 1000 - float(distance), 100}))
		<< "the prop is at its place on the map, which is still outside the screen";
	if(monsters()[0]->brain) {
		EXPECT_FALSE(monsters()[0]->brain->isActive()); // switched off in the last lap
	}

	for(; !road.updateView(FRAME_SECONDS); distance += STEP)
		EXPECT_LT(road.getCurrentPercent(), 100);
	EXPECT_NEAR(distance, 2 * LAP, 31);
	EXPECT_GE(road.getCurrentPercent(), 98);
	EXPECT_FALSE(road.updateView(FRAME_SECONDS)); // the end is reported only once
}

TEST_F(LoopTest, AnEndlessRoadNeverShowsTheSameLapTwiceInARow)
{
	const std::string prop = mapObject("2", 1500);
	loadRoad(objectGroup("loopObjs1", prop) + objectGroup("loopObjs2", prop + prop) +
				 objectGroup("loopObjs3", prop + prop + prop),
			 property("loopType", 1) + property("loopCount", 3));
	EXPECT_EQ(countPropsPerLap(3), (std::vector{1, 2, 3}));
	int previousLap = 3; // each lap is known by its number of props
	for(int lap : countPropsPerLap(30)) {
		EXPECT_NE(lap, previousLap);
		EXPECT_TRUE(lap >= 1 && lap <= 3) << lap;
		previousLap = lap;
	}
}

TEST_F(LoopTest, EndlessRoadWithOneLapAlternatesItWithAnEmptyOne)
{
	loadRoad(objectGroup("loopObjs1", mapObject("2", 1500)), property("loopType", 1));
	EXPECT_EQ(countPropsPerLap(5), (std::vector{1, 0, 1, 0, 1}));
}

TEST_F(LoopTest, PropKnockedAwayDisappearsAfterLanding)
{
	int removalCount = 0;
	the<Log>().debugBuild = true;
	the<Log>().onConsoleLine = [&](const std::string &line) {
		if(line.find("SceneObj remove") != line.npos)
			removalCount++;
	};

	const auto prop = LoopProp::create(2);
	prop->initSceneConfig(600, {});
	the<Scene>().objJoinScene(prop);
	prop->floatFly({.riseSeconds = 0.5, .height = 200, .affectsDead = true});

	for(int frame = 0; frame < 60; frame++)
		the<Scene>().step(1 / 30.0);
	EXPECT_TRUE(props().empty());
	EXPECT_EQ(removalCount, 1);
}
