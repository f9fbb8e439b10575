/*
 * Answers both questions about the function grid's button from the current state of Functions: an
 * id counts only if it is open and has tries left or a live event, and a few ids have conditions
 * of their own.
 */
#include "hud/FunctionNotice.h"
#include "core/Enums.h"
#include "ui/Functions.h"

namespace {
// clang-format off
constexpr int ATTENTION_IF_TIMES_LEFT[] = {
	FunctionIDS::Email, FunctionIDS::Friend, FunctionIDS::EliteDungeon, FunctionIDS::Arena, FunctionIDS::TeamDungeon,
	FunctionIDS::Tower, FunctionIDS::GuardBarrier, FunctionIDS::Union, FunctionIDS::Hunt, FunctionIDS::Demon,
	FunctionIDS::Draw};
constexpr int GLOWS_DURING_EVENT[] = {
	FunctionIDS::EatingGame, FunctionIDS::WorldBoss, FunctionIDS::GuildBattle, FunctionIDS::Mars, FunctionIDS::Team3v3};
// clang-format on

bool hasTimesLeft(int function)
{
	const auto &functions = the<Functions>();
	return functions.isOpen(function) && functions.timesLeft(function) > 0;
}

bool hasOpenEvent(int function)
{
	const auto &functions = the<Functions>();
	return functions.isOpen(function) && functions.hasLiveEvent(function);
}

bool needsAttention()
{
	const auto &functions = the<Functions>();
	if(std::any_of(std::begin(ATTENTION_IF_TIMES_LEFT), std::end(ATTENTION_IF_TIMES_LEFT), hasTimesLeft))
		return true;
	// Tries for DrawGolden count only while Draw is open as well. Draw's own tries are already
	// covered by the list.
	if(functions.isOpen(FunctionIDS::Draw) && hasTimesLeft(FunctionIDS::DrawGolden))
		return true;
	return functions.isIconMarked(TownOffer::CustomerService);
}

bool hasAnyLiveEvent()
{
	if(std::any_of(std::begin(GLOWS_DURING_EVENT), std::end(GLOWS_DURING_EVENT), hasOpenEvent))
		return true;
	// Unlike the functions in the list, Pvp needs tries left besides its live event.
	return hasOpenEvent(FunctionIDS::Pvp) && hasTimesLeft(FunctionIDS::Pvp);
}
}

FunctionNotice getFunctionGridNotice()
{
	return {.needsAttention = needsAttention(), .hasLiveEvent = hasAnyLiveEvent()};
}
