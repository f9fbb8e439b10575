#pragma once
#include "engine/Node.h"
#include "net/messages/Records.h"

int qualityOf(const DATA_REWARD_ITEM &prize); // GoodQuality; a sacred weapon counts as golden
Rgb lightOf(int quality);

// A prize goes up as a paper lamp. Its light tells from afar how rare it is; what it holds shows when it has arrived.
class PrizeLamp : public Node {
public:
	explicit PrizeLamp(const DATA_REWARD_ITEM &prize);
	void arrive(); // from now on a tap tells what it is

private:
	const DATA_REWARD_ITEM prize;
	Node *content = nullptr;
};
