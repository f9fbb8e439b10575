#pragma once
#include <functional>

class Node;

// The four slots of the skill screen, with the skills that the hero can use in a fight. Slots count from 1.
class SkillSlots {
public:
	SkillSlots(Node &place, const std::function<void(int slot)> &onTapped);
	void refresh();
	Node *findSlot(int slot) const; // null if there is no such slot

private:
	Node &place; // its children are the slots
};
