#pragma once

class Node;

// Shows the hero in front of rays of light, for the result screens of fights and games.
void showHeroInRays(Node &raysParent, Node &portraitParent);
// Hides the people in the current scene, who would otherwise show through the result screen.
void hideSceneFigures(bool hidden = true);
