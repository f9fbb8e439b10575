#pragma once
#include "ui/widgets/List.h"

// A scrolling row of icons for functions (FunctionIDS, 0 for the character). One of them is selected.
class FunctionStrip {
public:
	struct Choice {
		int position; // from 1
		int function;
		bool byCode;
	};
	FunctionStrip(Node &place, std::vector<int> functions, int perPage, std::function<void(Choice)> onChoice);
	void selectIcon(int position, bool silent) { icons->click_item(position, silent); }

private:
	List<int> *icons;
};
