/*
 * Adds a clock and a damage ranking to the HUD and passes the server's messages on to them. The
 * fight holds the ranking weakly, so a message without a living panel changes nothing.
 */
#include "features/guild/GuildBossFight.h"
#include "hud/BoutClock.h"
#include "hud/Hud.h"
#include "net/messages/pt_40.h"
#include "ui/widgets/HurtRank.h"

void GuildBossFight::addHudPanels(Hud &hud)
{
	hud.node("nodeTopCenter").addNew<PlateClock>();
	auto &panel = hud.node("nodeWorldBossRank").addNew<HurtRank>();
	ranking = std::static_pointer_cast<HurtRank>(panel.shared_from_this());
}

void GuildBossFight::showDamageRanking(const GuildBossDamageRanking &message)
{
	if(const auto panel = ranking.lock())
		panel->updateHurtRankList(message);
}

void GuildBossFight::showCountdown(int secondsToStart, int secondsToEnd)
{
	// 5 and 180 show 5; 0 and 180 show 180.
	setDisplayedTime(secondsToStart > 0 ? secondsToStart : secondsToEnd, Count::down);
}
