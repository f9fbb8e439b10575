#pragma once
#include "net/messages/Records.h"
#include "ui/Screen.h"

// Lets the player enter a new name for himself or his guild when he uses a rename card.
class ChangeNameUI : public Screen<ChangeNameUI> {
public:
	static constexpr const char *NAME = "ChangeNameUI";
	static constexpr size_t MAX_NAME_BYTES = 18; // in bytes: six Chinese characters

	explicit ChangeNameUI(DATA_GOODS_BRIEF card) : card(std::move(card)) {}

	void initUI() override;
	void refresh() override;

private:
	void onChangeName();

	const DATA_GOODS_BRIEF card;
};
