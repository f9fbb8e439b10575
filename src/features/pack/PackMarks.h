#pragma once
#include "net/messages/Records.h"

class Icon;
class Node;

// What an item's cell in the bag shows besides its picture: that it is better than what is worn, that it can be
// composed, and that it is a gift to open. Each is there once, and goes when it no longer holds.
void showPackMarks(Node &cell, const DATA_GOODS_BRIEF &item, Icon &icon);
