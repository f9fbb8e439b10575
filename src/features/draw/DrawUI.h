#pragma once
#include "features/draw/DrawCard.h"
#include "features/draw/DrawMusic.h"
#include "ui/RewardText.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

class DrawStage;

// The lottery: a card for each pool, the secret pool for VIPs, and the animation of a draw.
class DrawUI : public Screen<DrawUI> {
public:
	static constexpr const char *NAME = "DrawUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;
	Node *findTutorialTarget(const std::string &button) override;

	void onRecvDraw(const DrawResult &result);
	// Enables all draw buttons if the player lacks money. After any other refusal, a tapped draw button stays disabled.
	void onDrawRefused(bool lacksMoney);

private:
	void createCards();
	void createFeaturedList();
	void showTickets();
	void showSecretPool();
	void drawFromSecretPool();
	void toggleSkipAnimation();
	void enableDraws(); // enables all draw buttons
	void setDrawEnabled(DrawKind kind, bool isEnabled);
	void playAnimation(const DrawResult &result);
	void onAnimationEnded(const DrawResult &result);
	void drawAgain();
	void closeAnimation();

	std::vector<std::unique_ptr<DrawCard>> cards; // the breeze pool's card is always the first
	List<RewardItem> *featured = nullptr;
	bool skipsAnimation = false;
	DrawKind lastKind = DrawKind::breeze;
	bool isRepeatedDraw = false; // whether the player has requested this draw with the button "draw again"
	DrawMusic music;
};
