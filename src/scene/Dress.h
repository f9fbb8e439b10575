#pragma once
#include <memory>
#include <string>

class Graph;
class Node;
class ObjMgr;
class RoleGraph;

// Visible equipment of a human figure: the ids from its player's data, 0 for none.
struct Dress {
	int wing = 0, title = 0, jadeStones = 0, weapon = 0;
};
void dress(Graph &figure, const Dress &equipment); // replaces the previous equipment
// Attaches a resource to a bone of the figure, instead of the previous resource. If `resId` is 0, the bone stays empty.
// If the same resource is already attached, its animation goes on.
void attachResource(Graph &figure, const std::string &bone, int resId);
// Preloads equipment for the next scene. Otherwise, the figure would appear without it for a moment.
void preloadEquipment(ObjMgr &preloads, const Dress &equipment, int career);
// The equipment of the player's hero. Most screens leave out his title, since it floats above the figure.
Dress getHeroEquipment(bool withTitle = true);

// A figure of the player's hero, for screens.
std::shared_ptr<RoleGraph> createHeroFigure(bool withTitle = false);
// Lights the ground; call before adding the figure, which is drawn in front of the light.
void addGroundLight(Node &parent, float scale);
