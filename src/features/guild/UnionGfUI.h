#pragma once
#include "features/guild/MoneyScreen.h"
#include "ui/widgets/List.h"

struct GuildWorshipRow;

// The altar: three wines, each dearer and worth more to the guild.
class UnionGfUI : public Screen<UnionGfUI, MoneyScreen> {
public:
	static constexpr const char *NAME = "UnionGfUI";
	void initUI() override;
	void refresh() override;

private:
	List<GuildWorshipRow> *wines = nullptr;
};
