#pragma once
#include "engine/Layout.h"
#include <array>

class EquipUI;
class Icon;

// The eight pieces of equipment that the hero wears, shown beside the workshop's panels.
class EquipRack {
public:
	EquipRack(EquipUI &workshop, std::function<void(int cell)> onTapped);

	void draw(int tab, int selected); // marks the pieces that this tab can improve
	void drawCell(int tab, int cell);
	void select(int cell);
	Node &getCellNode(int cell) { return getCellLayout(cell).node("btnCell"); }

private:
	Layout &getCellLayout(int cell);
	std::array<std::shared_ptr<Layout>, 8> cells; // one for each cell, starting with the hat
};

bool isEquipCellUnlocked(int cell); // whether the hero's level unlocks the cell

// Replaces the content of a node with an icon. If the node already shows an icon with the same id, that icon stays, so
// that its glow isn't interrupted.
void replaceIconIfChanged(Node &parent, int iconId, const std::function<std::shared_ptr<Icon>()> &createIcon);
