#pragma once
#include "core/Event.h"
#include "features/general/GeneralLook.h"
#include "ui/Screen.h"

// The player has chosen how many books of a stack to use. The arguments are the stack's position in the list, from 1,
// and the number of books.
inline constexpr EventName<int, int> ON_GENERAL_MATERIAL_NUM_CHANGE{"ON_GENERAL_MATERIAL_NUM_CHANGE"};

// Raises a general's level with books.
class GeneralUpgradeUI : public Screen<GeneralUpgradeUI> {
public:
	static constexpr const char *NAME = "GeneralUpgradeUI";
	explicit GeneralUpgradeUI(const GeneralInfo &info) : info(info) {}

	void initUI() override;

private:
	void fillBooks();
	void renderBook(ListItem &cell, const DATA_GOODS_BRIEF &stack);
	void setBookCount(int position, int count);
	void showGeneral();
	void showUpgradePreview();
	void upgrade();

	GeneralInfo info;
	List<DATA_GOODS_BRIEF> *books = nullptr; // one cell for each stack
	std::map<int, int> chosen; // number of books by the stack's position in the list, from 1
};
