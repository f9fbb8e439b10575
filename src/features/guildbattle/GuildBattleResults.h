#pragma once
#include "net/messages/pt_40.h"
#include "ui/Screen.h"

// Which guilds have hurt the city's guard most. It leads back to town.
class GuildBattleQualifyResultUI : public Screen<GuildBattleQualifyResultUI> {
public:
	static constexpr const char *NAME = "GuildBattleQualifyResultUI";
	explicit GuildBattleQualifyResultUI(SCMD40204 told) : told(std::move(told)) {}
	void initUI() override;
	void hideCompletely() override;

private:
	const SCMD40204 told;
};

// How one small fight of the final has ended; the next one may follow.
class GuildBattleFinalSingleResultUI : public Screen<GuildBattleFinalSingleResultUI> {
public:
	static constexpr const char *NAME = "GuildBattleFinalSingleResultUI";
	explicit GuildBattleFinalSingleResultUI(const SCMD40212 &told) : told(told) {}
	void initUI() override;
	void hideCompletely() override;

private:
	void leave();

	const SCMD40212 told;
	bool leaves = false; // for town
};

// The points with which the city was won.
class GuildBattleFinalResultUI : public Screen<GuildBattleFinalResultUI> {
public:
	static constexpr const char *NAME = "GuildBattleFinalResultUI";
	explicit GuildBattleFinalResultUI(const SCMD40211 &told) : told(told) {}
	void initUI() override;

private:
	const SCMD40211 told;
};
