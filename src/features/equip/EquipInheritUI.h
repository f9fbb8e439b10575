#pragma once
#include "net/messages/pt_15.h"
#include "ui/Screen.h"

// How a worn item handed its strengthening on: both as they were, then the new one as it is, and the stones that came
// back. It closes by itself.
class EquipInheritUI : public Screen<EquipInheritUI> {
public:
	static constexpr const char *NAME = "EquipInheritUI";
	explicit EquipInheritUI(const SCMD15018 &result) : result(result) {}

	void initUI() override;

private:
	void tipsEquip(Layout &form, const DATA_GOODS_BRIEF &item, bool withWing);
	void showHole(Layout &form, int hole, int open, int stone);
	void flash();
	void showResult();

	const SCMD15018 result;
	std::shared_ptr<Layout> before, after;
};
