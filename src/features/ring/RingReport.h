#pragma once
#include "net/messages/pt_23.h"
#include <memory>

class Node;

// A fight in the ring in one line, from the left end of its node: who challenged whom, who won, and what it did to the
// player's rank.
std::shared_ptr<Node> formatRingReport(const DATA_RING_REPORT &report);
