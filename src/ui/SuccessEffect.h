#pragma once

// Plays over everything, once, that something has succeeded: "shengji_success", "activate_success" ... So far over the
// middle of the screen.
void playSuccess(const char *movement, float raised = 50);
