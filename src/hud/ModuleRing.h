#pragma once
#include "engine/Node.h"
#include <map>
#include <span>

// The icons of the ring, in its order: the tags of their nodes.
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

// Where each of the icons that are open stands when the ring is out, from the button that unfolds it.
std::map<int, Vec2> modulePlaces(std::span<const int> open);

// The ring of features that folds out of a button in the corner of the town.
class ModuleRing {
public:
	// Its icons go into `place`; the bar at the foot of the screen makes room for them.
	ModuleRing(Node &place, Node &expanseBtn, Node &shade, Node &bar);

	bool folded() const { return mflag; }
	void onExpanse(); // a tap on the button
	void updateModuleInfo(); // its icons, anew
	void check_module_notice(); // their marks, and that of the button
	Node *icon(int module) const;
	Vec2 placeOf(int module) const; // where its icon stands or will stand: the button while the ring is folded

private:
	void unfold();
	void fold();
	void flyOut(Node &icon, Vec2 to);

	Node &place, &expanseBtn, &shade, &bar;
	bool mflag = true; // it is folded
	std::map<int, Vec2> modules;
};
