#pragma once

class DialogUI;
class EditBox;

// The field of a screen in which the player writes how many goods he buys ("editNum"), and what they cost ("ttfCost").
class PurchaseCount {
public:
	explicit PurchaseCount(DialogUI &screen);

	void setGoods(int goodsId);
	int number() const; // 0 when he wrote none

private:
	void showCost();

	DialogUI &screen;
	EditBox &field;
	int goods = 0;
};
