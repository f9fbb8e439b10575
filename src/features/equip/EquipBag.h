#pragma once
#include "features/pack/PackUI.h"

// The bag in the workshop. Some tabs show it, each with other items.
class EquipBag {
public:
	explicit EquipBag(Node &place);
	void showForComposing(); // A tap chooses the material.
	void showJadeStones(); // A tap shows the stone's tip.
	void destroy() { pack.destroy(); } // must be called when the workshop closes

private:
	void onItemTapped(const DATA_GOODS_BRIEF &item, ListItem &cell);

	PackUI &pack;
	bool isComposing = false;
};
