#pragma once
#include "ui/widgets/List.h"

// A place where a material is found. To show a list of all places, with rows that lead there when tapped:
//
//	sources = &showMaterialSources(node("nodeMaterial"), goodsId);
struct MaterialSource {
	int barrier = 0;
	std::string word; // for sources other than barriers: arenashop, draw, multicopy or drawspec
};
std::vector<MaterialSource> getMaterialSources(int goodsId); // sorted: barriers come first

struct SourceListOptions {
	int missingCount = 1; // number of items that the player still lacks; the barriers' screen shows it
	std::function<void()> onBarrierTapped = {}; // called when a barrier is tapped, even if it is still locked
	std::function<void(int barrier)> openBarrier = {}; // called instead of opening the barrier's series
};
// Sets up an existing list so that it shows the sources, and a tap leads to them.
void setUpSourceList(List<MaterialSource> &list, int goodsId, SourceListOptions options = {});
// Replaces the content of the node with the material, its name and the list of its sources.
List<MaterialSource> &showMaterialSources(Node &parent, int goodsId, SourceListOptions options = {});
