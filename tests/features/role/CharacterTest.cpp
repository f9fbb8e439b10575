#include "AlertHand.h"
#include "GameTest.h"
#include "core/MultiLang.h"
#include "features/equip/EquipController.h"
#include "features/role/CharacterUI.h"
#include "features/role/RoleController.h"
#include "gameserver/Bag.h"
#include "gameserver/Progress.h"
#include "gameserver/Wardrobe.h"

namespace {
constexpr int HAT = 81200101, GOOD_HAT = 81200202;

class CharacterPictureTest : public GamePictureTest, public testing::WithParamInterface<Size> {
protected:
	explicit CharacterPictureTest(Size window = {1136, 640}) : GamePictureTest({}, window)
	{
		enterGame();
		auto &hero = player().role.ga;
		hero.lv = 42;
		hero.gold = 12680;
		for(auto [goods, step] : {std::pair(81200101, 8), {81310404, 8}, {81400202, 5}, {81500303, 6}, {81600303, 4}, {81800303, 4}})
			wear(player(), goods, step);
		player().push(SCMD13018{{{36, 42}, {32, 12680}, {33, 3580000}}});
		for(auto [goods, num] : {std::pair(81310505, 1), {GOOD_HAT, 1}, {81700303, 1}, {82010101, 9}, {82110201, 4},
								 {91170001, 36}, {85010001, 1}, {85100402, 8}, {87010003, 20}, {88050001, 99}})
			putIntoBag(player(), goods, num);
		tick(0.5);
	}
	Player &player() { return *server().player("灯影"); }
	void open(int tab = CharacterUI::TabPack)
	{
		CharacterUI::showDlg(tab);
		tick(1.5);
	}
};
}

TEST_F(CharacterPictureTest, TheHeroWithWhatHeWears)
{
	open();
	picture("character_bag");
	EXPECT_EQ(CharacterUI::getCurTab(), CharacterUI::TabPack);
	tap("btnAttributeTab");
	tick(0.5);
	picture("character_attributes");
	EXPECT_EQ(CharacterUI::getCurTab(), CharacterUI::TabAttribute);
}
