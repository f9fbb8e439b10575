#include "GameTest.h"
#include "battle/BattleEvent.h"
#include "engine/Input.h"
#include "hud/Huds.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"

namespace {
// Two thumbs on the screen.
class Thumbs {
public:
	Thumbs() { the<Input>().touchBegan(1, stick); }
	void steer(Vec2 way) { the<Input>().touchMoved(1, stick + way * (80 / std::max(way.length(), 1.f))); }
	void strike(bool on) { on ? the<Input>().touchBegan(2, attack) : the<Input>().touchEnded(2, attack); }

private:
	static Vec2 part(int block, int tag)
	{
		return the<Huds>().at(HudKind::fighting)->block(block)->child(tag)->worldOf({});
	}
	const Vec2 stick = part(3000, 3100), attack = part(4000, 1001);
};

class Keyboard {
public:
	void steer(Vec2 way)
	{
		hold("a", way.x < -20);
		hold("d", way.x > 20);
		hold("s", way.y < -15);
		hold("w", way.y > 15);
	}
	void strike(bool on) { hold("j", on); }

private:
	void hold(const std::string &key, bool on)
	{
		if(on != std::exchange(held[key], on))
			on ? the<Input>().keyDown(key) : the<Input>().keyUp(key);
	}
	std::map<std::string, bool> held;
};
}

// The game is played as a player would: up to the nearest enemy, and strike.
class ByHandTest : public GameTest {
protected:
	ByHandTest(Settings settings = {}) : GameTest(nullptr, std::move(settings)) {}

	template <class Hands> bool beatsThree()
	{
		Hands hands;
		bool strikes = false;
		int beaten = 0;
		const auto hear = the<Event>().Register(OBJ_BE_ATTACKED, [&](const Obj &by, const Obj &target, double) {
			beaten += by.getType() == ObjType::eMainRole && target.attr.hp <= 0;
		});
		const auto play = [&] {
			const MainRole &hero = *the<Game>().getMainRole();
			const Obj *nearest = hero.getNearestObj(the<Scene>().enemiesOf(hero));
			const Vec2 way = nearest ? nearest->position() - hero.position() : Vec2{100, 0};
			hands.steer(way);
			const bool near = nearest && std::abs(way.x) < 150 && std::abs(way.y) < 30;
			if(near != std::exchange(strikes, near))
				hands.strike(near);
			return beaten >= 3;
		};
		return wait(play, 90);
	}
};

class BrawlByHandTest : public ByHandTest {
protected:
	BrawlByHandTest() : ByHandTest({{"testScene", "brawl"}}) {}
};

TEST_F(BrawlByHandTest, ThumbsBeatThreeBandits)
{
	EXPECT_TRUE(beatsThree<Thumbs>());
}

TEST_F(ByHandTest, KeysBeatThreeBanditsInTheFirstBarrier)
{
	enterGame();
	enterBarrier(41000201);
	EXPECT_TRUE(beatsThree<Keyboard>());
}
