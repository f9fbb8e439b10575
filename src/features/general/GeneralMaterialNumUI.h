#pragma once
#include "net/messages/Records.h"
#include "ui/Screen.h"

// How many books of one stack a general is to read.
class GeneralMaterialNumUI : public Screen<GeneralMaterialNumUI> {
public:
	static constexpr const char *NAME = "GeneralMaterialNumUI";
	GeneralMaterialNumUI(int place, const DATA_GOODS_BRIEF &stack) : place(place), stack(stack) {}

	void initUI() override;

private:
	int number() const;
	void setNumber(int to);
	void answer(int count);

	const int place;
	const DATA_GOODS_BRIEF stack;
};
