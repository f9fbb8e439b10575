/*
 * Decides which dungeon screen opens again once the player is back in a town. onDungeonEntered()
 * stores the barrier, and the callbacks registered by start() read it later. The elite and exp
 * screens go by the type of lastBarrier, while a screen set with setReturnUI() depends on
 * hasEnteredBarrier and opens at most once per call of setReturnUI().
 */
#include "features/dungeon/BarrierReturn.h"
#include "features/dungeon/Campaign.h"
#include "features/dungeon/DungeonEntryUI.h"
#include "features/dungeon/EliteDungeonUI.h"
#include "features/dungeon/ExpDungeonUI.h"
#include "features/task/TaskController.h"
#include "scene/SceneFeature.h"
#include "ui/UIMgr.h"
#include <utility>

void BarrierReturn::start()
{
	auto &features = the<SceneFeatures>();
	features.reopenOnReturnToTown(ReturnTo::eliteDungeon, {SceneType::stCopy}, [this] {
		const bool wasElite = Campaign::getDungeonType(lastBarrier) == DungeonType::eElite;
		if(wasElite && !the<TaskController>().isCompleteNewTask())
			EliteDungeonUI::showDlg();
	});
	features.reopenOnReturnToTown(ReturnTo::expDungeon, {SceneType::stCopy}, [this] {
		if(Campaign::getDungeonType(lastBarrier) == DungeonType::eExp)
			ExpDungeonUI::showDlg();
	});
	features.reopenOnReturnToTown(ReturnTo::dungeon, [this] { check_return_to_UI(); });
}

void BarrierReturn::onDungeonEntered(int barrier)
{
	hasEnteredBarrier = true;
	lastBarrier = barrier;
}

void BarrierReturn::setReturnUI(std::function<void()> reopen)
{
	returnUI = std::move(reopen);
	dialogSubscription =
		the<Event>().Register(DIALOG_HIDE, [this](Dialog &, const std::string &layout) { dlgClosed(layout); });
}

// The chapter map also closes when the player enters a barrier. Then the screen opens after the fight.
void BarrierReturn::dlgClosed(const std::string &layout)
{
	const bool isChapterMap = layout == getDialogInfo(DungeonEntryUI::NAME).layout;
	if(isChapterMap && !hasEnteredBarrier)
		reopenReturnUI();
}

// Called each time the player enters a town.
void BarrierReturn::check_return_to_UI()
{
	// Reads and resets the flag in one step, so that another visit to a town without a barrier in
	// between opens nothing.
	const bool returnsFromBarrier = std::exchange(hasEnteredBarrier, false);
	if(returnsFromBarrier)
		reopenReturnUI();
}

void BarrierReturn::reopenReturnUI()
{
	dialogSubscription = {};
	// Emptied before the call, so that the callback can set a new return screen without losing it
	// afterwards.
	const auto reopen = std::exchange(returnUI, nullptr);
	if(reopen)
		reopen();
}
