#pragma once
#include "net/messages/pt_15.h"
#include "ui/Screen.h"

// Shows how a worn item passes its strengthening on to a new item: first both items as they were, then the strengthened
// new item, and the jade stones that the player gets back. The screen closes by itself.
class EquipInheritUI : public Screen<EquipInheritUI> {
public:
	static constexpr const char *NAME = "EquipInheritUI";
	explicit EquipInheritUI(const EquipmentUpgradesTransferred &result) : result(result) {}

	void initUI() override;

private:
	void tipsEquip(Layout &form, const DATA_GOODS_BRIEF &item, bool showsWingBonus);
	void showHole(Layout &form, int hole, int openHoles, int stone);
	void flashThenShowResult();
	void showResult();
	void showReturnedStones();

	const EquipmentUpgradesTransferred result;
	std::shared_ptr<Layout> before, after;
};
