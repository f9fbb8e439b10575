#pragma once

// Plays a success animation such as "shengji_success" or "activate_success" once, in front of everything else.
// `heightAboveMiddle` is its distance above the middle of the screen.
void playSuccessAnimation(const char *animation, float heightAboveMiddle = 50);
