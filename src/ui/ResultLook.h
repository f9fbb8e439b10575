#pragma once

class Node;

// Shared by the result screens of fights and games.
void showHeroInRays(Node &rays, Node &half); // shows the hero's portrait in front of turning rays
// Hides the people in the current scene, who would otherwise show through the result screen.
void hidePeople(bool on = true);
