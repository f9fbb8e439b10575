#pragma once
#include "ui/widgets/List.h"

// A list of places where a material is found. A tap on one leads there:
//
//	sources = &showMaterialSources(node("nodeMaterial"), goodsId);
struct MaterialSource {
	int barrier = 0;
	std::string word; // if it isn't a barrier: arenashop, draw, multicopy or drawspec
};
std::vector<MaterialSource> sourcesOf(int goodsId); // the barriers first

struct SourceTrip {
	int need = 1; // how many are still missing, for the barriers' screen; 0 if there are enough
	std::function<void()> leaving = {}; // called when a barrier is tapped, even if it is still locked
	std::function<void(int barrier)> toBarrier = {}; // called instead of opening the barrier's series
};
// Makes a screen's own list show the sources and lead to them.
void leadToSources(List<MaterialSource> &list, int goodsId, SourceTrip trip = {});
// Shows the material, its name and the list of sources, in place of everything else in the node.
List<MaterialSource> &showMaterialSources(Node &place, int goodsId, SourceTrip trip = {});
