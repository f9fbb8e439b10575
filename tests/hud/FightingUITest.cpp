#include "hud/FightingUI.h"
#include "GameTest.h"
#include "Shown.h"
#include "app/GameMgr.h"
#include "engine/Input.h"
#include "hud/Huds.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"

namespace {
const Shown battle([] { the<GameMgr>().getGameScene()->make<FightingUI>(); });
constexpr int CLUB = 47000001;
}

class FightingUITest : public GameTest {
protected:
	FightingUITest() : GameTest(nullptr, {{"testScene", "brawl"}})
	{
		tick(0.2);
		for(Obj *other : the<Scene>().getObjs())
			if(other != &hero)
				the<Scene>().objLeaveScene(*other);
		the<Scene>().areas.current = Rect{0, 0, 900, 100};
	}
	bool shows(int button) const { return hud.block(4000)->child(button)->visible(); }
	void pad(const std::string &button)
	{
		the<Input>().padDown(button);
		tick(0.1);
		the<Input>().padUp(button);
		tick(0.1);
	}

	FightingUI &hud = *the<Huds>().get<FightingUI>();
	MainRole &hero = *the<Scene>().hero();
};

TEST_F(FightingUITest, AWeaponTakesThePlaceOfTheSkills)
{
	EXPECT_TRUE(shows(1002) && shows(1005));
	EXPECT_FALSE(shows(1000) || shows(1006) || shows(1007));
	hero.changeWeapon(CLUB, 3);
	EXPECT_TRUE(shows(1000));
	EXPECT_FALSE(shows(1002));
	const auto uses = [&] { return dynamic_cast<Label *>(hud.node("nodeButtonCenter").children()[1]); };
	EXPECT_EQ(uses()->text(), "x 3");
	pad("buttonB");
	EXPECT_EQ(uses()->text(), "x 2");
	tick(1);
	tap(*hud.block(4000)->child(1000)->child(0)); // he throws it away
	tick(0.1);
	EXPECT_FALSE(shows(1000) || uses()->visible());
	EXPECT_TRUE(shows(1002));
}

TEST_F(FightingUITest, TheHeroFightsByHimselfWhenThePlayerWantsIt)
{
	EXPECT_TRUE(seen("btnAutoBattle"));
	tap("btnAutoBattle");
	EXPECT_TRUE(hero.isAIActive() && seen("btnCancelAutoBattle") && seen("sprAutofight"));
	pad("buttonStart");
	EXPECT_FALSE(hero.isAIActive() || seen("btnCancelAutoBattle") || seen("sprAutofight"));
	the<Huds>().setDisableButtons(true); // the battle is won
	pad("buttonStart");
	EXPECT_FALSE(hero.isAIActive());
}

TEST_F(FightingUITest, ShowsTheHerosLifeAndForce)
{
	hero.changeHp(-1000.5);
	hero.updateHpDisplay();
	hero.attr.force = 12;
	hero.updateForceDisplay();
	EXPECT_EQ(hud.node<Label>("ttfRoleHpVal").text(), "4000/5000");
	EXPECT_EQ(hud.node<Label>("ttfRoleForceVal").text(), "12/200");
}
