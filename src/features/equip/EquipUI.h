#pragma once
#include "features/equip/ComposePanel.h"
#include "features/equip/DecomposePanel.h"
#include "features/equip/EquipBag.h"
#include "features/equip/EquipRack.h"
#include "features/equip/EquipSelection.h"
#include "features/equip/InlayPanel.h"
#include "features/equip/QualityPanel.h"
#include "features/equip/StrengthenPanel.h"
#include "features/equip/WashPanel.h"
#include "ui/Screen.h"

// The workshop, where worn equipment is improved: one panel for each way to do so, beside the worn equipment.
class EquipUI : public Screen<EquipUI> {
public:
	static constexpr const char *NAME = "EquipUI";
	explicit EquipUI(const ScreenArg &opened = {}); // `opened.number` is an EquipTab

	static void showDlg(const ScreenArg &arg = {}); // only changes the tab if the workshop is already open
	static int getCurTab(); // returns an EquipTab, or 0 while the workshop is closed
	// These functions do nothing while the workshop is closed.
	static void select_strengthen_equip(int cell);
	static void updateInlayInfo(); // after a reply about jade stones
	static void selectDecomposeEquip(const DATA_GOODS_BRIEF &goods);

	void initUI() override;
	void finishAnimation() override;
	void destroy(bool keepTextures) override;
	Node *findTutorialTarget(const std::string &what) override;

	// For the workshop's panels
	using Screen::keepSubscription;
	using Screen::on;
	using Screen::onButton;
	void selectImprovableItem(); // after a change of the worn equipment: selects an item that can still be improved

private:
	struct Panels {
		explicit Panels(EquipUI &workshop);
		EquipRack rack;
		StrengthenPanel strengthen;
		ComposePanel compose;
		InlayPanel inlay;
		DecomposePanel decompose;
		QualityPanel quality;
		WashPanel wash;
		EquipBag bag;
	};

	void makeTabs();
	void showTabButtons();
	void showTab(int newTab);
	void showMoney();

	void refreshRackAndNotices();
	void onCellTapped(int cell);
	bool select(int cell); // returns false if the washed item has to stay selected
	void showItem(int cell); // marks it in the rack, and shows it in the panel of the open tab
	// Returns false if a wash isn't finished. If only the player's decision about its result is missing, this function
	// asks for it.
	bool mayLeaveWashedItem();

	const ScreenArg opened;
	std::optional<Panels> panels;
	Tab tabs;
	int tab = 0; // an EquipTab; 0 until the first one is shown
	EquipSelection selection;
};
