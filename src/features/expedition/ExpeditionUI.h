#pragma once
#include "ui/RewardText.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

struct ExpeditionRow;

// The expedition's map with its barriers. A barrier that is passed shows its reward box.
class ExpeditionUI : public Screen<ExpeditionUI> {
public:
	static constexpr const char *NAME = "ExpeditionUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	Node *findTutorialTarget(const std::string &what) override;

private:
	enum class BoxState { closed, open };

	void renderPage(ListItem &cell, int pageNumber);
	void placeBarrier(Node &page, const ExpeditionRow &row);
	void placeBarrierButton(Node &page, const ExpeditionRow &row);
	void placeRewardBox(Node &page, const ExpeditionRow &row, BoxState state);
	void markPagesWithBoxes();
	void showSweepButton();
	void showGeneralFigure();
	void onBoxOpened(int barrier, const RewardItems &rewards);

	List<int> *pages = nullptr;
	int shownBarrier = 0; // the current barrier at the last refresh
	bool isOpeningBox = false; // a box was opened, and its rewards are about to be shown
	std::weak_ptr<Node> currentBarrierButton, closedBoxButton; // the latter belongs to the last box that is closed
};
