#pragma once
#include "net/messages/Records.h"
#include "ui/Screen.h"

// Takes a new name for the player or his guild when a rename card is used.
class ChangeNameUI : public Screen<ChangeNameUI> {
public:
	static constexpr const char *NAME = "ChangeNameUI";
	static constexpr size_t LONGEST = 18; // bytes: six characters

	explicit ChangeNameUI(DATA_GOODS_BRIEF card) : card(std::move(card)) {}

	void initUI() override;
	void refresh() override;

private:
	void onChangeName();

	const DATA_GOODS_BRIEF card;
};
