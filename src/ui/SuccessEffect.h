#pragma once

class Node;

// Plays over everything, once, that something has succeeded: "shengji_success", "activate_success" ... In the middle of
// the screen, or at the foot of the thing that it tells of.
void playSuccess(const char *movement, const Node *thing = nullptr);
