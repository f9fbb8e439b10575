/*
 * Moves the player's piece over the board step by step. walkToCell() asks nextBoardStep() what
 * comes next, carries it out and calls itself again when that step has ended, until the piece
 * arrives. The chain relies on `cell`, which placeOnCell() sets before the first walk. The label
 * above the figure serves both the countdown of steps and free texts, and cellsLeft tells which of
 * them it holds.
 */
#include "features/dailytask/DailyTaskRole.h"
#include "config/tables/RoleTpltCfg.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Signal.h"
#include "features/dailytask/Board.h"
#include "features/dailytask/DailyTaskMap.h"
#include "features/role/RoleController.h"
#include "scene/Dress.h"

std::shared_ptr<DailyTaskRole> DailyTaskRole::create(DailyTaskMap &map)
{
	const auto &player = the<RoleController>();
	const auto &tplt = the<RoleTpltCfg>().getByCareerGender(player.get_career(), player.get_gender());
	const auto role = std::make_shared<DailyTaskRole>(tplt.res_id, map);
	role->loadAnimate();
	dress(*role, getHeroEquipment(false));
	return role;
}

DailyTaskRole::DailyTaskRole(int resId, DailyTaskMap &map) : RoleGraph(resId), map(map)
{
	constexpr TextStyle COUNT{.size = 46, .outline = 3};
	constexpr Rgb LAMP{255, 214, 132};
	speed = 360;
	setScale(0.8f);

	labelCount = &addNew<Label>("", COUNT);
	labelCount->setColor(LAMP);
	labelCount->setAnchor({0.5f, 0});
	labelCount->setY(getResourceHeight());
}

void DailyTaskRole::placeOnCell(int newCell)
{
	cell = newCell;
	setPosition(map.getCellPos(cell));
}

// After the last cell of a round, every cell lights up before the piece walks on.
void DailyTaskRole::walkToCell(int goal, std::function<void()> onArrived)
{
	constexpr double PAUSE_ON_ARRIVAL = 0.3;
	const Step step = nextBoardStep(goal, cell);
	// Changes before the piece moves, so during a walk `cell` is the one it is heading for. The
	// next call continues from there.
	cell = step.cell;

	switch(step.kind) {
	case Step::arrived: run(sequence(wait(PAUSE_ON_ARRIVAL), call(std::move(onArrived)))); return;
	case Step::roundEnds: {
		const auto completeRound = [=, this] {
			callIfSet(onRoundCompleted);
			// The goal stays the same, and the walk resumes only when the effect on the last cell
			// has ended.
			map.lightAllCells([=, this] { walkToCell(goal, onArrived); });
		};
		run(sequence(wait(PAUSE_ON_ARRIVAL), call(completeRound)));
		return;
	}
	case Step::walks:
		map.scrollIntoView(map.getCellPos(cell));
		walkTo(map.getCellPos(cell), [=, this](RoleGraph &) {
			countDown();
			walkToCell(goal, onArrived);
		});
	}
}

// Keeps the text readable when the figure is mirrored.
void DailyTaskRole::walkTo(Vec2 destination, Arrival onArrived)
{
	// The base class goes first, because the direction of the figure must be settled before the
	// text is mirrored back.
	RoleGraph::walkTo(destination, std::move(onArrived));
	labelCount->setScale(isFlipx() ? -1 : 1, 1);
}

void DailyTaskRole::startCountdown(int cells)
{
	// Starting with 3, the steps show 2, then 1, then no text.
	cellsLeft = cells;
	labelCount->setText(cellsLeft > 0 ? std::to_string(cellsLeft) : "");
}

void DailyTaskRole::countDown()
{
	if(cellsLeft > 0)
		startCountdown(cellsLeft - 1);
}

void DailyTaskRole::setTextAboveFigure(const std::string &newText)
{
	// Without this, the next step would replace the new text by a number.
	cellsLeft = 0;
	labelCount->setText(newText);
}
