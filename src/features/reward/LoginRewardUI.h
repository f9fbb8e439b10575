#pragma once
#include "engine/Layout.h"
#include "ui/Screen.h"
#include "ui/UnwantedTaps.h"
#include <array>

class RoleGraph;

// The gifts of the first seven days, on a card each for days one, two, three and seven. A tap on a card opens its
// details.
class LoginRewardUI : public Screen<LoginRewardUI> {
public:
	static constexpr const char *NAME = "LoginRewardUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	static constexpr int CARDS = 4;
	struct Card {
		Node *place;
		std::shared_ptr<Layout> layout;
	};

	void createCard(int card);
	void showCardState(int card);
	void showCardButton(int card);
	void onCardTapped(int card);
	void openCard(int card);
	void closeCard();
	void moveCard(int card, int positionTag, int opacity);
	void createDetail(int card);
	void showDetail();
	void showDetailPicture();
	Card &getCard(int card) { return cards[card - 1]; }

	std::array<Card, CARDS> cards;
	std::shared_ptr<Layout> detail; // the details of the open card
	int openedCard = 0; // 0 for none
	bool isMoving = false;
	DoubleTapFilter taps; // a quick second tap on a card would close it again
};
