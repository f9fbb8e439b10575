#pragma once
#include <memory>
#include <string>

class Graph;
class Node;
class ObjMgr;
class RoleGraph;

// Visible equipment of a human figure, by the ids in the role's data; 0 for none. `dress` replaces the previous
// equipment.
struct Dress {
	int wing = 0, title = 0, jadeStones = 0, weapon = 0;
};
void dress(Graph &figure, const Dress &what);
// Attaches a resource to a bone and replaces the previous one; 0 only removes that. If the same resource is already
// attached, its animation goes on.
void hang(Graph &figure, const std::string &bone, int resId);
// Preloads equipment for the next scene, or a figure would appear without it for a moment.
void requestFinery(ObjMgr &preloads, const Dress &what, int career);
// The title floats above the figure, which doesn't suit most screens.
Dress wornByHero(bool withTitle = true);

// A figure of the player's hero, for screens.
std::shared_ptr<RoleGraph> heroFigure(bool withTitle = false);
void lightGround(Node &place, float scale); // call before adding the figure
