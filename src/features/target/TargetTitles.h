#pragma once
#include "features/target/TargetController.h"
#include "ui/widgets/List.h"

bool hasClaimableTarget();

// The list of growth targets, with a chest on those whose reward can be claimed.
class TargetTitles {
public:
	TargetTitles(Node &parent, std::function<void(const Target &)> onSelected);

	// Updates the list, and selects the first target whose reward can be claimed, else the one at `defaultPosition`.
	// Returns false if there are no targets.
	bool updateAndSelectTarget(int defaultPosition = 1);
	int getSelectedPosition() const { return list.get_selectedIndex(); } // counted from 1

private:
	List<Target> &list;
};
