#pragma once
#include <map>

// The worn item that is selected in each tab of the workshop, as the number of its cell.
//
// The tabs for composing and decomposing don't show the worn equipment. While one of them is open, each update selects
// for inlaying what is selected for strengthening.
class EquipSelection {
public:
	void selectDefaults(); // must be called first
	void select(int tab, int cell);

	int getCell(int tab) const;
	// Returns the selected cell if its item can still be improved. Otherwise the first one whose item can be improved,
	// or again the selected cell if there is none.
	int findImprovableCell(int tab) const;

private:
	std::map<int, int> cells; // by tab
};
