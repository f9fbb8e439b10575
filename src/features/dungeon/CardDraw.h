#pragma once
#include <set>
#include <vector>

enum class CardRow { free, gold };

// The rules for drawing reward cards: which of them can still be requested, and what the exit button does. The server
// confirms each card, and decides what it shows. Positions in a row count from 1.
class CardDraw {
public:
	static constexpr int CARDS_PER_ROW = 4;

	CardDraw() = default;
	CardDraw(int freeDraws, int goldDraws) : freeCards{freeDraws}, goldCards{goldDraws} {}

	int getDrawsLeft(CardRow row) const { return get(row).drawsLeft; }
	bool isAnyCardDrawn() const { return !freeCards.drawn.empty() || !goldCards.drawn.empty(); }
	CardRow getRowOfLastCard() const { return rowOfLastCard; } // the free row before any card is drawn

	// Returns whether the request may be sent: each card is requested once, and none while the server draws.
	bool addRequest(CardRow row, int position);
	// The cards to request if the player wants to use all draws of this row.
	std::vector<int> listCardsToRequest(CardRow row) const;
	bool confirmCard(CardRow row, int position); // the server has drawn the card; false if it had done so before
	void onRequestRefused(); // unconfirmed cards can be requested again

	void openGoldRow() { isGoldRowOpen = true; }
	void letServerDraw() { serverDraws = true; } // the time is up, so the server draws the free cards
	bool isServerDrawing() const { return serverDraws; }

	enum class ExitAction { drawFreeCards, drawGoldCards, leave };
	ExitAction getExitAction() const;
	bool offersMoreCards() const; // the exit button promises to draw the rest, even before the gold row is open

private:
	struct Cards {
		int drawsLeft = 0;
		std::set<int> requested, drawn; // positions; `requested` includes those in `drawn`
	};
	const Cards &get(CardRow row) const { return row == CardRow::free ? freeCards : goldCards; }
	Cards &get(CardRow row) { return row == CardRow::free ? freeCards : goldCards; }

	Cards freeCards, goldCards;
	CardRow rowOfLastCard = CardRow::free;
	bool isGoldRowOpen = false, serverDraws = false;
	bool isFreeCardRefused = false; // then the player can leave instead of drawing the rest
};
