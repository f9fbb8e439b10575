/*
 * Opens the sacred weapon screens for one prepared hero, saves their pictures and checks a label
 * or the stored data next to each. The constructor gives goods first and then spends some of them
 * on two awakenings and one star, so the numbers on the screens are what is left. Tests that act
 * on a screen wait for the reply or the effect before the next picture, because both change what
 * is drawn.
 */
#include "AlertHand.h"
#include "GameTest.h"
#include "PictureSteps.h"
#include "Shown.h"
#include "TextsIn.h"
#include "core/MultiLang.h"
#include "features/pack/PackController.h"
#include "features/role/RoleController.h"
#include "features/sacredweapon/SacredGoods.h"
#include "features/sacredweapon/SacredWeaponActivateSuccessUI.h"
#include "features/sacredweapon/SacredWeaponActivateUI.h"
#include "features/sacredweapon/SacredWeaponAdviceUI.h"
#include "features/sacredweapon/SacredWeaponBagUI.h"
#include "features/sacredweapon/SacredWeaponComposeUI.h"
#include "features/sacredweapon/SacredWeaponDetail.h"
#include "features/sacredweapon/SacredWeaponEquipMaterialUI.h"
#include "features/sacredweapon/SacredWeaponSelectSkillUI.h"
#include "features/sacredweapon/SacredWeaponShowUI.h"
#include "features/sacredweapon/SacredWeaponSkillSettingUI.h"
#include "features/sacredweapon/SacredWeaponUI.h"
#include "features/sacredweapon/SacredWeaponUpgradeSuccessUI.h"
#include "features/sacredweapon/SacredWeaponUpgradeUI.h"
#include "gameserver/Progress.h"

namespace {
const Shown screens[] = {
	Shown([] { SacredWeaponUpgradeUI::showDlg(BELL); }),
	Shown([] {
		SacredWeaponUpgradeSuccessUI::showDlg(SacredWeaponUpgradeSuccessUI::star, DATA_SACRED_WEAPON{.base_id = BELL},
											  DATA_SACRED_WEAPON{.base_id = BELL});
	}),
	Shown([] { SacredWeaponActivateUI::showDlg(BELL); }),
	Shown([] { SacredWeaponActivateSuccessUI::showDlg(BELL); }),
	Shown([] {
		SacredWeaponEquipMaterialUI::showDlg(SacredSlot{BELL, 1, WICK});
	}),
	Shown([] { SacredWeaponComposeUI::showDlg(SHADOW_COPPER); }),
	Shown([] { SacredWeaponSkillSettingUI::showDlg(); }),
	Shown([] { SacredWeaponSelectSkillUI::showDlg(1, SacredWeaponController::Slots{}); }),
	Shown([] { SacredWeaponBagUI::showDlg(); }),
	Shown([] { SacredWeaponAdviceUI::showDlg(BELL, true); }),
	Shown([] { SacredWeaponShowUI::showDlg(ScreenArg{.number = BELL_PRIZE}); }),
	Shown([] { SacredWeaponDetail::showDlg(ScreenArg{.number = WICK}); }),
};

// The hero has awakened the bell, and the pestle, which has one star. The mirror is still asleep.
class SacredWeaponPictureTest : public PictureSteps<GamePictureTest> {
protected:
	// The expected labels are computed from these amounts, so the goods can be changed without
	// touching the tests that show them.
	static constexpr int BELL_SPIRITS = 84, WICKS = 5;

	SacredWeaponPictureTest()
	{
		constexpr int LEVEL = 30;
		enterGame();
		Player &player = *server().findPlayerByName("灯影");
		// The level is set on the client and on the server, so that both judge by the same level.
		the<RoleController>().getRoleInfo().lv = player.role.ga.lv = LEVEL;
		// The coins and spirits have to be there before the calls below, which spend them. The 70
		// spirits of the pestle must pay for its awakening and for one star.
		giveRewards(player, {{.type = RewardType::eCoin, .num = 1000000},
							 {.type = RewardType::eGoods, .num = BELL_SPIRITS, .goods_id = BELL_SPIRIT},
							 {.type = RewardType::eGoods, .num = 70, .goods_id = PESTLE_SPIRIT},
							 {.type = RewardType::eGoods, .num = WICKS, .goods_id = WICK},
							 {.type = RewardType::eGoods, .num = 3, .goods_id = COPPER}});
		tick(0.5);
		awakenOrAddStar(BELL);
		awakenOrAddStar(PESTLE);
		// The second call finds the pestle awake and so gives it a star.
		awakenOrAddStar(PESTLE);
		// New spirits and weapons are announced by dialogs that would otherwise cover the first
		// picture.
		EXPECT_TRUE(wait(areAnnouncementsOver));
	}

