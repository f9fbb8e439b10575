/*
 * Drives the handbook screen against a fake server that answers each progress request with the
 * same three entries. The answer is installed before the screen opens, so the rows that the tests
 * look at come from these numbers. One test checks the rows and the alert behind their check
 * button, the other takes pictures of the pages.
 */
#include "engine/Gauge.h"
#include "engine/Label.h"
#include "features/GrownTest.h"
#include "features/handbook/HandbookUI.h"
#include "features/role/RoleController.h"
#include "net/messages/pt_13.h"
#include "ui/AlertManager.h"
#include "ui/Screens.h"
#include "ui/widgets/ListItem.h"

namespace {
template <class Test> class Handbook : public Grown<Test> {
protected:
	Handbook()
	{
		// The first entry has 30 of 120, which the row shows as 25 percent. The third has the goal
		// 0, which must give 0 percent and no division by zero.
		this->server().template answer<RequestHandbookProgress>([](Player &, const RequestHandbookProgress &) {
			return HandbookProgress{{{1, 30, 120}, {2, 20, 32}, {3, 3, 0}}};
		});
		HandbookUI::showDlg();
		this->tick(1);
	}
	void tapCheckButton(const Layout &row) // taps the button of this row
	{
		this->tap(*row.root()->find("btnCheck"));
		this->tick(0.3);
	}
};
using HandbookTest = Handbook<GameTest>;
using HandbookPictureTest = Handbook<GamePictureTest>;
}

TEST_F(HandbookTest, AdviceShowsDetailsOnlyForUnlockedFeatures)
{
	const auto row = [&](int index) -> Layout & { return findList("nodePowerList").get_item(index)->layout(); };
	EXPECT_EQ(row(1).node<Gauge>("sprProgress").percent(), 25);
	EXPECT_EQ(row(1).node<Label>("labelProgress").text(), "30");
	EXPECT_EQ(row(3).node<Gauge>("sprProgress").percent(), 0) << "an advice without a goal shows no progress";

	tapCheckButton(row(1));
	EXPECT_TRUE(isAlertActive());

	// The first alert has to go, or the last check would still find it.
	hideAlert();
	the<RoleController>().setOpenFunctions({});
	tapCheckButton(row(1));
	EXPECT_FALSE(isAlertActive());
}

TEST_F(HandbookPictureTest, AllPages)
{
	savePicture("handbook");
	tapCheckButton(findList("nodePowerList").get_item(1)->layout());
	tick(0.5);
	savePicture("handbook_detail");

	hideAlert();
	tap("tabLevel");
	tick(0.5);
	savePicture("handbook_levels");

	tap("tabRes");
	tick(0.5);
	savePicture("handbook_resources");
}
