#pragma once
#include "ui/widgets/List.h"

// Icons of functions (FunctionIDS, 0 for the character) in a row that scrolls; one of them is chosen.
class FunctionStrip {
public:
	struct Choice {
		int index; // from 1
		int function;
		bool byCode;
	};
	FunctionStrip(Node &place, std::vector<int> functions, int perPage, std::function<void(Choice)> onChoice);
	void choose(int index, bool silent) { icons->click_item(index, silent); }

private:
	List<int> *icons;
};
