#pragma once
#include "engine/Layout.h"
#include <array>

class EquipUI;
class Icon;

// The eight pieces of equipment that the hero wears, shown beside the workshop's panels.
class EquipRack {
public:
	EquipRack(EquipUI &workshop, std::function<void(int cell)> tapped);

	void draw(int tab, int selected); // marks the pieces that this tab can improve
	void drawCell(int tab, int cell);
	void select(int cell);
	Node &cellNode(int cell) { return form(cell).node("btnCell"); }

private:
	Layout &form(int cell);
	std::array<std::shared_ptr<Layout>, 8> cells; // one for each cell, starting with the hat
};

bool isCellOpen(int cell); // whether the hero's level unlocks the cell

// Replaces the content of a node with an icon. If the node already shows an icon with the same id, that icon stays, so
// that its glow isn't interrupted.
void keepIcon(Node &place, int what, const std::function<std::shared_ptr<Icon>()> &make);
