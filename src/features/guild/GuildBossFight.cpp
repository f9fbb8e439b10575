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

void GuildBossFight::showHurt(const SCMD40103 &told)
{
	if(const auto panel = ranking.lock())
		panel->updateHurtRankList(told);
}

void GuildBossFight::countDown(int untilBegin, int untilEnd)
{
	setDisplayedTime(untilBegin > 0 ? untilBegin : untilEnd, Count::down);
}
