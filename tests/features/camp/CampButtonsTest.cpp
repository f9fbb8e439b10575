/*
 * Runs two shared checks over one table of screen openers for the camp and the camp war: one
 * presses buttons, the other loses the connection while requests are running. Both start from a
 * grown player whose barracks have level 3 and two extra visitors, a soldier and a merchant.
 */
#include "features/EveryButton.h"
#include "features/GrownTest.h"
#include "features/camp/CampController.h"
#include "features/camp/CampUI.h"
#include "features/campwar/CampWarInviteUI.h"
#include "features/campwar/CampWarUI.h"
#include "gameserver/Barracks.h"

namespace {
class CampButtonsTest : public Grown<EveryButton> {
protected:
	CampButtonsTest() : Grown(45, 500000)
	{
		barracksOf(player()).level = 3;
		for(auto type : {VisitorType::VISITOR_TYPE_SOLDIER, VisitorType::VISITOR_TYPE_MERCHANT})
			addVisitor(player(), type, 1);
	}
	static void showNamed(const char *name) { the<Screens>().show(name); }

	// Both tests take the whole table, so one new row here puts a screen under both checks.
	static inline const TestedScreen SCREENS[] = {
		{"barracks", [] { CampUI::showDlg(); }},		   {"manager", [] { showNamed("CampManagerUI"); }},
		{"pedlar", [] { showNamed("CampBusinessUI"); }},	 {"next level", [] { showNamed("CampUpgradeUI"); }},
		{"help", [] { showNamed("CampAboutUI"); }},		{"war", [] { CampWarUI::showDlg(); }},
		{"veins", [] { showNamed("CampWarResUI"); }},	   {"war with a vein", [] { CampWarUI::showDlg(); }},
		{"helpers", [] { CampWarInviteUI::showDlg(1); }}, {"attacks", [] { showNamed("CampWarDLogUI"); }},
		{"rules", [] { showNamed("CampWarAboutUI"); }},
	};
};
}

TEST_F(CampButtonsTest, EveryButtonCanBePressed)
{
	pressAll(SCREENS);
}

TEST_F(CampButtonsTest, NoScreenStaysLockedAfterALostConnection)
{
	disconnectDuringRequests(SCREENS);
}
