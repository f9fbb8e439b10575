#pragma once
#include "features/draw/DrawCard.h"
#include "features/draw/DrawMusic.h"
#include "ui/RewardText.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

class DrawStage;

// The lottery: a card for each pool, the secret for those who are VIPs, and the stage on which a draw is played.
class DrawUI : public Screen<DrawUI> {
public:
	static constexpr const char *NAME = "DrawUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;
	Node *pointAt(const std::string &button) override;

	void onRecvDraw(const DrawResult &result);
	void onRefused(bool lacksMoney); // who has too little may try again

private:
	void showTickets();
	void showSecret();
	void drawSecret();
	void switchSkip();
	void enableDraws();
	void enableDraw(DrawKind kind, bool on);
	void play(const DrawResult &result);
	void played(const DrawResult &result);
	void drawAgain();
	void leaveStage();

	std::vector<std::unique_ptr<DrawCard>> cards;
	List<RewardItem> *featured = nullptr;
	bool skips = false; // the results show at once
	DrawKind lastKind = DrawKind::breeze;
	bool again = false; // it was asked for once more, from the stage
	DrawMusic music;
};
