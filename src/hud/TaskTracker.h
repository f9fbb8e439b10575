#pragma once

class Hud;

// The task at hand: whom or what it leads to. It keeps what it shows while there is none.
void updateTaskInfo(const Hud &town);
void followCurrentTask(); // the hero walks there, or the player is shown the task
