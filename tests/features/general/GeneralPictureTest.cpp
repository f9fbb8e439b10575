/*
 * Walks through the screens about generals, checks a few labels and saves pictures of the states
 * on the way. The fixture's constructor gives every test the same two generals and the same goods.
 * A test then opens a screen directly or taps its way to it, and waits for it to appear before
 * reading labels or saving a picture. The last test enters a level instead and looks at the
 * general in the scene.
 */
#include "PictureSteps.h"
#include "TextsIn.h"
#include "config/tables/GeneralCfg.h"
#include "core/MultiLang.h"
#include "engine/EditBox.h"
#include "features/GrownTest.h"
#include "features/general/GeneralDetailUI.h"
#include "features/general/GeneralGoods.h"
#include "features/general/GeneralListUI.h"
#include "features/general/GeneralMaterialNumUI.h"
#include "features/general/GeneralSkillInfoUI.h"
#include "features/general/GeneralUI.h"
#include "features/general/GeneralUpgradeUI.h"
#include "gameserver/Generals.h"
#include "scene/Scene.h"
#include "scene/actors/Monster.h"

namespace {
// The player has two of the six generals. Guan fights beside the hero.
class GeneralPictureTest : public Grown<PictureSteps<GamePictureTest>> {
protected:
	// The upgrade test relies on this number twice: the dialog has to offer the whole stack, and
	// no book may be left afterwards.
	static constexpr int BOOKS = 26;

	GeneralPictureTest()
	{
		constexpr int SPIRIT_OF_YAN = 87010002, SPIRIT_OF_LIU = 87010003;
		// The numbers are level and stars, so Guan has level 26 and 3 stars.
		giveGeneral(player(), GUAN, 26, 3).fight = 1;
		giveGeneral(player(), YAN, 18, 7);
		sendActiveGeneral(player());
		for(auto [goods, num] :
			{std::pair{SPIRIT, 52}, {SPIRIT_OF_YAN, 23}, {SPIRIT_OF_LIU, 60}, {SCRAP, 133}, {BOOK, BOOKS}})
			putIntoBag(player(), goods, num);
		tick(0.2);
	}

	// Several of these screens are open at once, with buttons of the same name.
	template <class Screen> void tapOn(const char *button) { tap(Screen::getBuiltInstance()->node(button)); }

	void openGallery()
	{
		openScreen<GeneralUI>(); // also fetches the player's generals
		openScreen<GeneralListUI>();
	}

	void openDetails(int general)
	{
		openGallery();
		openScreen<GeneralDetailUI>(*the<GeneralCfg>().get(general));
	}
};
}

TEST_F(GeneralPictureTest, OwnGeneralsAreListed)
{
	openScreen<GeneralUI>();
	savePicture("generals");
	for(const char *general : {"关山雪", "燕无归"})
		EXPECT_TRUE(isTextVisible(findList("nodeMyGeneralList"), general)) << general;
}

TEST_F(GeneralPictureTest, GalleryShowsAllGenerals)
{
	openGallery();
	savePicture("general_gallery");
	EXPECT_EQ(readLabel("ttfGeneralNum"), "2/6");
}

TEST_F(GeneralPictureTest, MissingGeneralCanBeRecruited)
{
	openDetails(LIU);
	savePicture("general_detail");
	EXPECT_EQ(readLabel("ttfName"), "柳七娘");
	// Liu isn't among the player's generals, so the button offers to recruit her. For an owned
	// general the same button offers a star.
	EXPECT_EQ(readLabel("ttfUpStar"), text("general.activate"));

	tapOn<GeneralDetailUI>("btnSkillTips");
	waitForScreen<GeneralSkillInfoUI>();
	savePicture("general_skill");
	EXPECT_EQ(readLabel("ttfSkillName"), "七夜风雨");
}

TEST_F(GeneralPictureTest, OwnGeneralCanGetAnotherStar)
{
	openDetails(GUAN);
	savePicture("general_detail_won");
	EXPECT_EQ(readLabel("ttfName"), "关山雪");
	EXPECT_EQ(readLabel("ttfUpStar"), text("general.upstar"));
}

TEST_F(GeneralPictureTest, BooksRaiseTheLevelOfAGeneral)
{
	openScreen<GeneralUI>();
	// Rows count from 1. Guan fights and comes first, so the second row is Yan with level 18.
	tapRow("nodeMyGeneralList", 2);
	tapOn<GeneralUI>("btnUpgrade");
	waitForScreen<GeneralUpgradeUI>();
	tapRow("nodeMaterialList", 2);
	waitForScreen<GeneralMaterialNumUI>();
	savePicture("general_books");
	EXPECT_EQ(GeneralMaterialNumUI::getBuiltInstance()->node<EditBox>("editBox").text(), std::to_string(BOOKS));

	tapOn<GeneralMaterialNumUI>("btnConfirm");
	tick(0.5); // until the dialog has disappeared
	savePicture("general_upgrade");
	// Selecting books only changes the preview beside the level. The level itself stays 18 until
	// the upgrade has been confirmed by the button below.
	EXPECT_EQ(readLabel("ttfLv"), "18级");
	EXPECT_EQ(readLabel("ttfUpLv"), "↑21级");

	tapOn<GeneralUpgradeUI>("btnUpgrade");
	ASSERT_TRUE(wait([this] { return readLabel("ttfLv") == "21级"; }));
	tick(0.5); // The success effect is playing.
	savePicture("general_upgraded");
	EXPECT_EQ(player().data<Bag>().count(BOOK), 0);
}

TEST_F(GeneralPictureTest, GeneralFightsBesideTheHero)
{
	constexpr int BARRIER = 41000202;
	enterBarrier(BARRIER);
	savePicture("general_ready");
	const auto generals = the<Scene>().findObjsByType(ObjType::eAssistNPC);
	// The check must stop the test on failure, because the next line reads the first element.
	ASSERT_EQ(generals.size(), 1u);
	EXPECT_EQ(generals[0]->getName(), "关山雪");

	// The test gives the hero no orders, so a monster that has lost life shows that the general
	// attacks.
	const auto isHurt = [](const Monster *monster) { return monster->attr.hp < monster->attr.hpLim; };
	EXPECT_TRUE(wait([&] { return std::ranges::any_of(the<Scene>().getAreaMonsters(), isHurt); }))
		<< "the general attacks while the hero waits";
	savePicture("general_fights");
}
