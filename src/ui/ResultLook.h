#pragma once

class Node;

// What the results of fights and games share.
void showHeroInRays(Node &rays, Node &half); // half the player's figure, before a light that turns
void hidePeople(bool on = true); // of the scene, until the next one: else they and their names shine through
