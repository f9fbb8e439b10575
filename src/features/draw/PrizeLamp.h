#pragma once
#include "engine/Node.h"
#include "net/messages/Records.h"

int qualityOf(const DATA_REWARD_ITEM &prize); // GoodQuality; a sacred weapon counts as golden
Rgb lightOf(int quality);

// A prize, which rises as a paper lamp. The colour of its light shows the quality; the prize itself appears on arrival.
class PrizeLamp : public Node {
public:
	explicit PrizeLamp(const DATA_REWARD_ITEM &prize);
	void arrive(); // shows the prize; from now on a tap explains it

private:
	const DATA_REWARD_ITEM prize;
	Node *content = nullptr;
};
