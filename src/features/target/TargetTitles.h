#pragma once
#include "features/target/TargetController.h"
#include "ui/widgets/List.h"

bool anyTargetWaits(); // with its reward

// The column of growth targets: each with its title, and a chest while its reward waits.
class TargetTitles {
public:
	TargetTitles(Node &place, std::function<void(const Target &)> show);

	// The first whose reward waits is chosen, or else this one. False when there is none at all.
	bool fill(int otherwise = 1);
	int chosen() const { return list.get_selectedIndex(); } // from 1

private:
	List<Target> &list;
};
