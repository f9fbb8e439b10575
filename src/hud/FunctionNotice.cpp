#include "hud/FunctionNotice.h"
#include "core/Enums.h"
#include "ui/Functions.h"

namespace {
constexpr int MARKS_IF_LEFT[] = {FunctionIDS::Email,		FunctionIDS::Friend,	  FunctionIDS::EliteDungeon,
								 FunctionIDS::Arena,		FunctionIDS::TeamDungeon, FunctionIDS::Tower,
								 FunctionIDS::GuardBarrier, FunctionIDS::Union,		  FunctionIDS::Hunt,
								 FunctionIDS::Demon,		FunctionIDS::Draw};
constexpr int GLOWS[] = {FunctionIDS::EatingGame, FunctionIDS::WorldBoss, FunctionIDS::GuildBattle, FunctionIDS::Mars,
						 FunctionIDS::Team3v3};
}

FunctionNotice getFunctionGridNotice()
{
	const auto &functions = the<Functions>();
	const auto left = [&](int it) { return functions.isOpen(it) && functions.timesLeft(it) > 0; };
	const auto live = [&](int it) { return functions.isOpen(it) && functions.hasLiveEvent(it); };
	return {.needsAttention = std::any_of(std::begin(MARKS_IF_LEFT), std::end(MARKS_IF_LEFT), left) ||
							  (functions.isOpen(FunctionIDS::Draw) && left(FunctionIDS::DrawGolden)) ||
							  functions.isIconMarked(TownOffer::CustomerService),
			.hasLiveEvent = std::any_of(std::begin(GLOWS), std::end(GLOWS), live) ||
							(live(FunctionIDS::Pvp) && left(FunctionIDS::Pvp))};
}
