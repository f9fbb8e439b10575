#pragma once
#include "net/messages/pt_40.h"
#include "ui/Screen.h"

// Who did the guild's beast how much harm, and what that brought him.
class GuildBossRankUI : public Screen<GuildBossRankUI> {
public:
	static constexpr const char *NAME = "GuildBossRankUI";
	explicit GuildBossRankUI(SCMD40105 told) : told(std::move(told)) {}
	void initUI() override;

private:
	const SCMD40105 told;
};
