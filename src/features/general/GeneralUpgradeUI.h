#pragma once
#include "core/Event.h"
#include "features/general/GeneralLook.h"
#include "ui/Screen.h"

// So many books of the stack in this place of the upgrade screen are to be read; 0: none.
inline constexpr EventName<int, int> ON_GENERAL_MATERIAL_NUM_CHANGE{"ON_GENERAL_MATERIAL_NUM_CHANGE"};

// A general reads books and rises by them.
class GeneralUpgradeUI : public Screen<GeneralUpgradeUI> {
public:
	static constexpr const char *NAME = "GeneralUpgradeUI";
	explicit GeneralUpgradeUI(const GeneralInfo &info) : info(info) {}

	void initUI() override;

private:
	void fillBooks();
	void renderBook(ListItem &cell, const DATA_GOODS_BRIEF &stack);
	void choose(int place, int count);
	void showHeader();
	void showPreview();
	void upgrade();

	GeneralInfo info;
	List<DATA_GOODS_BRIEF> *books = nullptr; // a stack each
	std::map<int, int> chosen; // how many of each, by its place in the list
};
