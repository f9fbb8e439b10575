#pragma once
#include "net/messages/pt_40.h"
#include "ui/Screen.h"

// The final ranking of a fight against the guild's boss: the damage and the rewards of each member.
class GuildBossRankUI : public Screen<GuildBossRankUI> {
public:
	static constexpr const char *NAME = "GuildBossRankUI";
	explicit GuildBossRankUI(GuildBossResult ranking) : ranking(std::move(ranking)) {}
	void initUI() override;

private:
	const GuildBossResult ranking;
};
