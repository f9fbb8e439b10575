#pragma once
#include "ui/Screen.h"
#include "ui/widgets/List.h"

struct TrialBarrierRow;

// The gates of the trials.
class TrialBarrierUI : public Screen<TrialBarrierUI> {
public:
	static constexpr const char *NAME = "TrialBarrierUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	Node *findTutorialTarget(const std::string &what) override; // the first gate that the player can enter

private:
	static void renderGate(ListItem &cell, const TrialBarrierRow &trial);
	static void onGateTapped(const TrialBarrierRow &trial, const ListItem &cell);

	List<const TrialBarrierRow *> *gates = nullptr;
};
