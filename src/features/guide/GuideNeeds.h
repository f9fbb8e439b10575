#pragma once

struct TaskGuides;

// Which guides a player still needs: by what he was taught, how far he has come and where his tasks stand.

bool isDone(int guide); // he was led through it
void setDone(int guide);
bool isPutOff(int guide); // to another day, on which he can do what it teaches
void putOff(int guide);
bool mayShow(int guide);

struct DueGuide {
	int guide = 0, step = 0; // from which on
};
DueGuide dueFor(const TaskGuides &it); // what the task's state calls for; 0 for nothing
