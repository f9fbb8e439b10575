#pragma once
#include "ui/widgets/Markup.h"
#include <vector>

class Node;

// What was won lately, the newest first: a text that scrolls within its place.
void showWinners(Node &place, const std::vector<Markup> &records);
