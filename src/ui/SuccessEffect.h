#pragma once

// Plays a success animation such as "shengji_success" or "activate_success" once, in front of everything else. `raised`
// is its distance above the middle of the screen.
void playSuccess(const char *movement, float raised = 50);
