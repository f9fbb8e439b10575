#pragma once
#include "ui/Screen.h"

class ListItem;
template <class T> class List;
struct TrialBarrierRow;
struct TrialDungeonRow;

// A gate from near: each of its rings leads to a harder fight.
class TrialDungeonUI : public Screen<TrialDungeonUI> {
public:
	static constexpr const char *NAME = "TrialDungeonUI";

	explicit TrialDungeonUI(const TrialBarrierRow &trial) : trial(trial) {}
	void initUI() override;
	void refresh() override;
	Node *pointAt(const std::string &what) override;

private:
	const TrialBarrierRow &trial;
	List<const TrialDungeonRow *> *rings = nullptr;
};
