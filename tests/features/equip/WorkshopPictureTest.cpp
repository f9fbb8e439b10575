#include "GameTest.h"
#include "Shown.h"
#include "engine/Controls.h"
#include "features/equip/DecomposeUI.h"
#include "features/equip/EquipInheritUI.h"
#include "features/equip/EquipInlayUI.h"
#include "features/equip/EquipSources.h"
#include "features/equip/EquipUI.h"
#include "features/equip/Furnished.h"
#include "features/equip/JadeStoneSuiteUI.h"
#include "features/equip/WorkshopGoods.h"
#include "features/pack/PackController.h"
#include "ui/AlertManager.h"

namespace {

const Shown sources([] { showLackOfEquipAlert(GoodType::eEquip, EquipSubtype::eHat); });
const Shown inheritance([] { EquipInheritUI::showDlg(EquipmentUpgradesTransferred{}); });

DATA_GOODS_BRIEF piece(int goodsId, int step, int stone = 0)
{
	DATA_GOODS_BRIEF item{.id = ObjId(goodsId), .goods_id = goodsId, .num = 1, .equip_info = newEquipInfo(goodsId)};
	item.equip_info->strengthen_step = step;
	item.equip_info->hole_infos[0].base_goods_id = stone;
	return item;
}

const Shown apart([] { DecomposeUI::showDlg(piece(HAT, 3)); });
const Shown chooser([] {
	the<PackController>().getGoodsList()[1] = {.id = ObjId(1), .goods_id = ATTACK_JADE, .cell = 1, .num = 1};
	EquipInlayUI::showDlg(InlayWish{3, 1, ATTACK_JADE / 10000});
});
const Shown washing([] {
	DATA_GOODS_BRIEF hat = piece(HAT, 3);
	hat.cell = EquipSubtype::eHat;
	the<EquipController>().updateEquipInfo(hat);
	EquipUI::showDlg(ScreenArg{.number = EquipTab::TabXilian});
});
}

TEST_F(GamePictureTest, TheWorkshopAndItsTabs)
{
	enterGame();
	Player &player = *server().onlinePlayers()[0];
	prepareForWorkshop(player);
	for(int stone : {82140101, 82140201, 82090101, 82110101, 82010101, 82050201})
		putIntoBag(player, stone, 4);
	for(int goods : {91170001, 80310303, 81400101, 81500101, 81600101, 81500202, 81600202})
		putIntoBag(player, goods, goods == 91170001 ? 86 : 1);
	player.data<Wardrobe>().wornItemAt(EquipSubtype::eCloth)->equip_info->hole_infos[0].base_goods_id = ATTACK_JADE;
	the<EquipController>().queryInfo();
	tick(4); // until the message about the hero's new power is gone
	EquipUI::showDlg(ScreenArg{});
	tick(1);
	EquipUI::select_strengthen_equip(EquipSubtype::eCloth);
	tick(0.2);
	savePicture("workshop_strengthen");

	for(auto &[tab, name] : {std::pair("btnTabQuality", "workshop_quality"),
							 {"btnTabInlay", "workshop_inlay"},
							 {"btnTabWash", "workshop_wash"},
							 {"btnTabDecompose", "workshop_decompose"}}) {
		tap(tab);
		tick(0.3);
		if(tab == std::string("btnTabDecompose"))
			tap("btnDecompose1");
		else if(tab != std::string("btnTabWash"))
			EquipUI::select_strengthen_equip(EquipSubtype::eCloth);
		else
			tap("btnXilian2");
		tick(0.5);
		savePicture(name);
	}

	tap("btnDecompose");
	tick(0.7);
	savePicture("workshop_decomposing");
	tick(2);
	savePicture("workshop_decomposed");

	hideAlert();
	EquipUI::closeDlg();
	tick(0.5);
	EquipUI::showDlg(ScreenArg{.number = EquipTab::TabCompose});
	tick(0.5);
	the<PackController>().prepare_for_compose(the<PackController>().get_good_info_by_base_good_id(ATTACK_JADE));
	tick(0.1);
	savePicture("workshop_compose");
}

TEST_F(GamePictureTest, JadeStonesAndInheritance)
{
	enterGame();
	Player &player = *server().onlinePlayers()[0];
	prepareForWorkshop(player);
	for(int stone : {82140101, 82140201, 82140301})
		putIntoBag(player, stone, 4);
	for(int part : {2, 3})
		for(auto &hole : player.data<Wardrobe>().wornItemAt(part)->equip_info->hole_infos)
			hole.base_goods_id = 82010201;
	the<EquipController>().queryInfo();
	tick(4);
	EquipInlayUI::showDlg(InlayWish{3, 1, 8214});
	tick(0.5);
	savePicture("jade_chooser");

	EquipInlayUI::closeDlg();
	tick(0.5);
	JadeStoneSuiteUI::showDlg();
	tick(1.5);
	savePicture("jade_resonance");

	JadeStoneSuiteUI::closeDlg();
	tick(0.5);
	EquipmentUpgradesTransferred transfer;
	transfer.goods_info1 = piece(HAT, 12, 82010201);
	transfer.goods_info2 = piece(81200202, 0);
	transfer.goods_info3 = piece(81200202, 12, 82010201);
	transfer.add_items = {{RewardType::eGoods, 1, 82010101}, {RewardType::eGoods, 1, 82050201}};
	EquipInheritUI::showDlg(transfer);
	tick(0.5);
	savePicture("inheritance");
	tick(2);
	savePicture("inherited");
	tick(4);
	EXPECT_FALSE(EquipInheritUI::getInstance());

	DecomposeUI::showDlg(piece(HAT, 12, 82010201));
	tick(0.5);
	savePicture("decompose_one");
	DecomposeUI::closeDlg();
	tick(0.5);
	showLackOfEquipAlert(GoodType::eEquip, EquipSubtype::eHat);
	tick(0.5);
	savePicture("equip_sources");
}
