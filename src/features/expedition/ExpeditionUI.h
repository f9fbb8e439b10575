#pragma once
#include "ui/RewardText.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

struct ExpeditionRow;

// The country ahead on a table of sand, with the generals' way from barrier to barrier. Where they have won, a box
// waits.
class ExpeditionUI : public Screen<ExpeditionUI> {
public:
	static constexpr const char *NAME = "ExpeditionUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	Node *pointAt(const std::string &what) override;

private:
	void renderPage(ListItem &cell, int page);
	void placeBarrier(Node &page, const ExpeditionRow &row);
	void placeEntry(Node &page, const ExpeditionRow &row, bool isNext, bool closed);
	void placeBox(Node &page, const ExpeditionRow &row, bool open);
	void showWaitingBoxes();
	void showSweep();
	void showAdviser();
	void openBox(int barrier, const RewardItems &rewards);

	List<int> *pages = nullptr;
	int current = 0; // the barrier at which the map was opened last
	bool opening = false; // a box: what it held is about to show
	std::weak_ptr<Node> entry, box; // of the current barrier; the last that is still closed
};
