#include "GameTest.h"
#include "features/pack/PreferentialGiftBagUI.h"
#include "net/messages/pt_15.h"

namespace {
constexpr int RED_BOX = 85050001, OTHER_BOX = 85050002;

class GiftBoxTest : public GameTest {
protected:
	GiftBoxTest()
	{
		enterGame();
		server().answer<CCMD15060>([this](Player &, const CCMD15060 &asked) {
			return SCMD15060{.ret = uint8_t(asked.gift_base_id == refused ? 2 : 0),
							 .charge_need = 600,
							 .rewards = {{1, 50}, {3, 1, 91170001}, {2, 100}},
							 .already_charge = recharged};
		});
	}
	void open(int box)
	{
		the<Screens>().show("PreferentialGiftBagUI", {box});
		tick(0.8);
	}

	int refused = 0, recharged = 0;
};
}

TEST_F(GiftBoxTest, ItOpensOnceEnoughWasRecharged)
{
	recharged = 599;
	open(RED_BOX);
	EXPECT_EQ(label("labelProgressNum"), "599/600");
	EXPECT_TRUE(seen("nodeRecharge"));
	EXPECT_FALSE(seen("nodeGetReward"));
	EXPECT_EQ(list("nodeRewardList").get_total_page(), 1);
	PreferentialGiftBagUI::closeDlg();
	tick(0.5);
	recharged = 600;
	open(RED_BOX);
	server().answer<CCMD15061>([](Player &, const CCMD15061 &) { return SCMD15061{.ret = 4}; });
	tap("btnGetReward");
	tick(0.5);
	EXPECT_TRUE(PreferentialGiftBagUI::standing()) << "his bag was full";
	server().answer<CCMD15061>([](Player &, const CCMD15061 &) { return SCMD15061{.rewards = {{1, 50}}}; });
	tap("btnGetReward");
	tick(0.5);
	EXPECT_FALSE(PreferentialGiftBagUI::getInstance());
	EXPECT_EQ(server().last<CCMD15061>()->gift_base_id, RED_BOX);
}

TEST_F(GiftBoxTest, ARefusedOneDoesNotStandInTheWayOfOthers)
{
	refused = RED_BOX;
	open(RED_BOX);
	EXPECT_FALSE(PreferentialGiftBagUI::standing());
	open(OTHER_BOX);
	EXPECT_TRUE(PreferentialGiftBagUI::standing());
	EXPECT_EQ(server().last<CCMD15060>()->gift_base_id, OTHER_BOX);
}
