#pragma once
#include <functional>

// Asks for confirmation before goods are sold, and tells their price. Does nothing for unknown goods.
void showSellAlert(int goodsId, int count, std::function<void()> onConfirmed);
