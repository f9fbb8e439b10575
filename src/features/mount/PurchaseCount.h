#pragma once

class DialogUI;
class EditBox;

// A screen's input field for the number of goods to buy ("editNum"), and the label with their price ("ttfCost").
class PurchaseCount {
public:
	explicit PurchaseCount(DialogUI &screen);

	void setGoods(int goodsId);
	int getNumber() const; // 0 if the field is empty

private:
	void showCost();

	DialogUI &screen;
	EditBox &numberField;
	int goods = 0;
};
