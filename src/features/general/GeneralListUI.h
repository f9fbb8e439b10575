#pragma once
#include "features/general/GeneralLook.h"
#include "ui/Screen.h"

class ScrollView;

// All generals of the game: first those the player has, below them the others.
class GeneralListUI : public Screen<GeneralListUI> {
public:
	static constexpr const char *NAME = "GeneralListUI";

	void initUI() override;
	void refresh() override;

private:
	void buildSeparator();
	void fillCell(Node &cell, const GeneralRow &general);
	Node &getOrCreateCell(const GeneralRow &general);
	void arrangeCells();
	float placeGroupAndGetTop(Node &group, const std::vector<const GeneralRow *> &generals, float bottom);

	ScrollView *view = nullptr;
	Node *won = nullptr, *others = nullptr, *separator = nullptr;
	std::map<int, Node *> cells; // by the id of the general's table row
	List<AttrValue> *attributes = nullptr;
};
