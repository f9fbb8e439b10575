#include "battle/FightTest.h"
#include "battle/fighter/Acts.h"
#include "config/tables/MonsterCfg.h"
#include "core/Log.h"
#include "scene/actors/Monster.h"
#include "scene/actors/SceneObj.h"
#include "scene/brains/Brain.h"
#include "scene/map/LoopMapLayer.h"
#include "scene/map/MapLayer.h"

namespace {
constexpr float LAP = 1920; // width of the map that repeats; the screen shows 960

std::string thing(const char *name, int x, const std::string &more = {})
{
	return "<object name=\"" + std::string(name) + "\" x=\"" + std::to_string(x) + "\" y=\"540\">" + more + "</object>";
}

std::string group(const std::string &name, const std::string &things)
{
	return "<objectgroup name=\"" + name + "\">" + things + "</objectgroup>";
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

	LoopMapLayer &road(const std::string &laps, const std::string &properties, const std::string &more = {})
	{
		const std::string head = "<map height=\"4\" tilewidth=\"480\" tileheight=\"160\" width=";
		files.write("map/9.tmx", head + "\"4\">" + laps + "</map>");
		files.write("map/7.tmx",
					head + "\"2\">" +
						group("area", "<object name=\"9\" x=\"0\" y=\"490\" width=\"960\" height=\"130\"><properties>" +
										  properties + "</properties></object>") +
						more + "</map>");
		EXPECT_TRUE(map.changeTiledMap(7));
		layer = map.getLoopMapLayer(9);
		layer->initPosition();
		return *layer;
	}
	static std::string property(const std::string &name, int value)
	{
		return "<property name=\"" + name + "\" value=\"" + std::to_string(value) + "\"/>";
	}
	// The number of props that appear in each of the next laps. A prop appears half a lap early, so only those in the
	// second half of the map count for their own lap.
	std::vector<int> propsOfLaps(int laps)
	{
		std::vector<int> came;
		for(int lap = 0; lap < laps; lap++) {
			const int before = props().size();
			for(int run = 0; run < LAP; run += 30)
				layer->updateView(30 / map.getTMXLoopSpeed(9));
			came.push_back(props().size() - before);
		}
		return came;
	}
	std::vector<Obj *> props() { return the<Scene>().findObjsByType(ObjType::eSceneObj); }
	std::vector<Obj *> monsters() { return the<Scene>().findObjsByType(ObjType::eMonster); }

	MapLayer &map = the<MapLayer>();
	std::shared_ptr<LoopMapLayer> layer;
};
}

TEST_F(LoopTest, FiniteRoadCreatesItsObjectsAndEndsAfterItsLaps)
{
	LoopMapLayer &it =
		road(group("loopObjs2", thing("2", 1000)) + group("loopMons1", thing("1", 500) + thing("9", 600)),
			 property("loopCount", 2) + property("loopSpeed", 600),
			 group("loopArea9", "<object name=\"mon\" x=\"0\" y=\"490\" width=\"960\" height=\"130\"/>"
								"<object name=\"role\" x=\"300\" y=\"490\" width=\"500\" height=\"130\"/>") +
				 group("loopStartPoint", thing("9", 250)));
	EXPECT_EQ(map.getLoopMapLayer(9), nullptr); // each layer can only be taken once
	EXPECT_EQ(map.getLoopStartPoint(9), (Vec2{250, 100}));
	EXPECT_EQ(map.getLoopRoleArea(9), (Rect{300, 20, 500, 130}));
	EXPECT_TRUE(it.isFiniteLooMap());
	const double frame = 0.05; // the road moves by 30 units in such a frame

	for(int run = 30; run < 500; run += 30)
		EXPECT_FALSE(it.updateView(frame));
	EXPECT_TRUE(monsters().empty());
	it.updateView(frame);
	ASSERT_EQ(monsters().size(), 1u); // monster 9 isn't in the table
	// The monster comes from the left, as its area lies left of the hero's.
	EXPECT_EQ(monsters()[0]->position(), (Vec2{-200, 100}));
	if(monsters()[0]->brain) {
		EXPECT_TRUE(monsters()[0]->brain->isActive());
	}

	int run = 510;
	for(; props().empty(); run += 30)
		ASSERT_FALSE(it.updateView(frame));
	EXPECT_NEAR(run, LAP + 1000 - LAP / 2, 31);
	EXPECT_EQ(props()[0]->position(), (Vec2{960 + LAP + 1000 - float(run), 100}))
		<< "the prop is at its place on the map, which is still outside the screen";
	if(monsters()[0]->brain) {
		EXPECT_FALSE(monsters()[0]->brain->isActive()); // switched off in the last lap
	}
	for(; !it.updateView(frame); run += 30)
		EXPECT_LT(it.getCurrentPercent(), 100);
	EXPECT_NEAR(run, 2 * LAP, 31);
	EXPECT_GE(it.getCurrentPercent(), 98);
	EXPECT_FALSE(it.updateView(frame)); // the end is reported only once
}

TEST_F(LoopTest, AnEndlessRoadNeverShowsTheSameLapTwiceInARow)
{
	const std::string prop = thing("2", 1500);
	road(group("loopObjs1", prop) + group("loopObjs2", prop + prop) + group("loopObjs3", prop + prop + prop),
		 property("loopType", 1) + property("loopCount", 3));
	EXPECT_EQ(propsOfLaps(3), (std::vector{1, 2, 3}));
	int last = 3;
	for(int lap : propsOfLaps(30)) {
		EXPECT_NE(lap, last);
		EXPECT_TRUE(lap >= 1 && lap <= 3) << lap;
		last = lap;
	}
}

TEST_F(LoopTest, OnlyLapOfAnEndlessRoadAlternatesWithAnEmptyOne)
{
	road(group("loopObjs1", thing("2", 1500)), property("loopType", 1));
	EXPECT_EQ(propsOfLaps(5), (std::vector{1, 0, 1, 0, 1}));
}

TEST_F(LoopTest, PropKnockedAwayDisappearsAfterLanding)
{
	int told = 0;
	the<Log>().debugBuild = true;
	the<Log>().onConsoleLine = [&](const std::string &line) { told += line.find("SceneObj remove") != line.npos; };
	const auto prop = SceneObj::createForLoop(2);
	prop->initSceneConfig(600, {});
	the<Scene>().objJoinScene(prop);
	prop->floatFly({.riseSeconds = 0.5, .height = 200, .affectsDead = true});
	for(int frame = 0; frame < 60; frame++)
		the<Scene>().step(1 / 30.0);
	EXPECT_TRUE(props().empty());
	EXPECT_EQ(told, 1);
}
