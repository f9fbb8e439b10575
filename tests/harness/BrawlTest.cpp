#include "GameTest.h"
#include "app/GameMgr.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Obj.h"
#include "engine/Input.h"
#include "hud/Huds.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"

// The game's own frame, with the shipped tables and figures.
class BrawlTest : public GameTest {
protected:
	BrawlTest() : GameTest(nullptr, {{"testScene", "brawl"}}) {}
};

TEST_F(BrawlTest, AFightGoesOnUntilTheGamePauses)
{
	int blows = 0;
	const auto hear = the<Scene>().events.connect([&](const BattleEvent &) { blows++; });
	the<Game>().layer(LayerOrder::eObjLayer)->parent()->setPosition(-300, 0);
	tick(15);
	EXPECT_FLOAT_EQ(the<Scene>().sight.x * the<GameMgr>().getSceneScaleFactor(), 300); // what the camera shows
	EXPECT_GT(blows, 30);
	the<Game>().pause();
	const int before = blows;
	tick(5);
	EXPECT_EQ(blows, before);
	the<Game>().resume();
	tick(10);
	EXPECT_GT(blows, before + 10);
}

// The player's hero alone, by touch, as a player would play him.
class BrawlByHandTest : public BrawlTest {
protected:
	Node &part(std::initializer_list<int> tags) const
	{
		Node *node = the<Huds>().at(HudKind::fighting)->block(*tags.begin());
		for(const int *tag = tags.begin() + 1; tag != tags.end(); tag++)
			node = node->child(*tag);
		return *node;
	}
};

TEST_F(BrawlByHandTest, TheStickBeatsThreeBandits)
{
	auto &scene = the<Scene>();
	const auto &hero = *scene.hero();
	int beaten = 0;
	const auto hear = the<Event>().Register(OBJ_BE_ATTACKED, [&](const Obj &by, const Obj &target, double) {
		beaten += &by == &hero && target.attr.hp <= 0;
	});
	const Vec2 stick = part({3000, 3100}).worldOf({}), attack = part({4000, 1001}).worldOf({});
	bool strikes = false;
	the<Input>().touchBegan(1, stick);
	const auto play = [&] {
		const Obj *nearest = hero.getNearestObj(scene.enemiesOf(hero));
		const Vec2 way = nearest ? nearest->position() - hero.position() : Vec2{};
		the<Input>().touchMoved(1, stick + way * (80 / std::max(way.length(), 1.f)));
		const bool near = nearest && std::abs(way.x) < 150 && std::abs(way.y) < 30;
		if(near != std::exchange(strikes, near))
			near ? the<Input>().touchBegan(2, attack) : the<Input>().touchEnded(2, attack);
		return beaten >= 3;
	};
	const bool done = wait(play, 60);
	EXPECT_TRUE(done) << beaten;
}
