#pragma once
#include "ui/Screen.h"

class ListItem;
template <class T> class List;
struct TrialBarrierRow;
struct TrialDungeonRow;

// One gate of the trials, with a ring to tap for each difficulty.
class TrialDungeonUI : public Screen<TrialDungeonUI> {
public:
	static constexpr const char *NAME = "TrialDungeonUI";

	explicit TrialDungeonUI(const TrialBarrierRow &trial) : trial(trial) {}
	void initUI() override;
	void refresh() override;
	Node *findTutorialTarget(const std::string &what) override;

private:
	const TrialBarrierRow &trial;
	List<const TrialDungeonRow *> *rings = nullptr;
};
