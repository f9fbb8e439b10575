#pragma once
#include "features/guild/MoneyScreen.h"
#include "ui/widgets/List.h"

struct GuildWorshipRow;

// Worship for the guild: the player offers one of three wines. The more expensive the wine, the more the guild gains.
class UnionGfUI : public Screen<UnionGfUI, MoneyScreen> {
public:
	static constexpr const char *NAME = "UnionGfUI";
	void initUI() override;
	void refresh() override;

private:
	List<GuildWorshipRow> *wines = nullptr;
};
