#pragma once
#include "net/messages/Records.h"
#include "ui/RewardText.h"
#include "ui/Screen.h"

// Decomposes one piece of equipment, and shows what that yields. Nothing in the game opens this screen.
class DecomposeUI : public Screen<DecomposeUI> {
public:
	static constexpr const char *NAME = "DecomposeUI";
	explicit DecomposeUI(const DATA_GOODS_BRIEF &item) : item(item) {}

	void initUI() override;

private:
	static void showReturnedItem(Node &place, const RewardItem &returnedItem);
	RewardItems getReturnedItems() const;

	const DATA_GOODS_BRIEF item;
};
