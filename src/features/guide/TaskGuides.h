#pragma once
#include "features/guide/GuideTable.h"

// The guides for one of a new player's first tasks. A task with a fight has one guide for accepting it and going there,
// and one for handing it in.
struct TaskGuides {
	int task;
	int start, finish; // the same guide if the task is only a talk
	// The place on the map where the fight is entered, and what the lamp keeper says there. Null for a talk.
	const char *place = nullptr, *textAtPlace = nullptr;

	bool isOnlyTalk() const { return start == finish; }
};

std::span<const TaskGuides> allTaskGuides();
bool isTaskGuide(int guide);
std::vector<Guide> createTaskGuides(); // for the table of all guides
