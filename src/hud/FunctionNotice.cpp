#include "hud/FunctionNotice.h"
#include "core/Enums.h"
#include "ui/Functions.h"

namespace {
using namespace FunctionIDS;
constexpr int MARKS_IF_LEFT[] = {Email,		   Friend, EliteDungeon, Arena, TeamDungeon, Tower,
								 GuardBarrier, Union,  Hunt,		 Demon, Draw};
constexpr int GLOWS[] = {EatingGame, WorldBoss, GuildBattle, Mars, Team3v3};
}

FunctionNotice functionNotice()
{
	const auto &functions = the<Functions>();
	const auto left = [&](int it) { return functions.isOpen(it) && functions.timesLeft(it) > 0; };
	const auto live = [&](int it) { return functions.isOpen(it) && functions.isLive(it); };
	return {.marked = std::any_of(std::begin(MARKS_IF_LEFT), std::end(MARKS_IF_LEFT), left) ||
					  (functions.isOpen(Draw) && left(DrawGolden)) || functions.isMarked(TownOffer::CustomerService),
			.live = std::any_of(std::begin(GLOWS), std::end(GLOWS), live) || (live(Pvp) && left(Pvp))};
}
