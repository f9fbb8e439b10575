/*
 * Runs goToFunction against real configuration tables but with recording screens. The fixture
 * registers an opener for seven screen names, and each opener writes its name and arguments into
 * openedScreen. A test unlocks functions through RoleController, navigates and then compares that
 * string or the floating message. The tables must be loaded before the first navigation, which the
 * fixture's constructor takes care of.
 */
#include "ui/Navigation.h"
#include "TextsIn.h"
#include "config/tables/OpenFunctionCfg.h"
#include "config/tables/ResCfg.h"
#include "core/Enums.h"
#include "engine/Label.h"
#include "features/role/RoleController.h"
#include "ui/Dialog.h"
#include "ui/UiFiles.h"
#include "ui/WidgetTest.h"

namespace {
struct Offer {
	std::string goods;
};

class NavigationTest : public WidgetTest {
protected:
	NavigationTest()
	{
		useGameFiles();
		the<OpenFunctionCfg>().load();
		the<ResCfg>().load();
		for(const std::string name :
			{"DungeonEntryUI", "RankUI", "EquipUI", "UnionUI", "UnionListUI", "CampWarUI", "MallUI"})
			the<Screens>().registerScreen(name, [this, name](const ScreenArg &arg) {
				// The string starts afresh with the name, then gains the number and the goods if
				// given: Rank with {2} becomes "RankUI 2", an Offer for the mall "MallUI lamp
				// oil".
				openedScreen = name;
				if(arg.number)
					openedScreen += " " + std::to_string(*arg.number);
				if(const auto *offer = arg.recordAs<Offer>())
					openedScreen += " " + offer->goods;
				if(arg.onBuilt)
					arg.onBuilt();
			});
	}
	// The text of the floating message.
	std::string messageText()
	{
		tick(0.2);
		return collectTexts(stage());
	}
	std::string openedScreen; // its name and its arguments
};
}

TEST_F(NavigationTest, OpensOnlyUnlockedFeatures)
{
	auto &role = the<RoleController>();
	// Clearing first makes an empty result mean that this very call opened nothing, not that an
	// earlier screen was kept.
	const auto screenFor = [&](std::optional<int> function, const ScreenArg &arg = {}) {
		openedScreen.clear();
		goToFunction(function, arg);
		return openedScreen;
	};

	EXPECT_EQ(screenFor(0, {41000201}), "DungeonEntryUI 41000201");
	// No function is unlocked yet, so Rank stays shut, while function 0 above opens regardless.
	EXPECT_EQ(screenFor(FunctionIDS::Rank), "");
	// The braces make an empty optional, which is different from function 0 and opens nothing.
	EXPECT_EQ(screenFor({}), "");
	EXPECT_TRUE(canGoToFunction(1) && canGoToFunction(9998) && canGoToFunction(9999) && !canGoToFunction(2));
	EXPECT_EQ(getFunctionIconName(0), std::string("juese"));
	EXPECT_EQ(getFunctionIconName(FunctionIDS::Pack), std::string("duanzao"));

	role.setOpenFunctions({FunctionIDS::Rank, FunctionIDS::StrengthenDecompose, FunctionIDS::Union,
						   FunctionIDS::CampWar, FunctionIDS::Chat});
	EXPECT_EQ(screenFor(FunctionIDS::Rank, {2}), "RankUI 2");
	EXPECT_EQ(screenFor(FunctionIDS::Chat), ""); // has no screen
	EXPECT_EQ(screenFor(FunctionIDS::CampWar), ""); // the level of the barracks is too low
	EXPECT_EQ(screenFor(FunctionIDS::Union), "UnionListUI");
	// The same function leads to the list of unions without a guild id and to the own union with
	// one.
	role.getRoleInfo().guild_id = ObjId(1);
	EXPECT_EQ(screenFor(FunctionIDS::Union), "UnionUI");

	bool isBuilt = false;
	// The 4 comes from the navigation itself, as the caller passes no number. The callback must
	// still reach the opener.
	EXPECT_EQ(screenFor(FunctionIDS::StrengthenDecompose, {.onBuilt = [&] { isBuilt = true; }}), "EquipUI 4");
	EXPECT_TRUE(isBuilt);
}

TEST_F(NavigationTest, EveryFeatureOpensWithoutAnError)
{
	std::vector<int16_t> functions;
	for(int function = 2001; function <= 2076; function++)
		functions.push_back(function);
	the<RoleController>().setOpenFunctions(functions);
	// Ids outside the unlocked range, even a negative one, must not throw either.
	functions.insert(functions.end(), {-1, 0, 1, 9998, 9999});
	for(int function : functions)
		EXPECT_NO_THROW(goToFunction(function)) << function;

	goToFunction(FunctionIDS::Mall, {.record = Offer{"lamp oil"}});
	EXPECT_EQ(openedScreen, "MallUI lamp oil");
	EXPECT_ANY_THROW(goToFunction(FunctionIDS::Mall, {.record = 7}));
	// A misspelt name throws, whereas the unregistered TowerUI in the next test only leads to a
	// message.
	EXPECT_ANY_THROW(the<Screens>().show("MaillUI"));
}

TEST_F(NavigationTest, MissingScreenShowsAMessage)
{
	EXPECT_FALSE(the<Screens>().showIfRegistered("TowerUI"));
	the<RoleController>().setOpenFunctions({FunctionIDS::Chat}); // a function without a screen
	goToFunction(FunctionIDS::Chat);
	// Navigating to an unlocked function without a screen is silent; only a direct show() reports
	// it.
	EXPECT_EQ(messageText(), "");
	the<Screens>().show("TowerUI");
	EXPECT_EQ(messageText(), text("common.function_not_open"));
}

TEST_F(NavigationTest, ClosesDialogsOnlyIfAnotherScreenOpens)
{
	const auto dialog = std::make_shared<Dialog>(getDialogInfo("MailUI"));
	dialog->show();
	// Rank is locked, so nothing opens and the dialog stays despite the last argument. The next
	// call opens a screen but leaves that argument out. Only both together close the dialog.
	goToFunction(FunctionIDS::Rank, {}, true);
	goToFunction(0);
	EXPECT_TRUE(dialog->isShow());
	goToFunction(0, {}, true);
	EXPECT_FALSE(dialog->isShow());
}

TEST_F(NavigationTest, ShowsAtWhichPlayerLevelAFeatureUnlocks)
{
	const OpenFunctionRow *lockedFunction = nullptr;
	// Nothing is unlocked in this test, so any row with a required level will do. The loop keeps
	// the last one.
	for(auto &[id, row] : the<OpenFunctionCfg>().all())
		if(row.open_lv > 0)
			lockedFunction = &row;
	ASSERT_TRUE(lockedFunction);
	goToFunction(lockedFunction->id);
	EXPECT_EQ(messageText(), text("common.function_open_by_lv", lockedFunction->name, lockedFunction->open_lv));
}
