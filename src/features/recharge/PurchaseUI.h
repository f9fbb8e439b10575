#pragma once
#include "net/messages/pt_13.h"
#include "ui/Screen.h"

// These screens confirm a purchase that the server has credited: gold, or a month card.
class RechargeSuc : public Screen<RechargeSuc> {
public:
	static constexpr const char *NAME = "RechargeSuc";
	explicit RechargeSuc(const GoldRecharged &bought) : bought(bought) {}
	void initUI() override;

private:
	const GoldRecharged bought;
};

class MonthCardSuc : public Screen<MonthCardSuc> {
public:
	static constexpr const char *NAME = "MonthCardSuc";
	explicit MonthCardSuc(const MonthCardBought &bought) : bought(bought) {}
	void initUI() override;

private:
	const MonthCardBought bought;
};
