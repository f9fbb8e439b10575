#pragma once
#include <memory>
#include <string>

class Graph;
class Node;
class ObjMgr;
class RoleGraph;

// What a human figure wears, by the ids of the role's record; 0 for none. What it wore before goes.
struct Dress {
	int wing = 0, title = 0, jadeStones = 0, weapon = 0;
};
void dress(Graph &figure, const Dress &what);
// On a bone, in place of what hangs there; 0 for nothing. The same one just moves on.
void hang(Graph &figure, const std::string &bone, int resId);
// For whoever will stand in the next scene: else he would be there without it for a moment.
void requestFinery(ObjMgr &preloads, const Dress &what, int career);
// A title floats above him, which suits few screens.
Dress wornByHero(bool withTitle = true);

// The player's hero as screens show him.
std::shared_ptr<RoleGraph> heroFigure(bool withTitle = false);
void lightGround(Node &place, float scale); // below a figure that is added next
