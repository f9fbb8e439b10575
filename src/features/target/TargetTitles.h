#pragma once
#include "features/target/TargetController.h"
#include "ui/widgets/List.h"

bool anyTargetWaits(); // whether a reward can be claimed

// The list of growth targets, with a chest on those whose reward can be claimed.
class TargetTitles {
public:
	TargetTitles(Node &place, std::function<void(const Target &)> show);

	// Selects the first target whose reward can be claimed, else the one at `otherwise`. False if there are no targets.
	bool fill(int otherwise = 1);
	int chosen() const { return list.get_selectedIndex(); } // from 1

private:
	List<Target> &list;
};
