#pragma once

struct TaskGuides;

// These functions tell which guides the player still needs. This depends on the finished guides, the player's level and
// the states of the tasks.

bool isGuideDone(int guide);
void setGuideDone(int guide);
bool isGuidePostponed(int guide); // postponed to a day on which its feature is open
void postponeGuide(int guide);
bool canShowGuide(int guide);
bool needsEquipLesson(); // the player still has to learn how to put on equipment from the bag

struct DueGuide {
	int guide = 0, step = 0; // the step to start with
};
DueGuide findDueTaskGuide(const TaskGuides &taskGuides); // the guide for the task's current state; 0 for none
