#pragma once

class DialogUI;

// The player's command cards, beside the pages of the camp war. While the player holds the icon, a tip tells when the
// next card comes.
class CommandCards {
public:
	explicit CommandCards(const DialogUI &screen);
	void refresh();
	void askToBuyCard();

private:
	void showCardTip();

	const DialogUI &screen;
};
