#pragma once

struct Guide;

// These functions find out which step of a guide fits what is on the screen. The first step has the number 1.

// The step after this one. Steps whose control doesn't exist may be skipped. After the last step, the result is greater
// than the number of steps.
int findNextStep(const Guide &guide, int stepNumber);
// The step nearest to this one whose control is in front of the player; 0 for none.
int findStepOnScreen(const Guide &guide, int stepNumber);
// The guide that must run before this step, because the player lacks what it provides; 0 for none. For example, the
// player may have closed the game during that guide.
int findMissingGuide(const Guide &guide, int stepNumber);
