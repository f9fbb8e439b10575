#pragma once
#include "net/messages/Records.h"

class Icon;
class Node;

// Updates the marks on an item's cell in the bag: the item is better than the worn one, can be composed, or is a gift
// to open. Adds missing marks and removes outdated ones.
void updateItemMarks(Node &cell, const DATA_GOODS_BRIEF &item, Icon &icon);
