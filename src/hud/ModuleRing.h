#pragma once
#include "engine/Node.h"
#include <map>
#include <span>

class TownIcon;

// The icons of the ring, in this order. The values are the tags of their nodes.
enum Module {
	Module_pack = 1,
	Module_weapon,
	Module_strengthen,
	Module_skill,
	Module_mount,
	Module_wing,
	Module_general,
	Module_camp,
	Module_attform,
	Module_shining,
	Module_handbook,
	Module_mall,
	Module_task,
	Module_union
};

// The places of the open functions' icons in the unfolded ring, relative to its button.
std::map<int, Vec2> moduleIconPositions(std::span<const int> openModuleIds);

// The ring of features that folds out of a button in the corner of the town.
class ModuleRing {
public:
	// The icons are added to `place`. `bar`, at the bottom of the screen, slides away to make room for them.
	ModuleRing(Node &place, Node &expanseBtn, Node &shade, Node &bar);

	bool isFolded() const { return folded; }
	void foldOrUnfold(); // called when the player taps the button
	void updateModuleInfo(); // creates the icons again
	void check_module_notice(); // updates the marks of the icons and of the button
	// Where the icon of a newly opened function flies to. While the ring is folded, it always flies to the button.
	Vec2 getLandingPosition(int module) const;

private:
	TownIcon *findIcon(int module) const;

	Node &place, &expanseBtn, &shade, &bar;
	bool folded = true;
	std::map<int, Vec2> unfoldedPositions; // of the current icons, by module
};
