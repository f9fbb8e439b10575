#pragma once
#include "features/target/TargetController.h"
#include "ui/widgets/List.h"

bool anyTargetWaits();

// The list of growth targets, with a chest on those whose reward can be claimed.
class TargetTitles {
public:
	TargetTitles(Node &place, std::function<void(const Target &)> show);

	// Updates the list, and selects the first target whose reward can be claimed, else the one at `otherwise`. Returns
	// false if there are no targets.
	bool fill(int otherwise = 1);
	int chosen() const { return list.get_selectedIndex(); } // counted from 1

private:
	List<Target> &list;
};
