#pragma once
#include "net/messages/Records.h"
#include "ui/Screen.h"

// Asks how many books of a stack the general should use.
class GeneralMaterialNumUI : public Screen<GeneralMaterialNumUI> {
public:
	static constexpr const char *NAME = "GeneralMaterialNumUI";
	GeneralMaterialNumUI(int position, const DATA_GOODS_BRIEF &stack) : position(position), stack(stack) {}

	void initUI() override;

private:
	int getNumber() const;
	void setNumber(int newNumber);
	void confirmNumber(int count);

	const int position; // of the stack in the list, from 1
	const DATA_GOODS_BRIEF stack;
};
