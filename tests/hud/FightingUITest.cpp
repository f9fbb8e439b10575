#include "Shown.h"
#include "app/GameMgr.h"
#include "scene/BrawlHeroTest.h"

namespace {
const Shown battle([] { the<GameMgr>().getGameScene()->make<FightingUI>(); });
constexpr int CLUB = 47000001;
}

class FightingUITest : public BrawlHeroTest {
protected:
	bool shows(int button) const { return hud.block(4000)->child(button)->visible(); }
	FightingUI &hud = *the<Huds>().get<FightingUI>();
};

TEST_F(FightingUITest, AWeaponTakesThePlaceOfTheSkills)
{
	EXPECT_TRUE(shows(1002) && shows(1005));
	EXPECT_FALSE(shows(1000) || shows(1006) || shows(1007));
	hero().changeWeapon(CLUB, 3);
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
	EXPECT_TRUE(hero().isAIActive() && seen("btnCancelAutoBattle") && seen("sprAutofight"));
	pad("buttonStart");
	EXPECT_FALSE(hero().isAIActive() || seen("btnCancelAutoBattle") || seen("sprAutofight"));
	the<Huds>().setDisableButtons(true); // the battle is won
	pad("buttonStart");
	EXPECT_FALSE(hero().isAIActive());
}

TEST_F(FightingUITest, ShowsTheHerosLifeAndForce)
{
	hero().changeHp(-1000.5);
	hero().updateHpDisplay();
	hero().attr.force = 12;
	hero().updateForceDisplay();
	EXPECT_EQ(hud.node<Label>("ttfRoleHpVal").text(), "4000/5000");
	EXPECT_EQ(hud.node<Label>("ttfRoleForceVal").text(), "12/200");
}
