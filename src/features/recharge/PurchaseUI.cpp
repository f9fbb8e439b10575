/*
 * Fills two confirmation screens from the server's purchase messages, which they keep as copies.
 * The texts are set once, when the screen is built.
 */
#include "features/recharge/PurchaseUI.h"
#include "engine/Label.h"

void RechargeSuc::initUI()
{
	node<Label>("ttfGet").setText("X " + std::to_string(bought.gold));
	node<Label>("ttfCurLevel").setText(std::to_string(bought.vip));
	node<Label>("ttfNextLevel").setText(std::to_string(bought.next_vip));
	node<Label>("ttfNeed").setText(std::to_string(bought.need_gold));

	// At the top level, the next level isn't higher than the current one, and a note replaces the
	// progress towards it.
	const bool hasNextLevel = bought.next_vip > bought.vip;
	node("nodeNextVip").setVisible(hasNextLevel);
	node("ttfTop").setVisible(!hasNextLevel);
}

void MonthCardSuc::initUI()
{
	node<Label>("ttfGet").setText("X " + std::to_string(bought.gold));
	node<Label>("ttfLeftTime").setText(std::to_string(bought.remain_day));
}
