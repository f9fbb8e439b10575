#pragma once
#include "ui/widgets/List.h"

// Where a material is found, as boards on a signpost whose taps lead there:
//
//	sources = &showMaterialSources(node("nodeMaterial"), goodsId);
struct MaterialSource {
	int barrier = 0;
	std::string word; // for what is no barrier: arenashop, draw, multicopy, drawspec
};
std::vector<MaterialSource> sourcesOf(int goodsId); // the barriers first

struct SourceTrip {
	int need = 1; // how many are still wanted, for the screen of the barriers; none when there are enough
	std::function<void()> leaving = {}; // a barrier's board was tapped, whether or not it is open yet
	std::function<void(int barrier)> toBarrier = {}; // in place of its series
};
// For a list of a screen's own: what its boards show, and where a tap leads.
void leadToSources(List<MaterialSource> &list, int goodsId, SourceTrip trip = {});
// The material with its name, and the post beside it, in place of what stood there.
List<MaterialSource> &showMaterialSources(Node &place, int goodsId, SourceTrip trip = {});
