#pragma once
#include "engine/Layout.h"
#include <array>

class EquipUI;
class Icon;

// The eight pieces that the hero wears, beside whatever the workshop does with them.
class EquipRack {
public:
	EquipRack(EquipUI &workshop, std::function<void(int cell)> tapped);

	void draw(int tab, int selected); // with the marks of that tab
	void drawCell(int tab, int cell);
	void select(int cell);
	Node &cellNode(int cell) { return form(cell).node("btnCell"); }

private:
	Layout &form(int cell);
	std::array<std::shared_ptr<Layout>, 8> cells; // from the hat on
};

bool isCellOpen(int cell); // for the hero's level

// An icon alone in its place. One that was made there for the same stays, so that its glow goes on.
void keepIcon(Node &place, int what, const std::function<std::shared_ptr<Icon>()> &make);