	void awakenOrAddStar(int weapon)
	{
		weapons().up_star(weapon);
		tick(0.5);
	}

	static SacredWeaponController &weapons() { return the<SacredWeaponController>(); }
	// Looks only inside the dialog of this screen, so the same text on another open screen doesn't
	// count. The screen must be built, since its instance is used without a check.
	template <class Screen> static bool isShownIn(const std::string &text)
	{
		return isTextVisible(*Screen::getBuiltInstance()->dialog(), text);
	}
};
}

TEST_F(SacredWeaponPictureTest, ListShowsTheSpiritsOfTheSleepingWeapon)
{
	openScreen<SacredWeaponUI>();
	savePicture("sacred_weapons");
	// The hero was given no spirits of the mirror, and its awakening takes 20.
	EXPECT_TRUE(isShownIn<SacredWeaponUI>("0/20"));
}

TEST_F(SacredWeaponPictureTest, AltarShowsTheSpiritsForTheNextStar)
{
	constexpr int AWAKENING_PRICE = 10;
	openScreen<SacredWeaponUpgradeUI>(BELL);
	savePicture("sacred_altar");
	// Of the 84 spirits, 10 went into the awakening, so the label reads "74/20".
	EXPECT_EQ(readLabel("ttfNeed"), std::to_string(BELL_SPIRITS - AWAKENING_PRICE) + "/20");
}

TEST_F(SacredWeaponPictureTest, MaterialIsPutIntoTheWeapon)
{
	openScreen<SacredWeaponUpgradeUI>(BELL);
	// The WICK goes into slot 1 of the bell. The upgrade screen is opened first so that it lies
	// below, as in the game.
	openScreen<SacredWeaponEquipMaterialUI>(SacredSlot{BELL, 1, WICK});
	savePicture("sacred_material");
	EXPECT_EQ(readLabel("ttfCount"), text("sacred_weapon.material_own_num", WICKS));

	tap("btnEquip");
	// The dialog closes only after the material is in the weapon, so the stored data can be read
	// right after this wait.
	ASSERT_TRUE(wait([] { return !SacredWeaponEquipMaterialUI::getInstance(); }));
	EXPECT_EQ(weapons().get_sacred_weapon_info(BELL)->materials.size(), 1u);
}

TEST_F(SacredWeaponPictureTest, NewStarIsLit)
{
	openScreen<SacredWeaponUpgradeUI>(BELL);
	tap("btnUpStar");
	ASSERT_TRUE(wait(isAlertActive));
	tapAlertButton("btnOk");
	tick(0.6); // The star's light is flying.
	savePicture("sacred_star_effect");
	// The new star is stored while the effect is still playing, before the success screen opens.
	EXPECT_EQ(weapons().get_sacred_weapon_info(BELL)->star, 1);

	ASSERT_TRUE(wait(hasOpened<SacredWeaponUpgradeSuccessUI>));
	// Announcements could lie over the success screen, so the second picture waits for them as
	// well.
	ASSERT_TRUE(wait(areAnnouncementsOver));
	savePicture("sacred_star_up");
	EXPECT_EQ(readLabel("ttfBeforeLv"), "LV0");
	EXPECT_EQ(readLabel("ttfNowLv"), "LV1");
}

TEST_F(SacredWeaponPictureTest, MaterialIsComposedWithItsMissingPart)
{
	openScreen<SacredWeaponUpgradeUI>(BELL);
	openScreen<SacredWeaponComposeUI>(SHADOW_COPPER);
	savePicture("sacred_compose");
	// SHADOW_COPPER needs three COPPER, which the hero has, and one LASTING_WICK, which is missing
	// but can be composed from three of the five WICK.
	EXPECT_TRUE(isShownIn<SacredWeaponComposeUI>("3/3"));
	EXPECT_TRUE(isShownIn<SacredWeaponComposeUI>("0/1"));

	tap("btnOneKey");
	// The picture has to fall between the two steps: the missing part is composed first, then the
	// material itself.
	tick(0.8); // The missing part is being composed.
	savePicture("sacred_composing");
	ASSERT_TRUE(wait([] { return !SacredWeaponComposeUI::getInstance(); }))
		<< "the screen closes once the material is composed";
	EXPECT_EQ(the<PackController>().get_good_num_by_base_good_id(SHADOW_COPPER), 1);
}

