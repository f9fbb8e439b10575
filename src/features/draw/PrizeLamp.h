#pragma once
#include "engine/Node.h"
#include "net/messages/Records.h"

int getPrizeQuality(const DATA_REWARD_ITEM &prize); // a value of GoodQuality; sacred weapons count as golden
Rgb getLightColor(int quality);

// A prize, which rises as a paper lamp. The colour of its light shows the quality; the prize itself appears on arrival.
class PrizeLamp : public Node {
public:
	explicit PrizeLamp(const DATA_REWARD_ITEM &prize);
	void showPrize(); // from now on, the player can tap the lamp for a description

private:
	void addRays(int quality, Vec2 position);
	void addPicture();

	const DATA_REWARD_ITEM prize;
	Node *content = nullptr;
};
