#include "features/GrownTest.h"
#include "features/general/GeneralDetailUI.h"
#include "features/general/GeneralListUI.h"
#include "features/general/GeneralMaterialNumUI.h"
#include "features/general/GeneralSkillInfoUI.h"
#include "features/general/GeneralUI.h"
#include "features/general/GeneralUpgradeUI.h"
#include "gameserver/Generals.h"

namespace {
class GeneralPictureTest : public Grown<GamePictureTest> {
protected:
	GeneralPictureTest()
	{
		giveGeneral(player(), 1, 26, 3).fight = 1;
		giveGeneral(player(), 2, 18, 7);
		sendActiveGeneral(player());
		for(auto [goods, num] :
			{std::pair{87010001, 52}, {87010002, 23}, {87010003, 60}, {87020001, 133}, {87020002, 26}})
			putIntoBag(player(), goods, num);
		GeneralUI::showDlg();
		tick(1.5);
	}
};
}

TEST_F(GeneralPictureTest, GeneralsAndTheirDetails)
{
	savePicture("generals");
	GeneralListUI::showDlg();
	tick(1);
	savePicture("general_gallery");

	GeneralDetailUI::showDlg(*the<GeneralCfg>().get(3));
	tick(1);
	savePicture("general_detail");

	tap(GeneralDetailUI::getBuiltInstance()->node("btnSkillTips"));
	tick(1);
	savePicture("general_skill");

	GeneralSkillInfoUI::closeDlg();
	GeneralDetailUI::closeDlg();
	tick(0.5);
	GeneralDetailUI::showDlg(*the<GeneralCfg>().get(1));
	tick(1);
	savePicture("general_detail_won");
}

TEST_F(GeneralPictureTest, GeneralIsUpgradedWithBooks)
{
	tapRow("nodeMyGeneralList", 2);
	tick(0.5);
	tap(GeneralUI::getBuiltInstance()->node("btnUpgrade"));
	tick(1);
	tapRow("nodeMaterialList", 2);
	tick(0.7);
	savePicture("general_books");

	tap(GeneralMaterialNumUI::getBuiltInstance()->node("btnConfirm"));
	tick(0.7);
	savePicture("general_upgrade");

	tap(GeneralUpgradeUI::getBuiltInstance()->node("btnUpgrade"));
	tick(0.7);
	savePicture("general_upgraded");
	EXPECT_GT(player().data<Generals>().owned.at(2).lv, 18);
	EXPECT_EQ(player().data<Bag>().count(87020002), 0);
}

TEST_F(GeneralPictureTest, GeneralFightsBesideTheHero)
{
	enterBarrier(41000202);
	savePicture("general_ready");
	tick(6);
	savePicture("general_fights");
}
