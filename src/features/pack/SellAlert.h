#pragma once
#include <functional>

// Asks before so many of these goods are sold, and tells what they bring. Unknown goods ask nothing.
void showSellAlert(int goodsId, int num, std::function<void()> sell);
