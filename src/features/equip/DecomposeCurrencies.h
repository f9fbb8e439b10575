#pragma once

class EquipUI;

// The amounts of everything that the player gains by decomposing items, with a button beside each that shows where to
// get more.
class DecomposeCurrencies {
public:
	explicit DecomposeCurrencies(EquipUI &workshop);
	void showAmounts();
	void showCurrenciesFor(int kind); // the kind of items to decompose, a GoodType

private:
	EquipUI &workshop;
};