TEST_F(SacredWeaponPictureTest, SourcesOfASimpleMaterialAreListed)
{
	openScreen<SacredWeaponUpgradeUI>(BELL);
	// COPPER isn't composed from anything, so the same screen lists the ways to get it instead of
	// ingredients.
	openScreen<SacredWeaponComposeUI>(COPPER);
	savePicture("sacred_sources");
	EXPECT_TRUE(isShownIn<SacredWeaponComposeUI>("抽奖")) << "draws are a source";
}

TEST_F(SacredWeaponPictureTest, ChosenWeaponFillsTheFirstSkillSlot)
{
	openScreen<SacredWeaponSkillSettingUI>();
	tap("nodeSlot1");
	ASSERT_TRUE(wait(hasOpened<SacredWeaponSelectSkillUI>));
	savePicture("sacred_choose");
	EXPECT_TRUE(isShownIn<SacredWeaponSelectSkillUI>(text("sacredWeapon.not_activity"))) << "the mirror is asleep";

	// Row 1 is the pestle, as the saved slot shows at the end.
	tapRow("nodeList", 1);
	ASSERT_TRUE(wait([] { return !SacredWeaponSelectSkillUI::getInstance(); }));
	tick(0.5); // until the choice has disappeared
	savePicture("sacred_skills");
	EXPECT_TRUE(isShownIn<SacredWeaponSkillSettingUI>("伏魔杵"));

	tap("btnSave");
	tick(0.2);
	// The slot is read from the controller and not from the screen, so this proves that the choice
	// was saved.
	EXPECT_EQ(weapons().get_sacred_weapon_skills().at(1).base_id, PESTLE);
}

TEST_F(SacredWeaponPictureTest, SleepingWeaponShowsItsMissingSpirits)
{
	openScreen<SacredWeaponActivateUI>(MIRROR);
	savePicture("sacred_sleeping");
	EXPECT_EQ(readLabel("ttfNeed"), "0/20");
}

TEST_F(SacredWeaponPictureTest, AwakenedWeaponIsPresented)
{
	// The screen only presents the weapon it is given, so the mirror can be shown without being
	// awakened.
	openScreen<SacredWeaponActivateSuccessUI>(MIRROR);
	tick(1); // until the scroll has opened
	savePicture("sacred_awake");
	EXPECT_EQ(readLabel("ttfName"), "照\n影\n镜");
}

TEST_F(SacredWeaponPictureTest, MaterialDetailsListTheWeaponsThatNeedIt)
{
	openScreen<SacredWeaponDetail>(ScreenArg{.number = WICK});
	savePicture("sacred_detail");
	// The details also name weapons that are asleep, such as the mirror.
	EXPECT_TRUE(isShownIn<SacredWeaponDetail>("照影镜+1"));
}

TEST_F(SacredWeaponPictureTest, BagShowsSpiritsAndMaterials)
{
	openScreen<SacredWeaponBagUI>();
	tick(0.5); // until all cells are drawn
	savePicture("sacred_bag");
	EXPECT_TRUE(isShownIn<SacredWeaponBagUI>(std::to_string(WICKS)));
}

TEST_F(SacredWeaponPictureTest, AdviceNamesTheSourcesOfSpirits)
{
	constexpr bool WITH_TITLE = true;
	openScreen<SacredWeaponAdviceUI>(BELL, WITH_TITLE);
	savePicture("sacred_advice");
	// The advice is opened for the bell, so it has to name the spirits of the bell and not the
	// weapon alone.
	EXPECT_TRUE(isShownIn<SacredWeaponAdviceUI>("龙吟钟之灵"));
	EXPECT_TRUE(isShownIn<SacredWeaponAdviceUI>("抽奖")) << "draws are a source";
}
