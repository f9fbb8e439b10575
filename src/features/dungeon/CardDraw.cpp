/*
 * Tracks the cards of each row in two sets: a request enters `requested`, and the server's
 * confirmation enters `drawn` and uses up a draw. A refusal resets `requested` to `drawn`. The
 * exit action puts free cards before gold ones.
 */
#include "features/dungeon/CardDraw.h"
#include <algorithm>

bool CardDraw::addRequest(CardRow row, int position)
{
	return !serverDraws && get(row).requested.insert(position).second;
}

std::vector<int> CardDraw::listCardsToRequest(CardRow row) const
{
	const Cards &cards = get(row);
	// With 2 draws left and only card 1 requested but unconfirmed, one request is possible, so the
	// result is card 2.
	const int unconfirmedRequests = cards.requested.size() - cards.drawn.size();
	const int possibleRequests = cards.drawsLeft - unconfirmedRequests;

	std::vector<int> positions;
	for(int position = 1; position <= CARDS_PER_ROW; position++)
		if(std::ssize(positions) < possibleRequests && !cards.requested.contains(position))
			positions.push_back(position);
	return positions;
}

bool CardDraw::confirmCard(CardRow row, int position)
{
	Cards &cards = get(row);
	const bool isNewCard = cards.drawn.insert(position).second;
	if(!isNewCard)
		return false;

	// The server can draw a card that wasn't requested; without this line, listCardsToRequest()
	// would count too few open requests.
	cards.requested.insert(position);
	cards.drawsLeft = std::max(0, cards.drawsLeft - 1);
	rowOfLastCard = row;
	isFreeCardRefused = false;
	return true;
}

void CardDraw::onRequestRefused()
{
	freeCards.requested = freeCards.drawn;
	goldCards.requested = goldCards.drawn;
	isFreeCardRefused = freeCards.drawsLeft > 0;
}

CardDraw::ExitAction CardDraw::getExitAction() const
{
	if(isFreeCardRefused)
		return ExitAction::leave;
	if(freeCards.drawsLeft > 0)
		return ExitAction::drawFreeCards;
	if(goldCards.drawsLeft > 0 && isGoldRowOpen)
		return ExitAction::drawGoldCards;
	return ExitAction::leave;
}

bool CardDraw::offersMoreCards() const
{
	return !isFreeCardRefused && (freeCards.drawsLeft > 0 || goldCards.drawsLeft > 0);
}
