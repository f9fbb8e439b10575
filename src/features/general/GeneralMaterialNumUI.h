#pragma once
#include "net/messages/Records.h"
#include "ui/Screen.h"

// Asks how many books of a stack the general should use.
class GeneralMaterialNumUI : public Screen<GeneralMaterialNumUI> {
public:
	static constexpr const char *NAME = "GeneralMaterialNumUI";
	GeneralMaterialNumUI(int place, const DATA_GOODS_BRIEF &stack) : place(place), stack(stack) {}

	void initUI() override;

private:
	int getNumber() const;
	void setNumber(int newNumber);
	void confirmNumber(int count);

	const int place;
	const DATA_GOODS_BRIEF stack;
};
