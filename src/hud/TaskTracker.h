#pragma once

class Hud;

// Shows the current task and the NPC or picture for it. Without a task, the display stays unchanged.
void updateTaskInfo(const Hud &town);
void followCurrentTask(); // the hero walks to the task's goal, or the task screen opens
