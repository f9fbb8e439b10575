#include "features/guide/GuideRun.h"
#include "engine/Controls.h"
#include "engine/Theatre.h"
#include "features/dungeon/Campaign.h"
#include "features/guide/GuideNeeds.h"
#include "features/guide/GuideSight.h"
#include "features/role/RoleController.h"
#include "features/story/StoryMgr.h"
#include "hud/Huds.h"
#include "hud/Joystick.h"
#include "hud/OpenFunction.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/NPC.h"
#include "ui/AlertManager.h"
#include "ui/NodeTools.h"
#include "ui/ScreenLock.h"
#include "ui/Screens.h"
#include "ui/TipsManager.h"
#include "ui/Turns.h"
#include "ui/UIMgr.h"
#include <utility>

namespace {
constexpr double RESTS = 0.1; // seconds that a control stands still before it is pointed at
constexpr double PATIENCE = 8; // seconds to wait for the result of a tap
constexpr double LOST = 1; // seconds without a control before the guide reacts
constexpr double ABANDONED = 10; // seconds after which a forced guide without a control ends
constexpr double ANSWERED = 2; // seconds in which a message counts as the reply to a tap
constexpr int VAIN = 3;

bool isOccupied()
{
	const auto &opened = the<OpenFunction>(); // announces new features, but pauses while a dialog is open
	return !the<SceneEntry>().isEnterSceneCompleted() || the<ScreenLock>().isLocked() ||
		   the<StoryMgr>().isPlayingStory() || opened.getNewlyOpenFunctionsNum() > 0 ||
		   (opened.isShowingOpenFunction() && the<UIMgr>().getShowingDlgs().empty());
}

bool heroWalks()
{
	const MainRole *hero = the<Game>().getMainRole();
	return hero && hero->path.isFindingPath() && hero->currentAct(); // without an act, the hero was stopped on the way
}
}

// ---------------------------------------------------------------- from step to step

void GuideRun::begin(const Guide &guide)
{
	now = {guide.id, 1};
	vain = 0;
	tappedAt = -ANSWERED;
	if(step().screen == TOWN && (leadsAway() || isForced()))
		the<UIMgr>().closeAllDlg();
	if(MainRole *hero = the<Game>().getMainRole(); hero && leadsAway()) {
		hero->path.cancelAutoFindPath();
		the<Turns>().removeEntries(Turns::errand);
		hero->stand();
		for(Obj *obj : the<Scene>().findObjsByType(ObjType::eNPC))
			if(auto *npc = dynamic_cast<NPC *>(obj)) // the hero may have been on the way to this NPC
				npc->setMainRoleFindingPath(false);
	}
	ticks = the<Timers>().every(0, [this](double dt) { watch(dt); });
	go(1);
}

void GuideRun::go(int number)
{
	overlay.hide();
	now.step = number;
	progress = {};
	waits = lost = 0;
	here = ahead = {};
	input.clear();
	if(Joystick *stick = step(number).screen == BATTLE ? the<Huds>().getJoystick() : nullptr)
		buttons = stick->addListener([this](const JsEvent &event) {
			if(event.value > 0)
				input.insert(event.type);
		});
	lesson = nullptr; // end the old lesson before the next one begins
	lesson = teach(now.guide, number, step(number), progress);
}

void GuideRun::advance(int to)
{
	if(to > length())
		return ends({GuideEnd::done});
	tellStep();
	go(to);
}

// The server stores each player's progress, except for optional steps.
void GuideRun::tellStep() const
{
	if(CHECK_POINT_ENABLED && !step().hint)
		the<RoleController>().save_check_point(now.guide, fill("cp_guide_step_%d", {now.step}));
}

void GuideRun::stop()
{
	now = {};
	overlay.hide();
	ticks.stop();
	buttons.cancel();
	lesson = nullptr;
}

// ---------------------------------------------------------------- what the player sees and does

void GuideRun::watch(double dt)
{
	if(the<GameSocket>().get_socket_state() != Connection::connected)
		return ends({GuideEnd::cut});
	const bool isGone = step().onlyCloses() && !isOpen(step().screen); // no matter how the player closed the screen
	if(isAtLast() && (progress.used || isGone)) // no next step to wait for
		return ends({GuideEnd::done});
	// The player has already started what the hint suggests. Tapping that control now would cancel it.
	if(step().hint && the<Screens>().isInterruptionBlocked())
		return ends({GuideEnd::done});
	// Don't ask the player to close the screen before the reply comes.
	const bool comesForIt = step().onlyCloses() && the<GameSocket>().isAnyReplyPending();
	if(isOccupied() || comesForIt || progress.watches || the<Turns>().isArriving())
		return overlay.hide();
	if(step().screen.empty() && !std::exchange(progress.used, true))
		openScreenOf(now.guide);
	progress.used = progress.used || didIt(now.guide, now.step, input);
	const int next = following();
	if(learnsFirst(next))
		return ends({GuideEnd::tooEarly, step(next).earlier});
	if(comesNext(next, dt))
		return advance(next);
	// Wait for the result of the tap. A step that needed no tap has no result if the player has already left the town.
	if(progress.used && (!progress.byItself || isInFront(TOWN)))
		return wait(dt);
	// The hero is already on the way, so the finger isn't needed. Only a step with a text is shown.
	if(step().screen == TOWN && step().words.how == GuideWords::nothing && heroWalks())
		return overlay.hide();
	if(here.look(step(), dt)) {
		lost = 0;
		if(const Rect hole = overlay.hole(); std::abs(hole.x - here.at.x) + std::abs(hole.y - here.at.y) > 2)
			overlay.show(here.at, step(), isForced(), [this] { tapped(); });
		return;
	}
	if(!here.there)
		find(dt);
}

bool GuideRun::Sight::look(const GuideStep &step, double dt)
{
	const Node *control = isInFront(step.screen) ? controlOf(step) : nullptr;
	const auto *button = dynamic_cast<const MenuItem *>(control);
	there = control && control->visibleInTree() && control->opacity() == 255 && (!button || button->isEnabled());
	const Rect seen = there ? placeOf(*control) : Rect();
	const bool still = seen.width > 0 && std::abs(seen.x - at.x) + std::abs(seen.y - at.y) < 1;
	at = seen;
	rests = still ? rests + dt : 0;
	return rests >= RESTS;
}

void GuideRun::tapped()
{
	progress.used = true;
	tappedAt = the<Theatre>().time();
	if(step().screen != BATTLE) // in a fight the player taps repeatedly
		ignoreSecondTap(*the<Theatre>().stage()); // a second tap would undo the first
}

// The next step. Some steps are skipped if their control doesn't exist.
int GuideRun::following() const
{
	int number = now.step + 1;
	while(number <= length() && step(number).skips && isInFront(step(number).screen) && !controlOf(step(number)))
		number += step(number).skips;
	return number;
}

// Whether the player lacks something that an earlier lesson provides, for example after closing the game during that
// lesson.
bool GuideRun::learnsFirst(int number) const
{
	const GuideStep *next = number > length() ? nullptr : &step(number);
	return next && next->lack && isInFront(next->screen) && controlOf({next->screen, next->lack}) &&
		   mayShow(next->earlier);
}

// Whether the next step can begin. Its screen may also have opened without the tap that this step asks for.
bool GuideRun::comesNext(int number, double dt)
{
	if(number > length() || step(number).screen == BATTLE) // in a fight the button appears only when the lesson begins
		return progress.used;
	const GuideStep &next = step(number);
	if(!progress.used && next.screen == TOWN && isTaskGuide(now.guide))
		return false; // the player only closed the dialog; the task's state tells whether it was accepted
	return (progress.used || next.screen != step().screen) && ahead.look(next, dt);
}

void GuideRun::wait(double dt)
{
	overlay.hide();
	waits += heroWalks() || the<Campaign>().isSweeping() ? 0 : dt;
	if(waits < PATIENCE)
		return;
	// The player has reached the next screen, but the control isn't there. Don't repeat the step: it might cost
	// something again.
	const int next = now.step + 1;
	if(next <= length() && step(next).screen != step().screen && isInFront(step(next).screen) && !controlOf(step(next)))
		return ends({GuideEnd::givenUp});
	progress.used = false;
	waits = 0;
	mayTryAgain();
}

// There is no control to point at. The player may have gone back or ahead, or something covers the screen for a while.
void GuideRun::find(double dt)
{
	overlay.hide();
	// The player is reading a tip; the next touch closes it.
	if(const Node *tip = the<TipsManager>().currentPanel(); tip && tip->isOnStage())
		return;
	lost += dt;
	if(lost < LOST || heroWalks())
		return;
	const GuideStep &missing = step();
	if(missing.hint)
		return ends({GuideEnd::done});
	if(isInFront(missing.screen)) {
		const Node *control = controlOf(missing);
		if(control && control->opacity() < 255 && lost < PATIENCE) // the control is still fading in
			return;
		return missing.skips ? advance(now.step + missing.skips) : ends({GuideEnd::givenUp});
	}
	if(const int number = whereHeIs()) {
		if(mayTryAgain())
			number > now.step ? advance(number) : go(number);
		return;
	}
	if(isAlertActive() || isOpen(missing.screen)) // the player is reading what covers the screen
		return;
	if(isForced() ? lost > ABANDONED : leadsAway()) // the screen that the step needs is gone
		ends({vain ? GuideEnd::givenUp : GuideEnd::overtaken});
}

// The nearest step whose control is in front of the player; 0 for none.
int GuideRun::whereHeIs() const
{
	for(int away = 1; away < length(); away++)
		for(int number : {now.step - away, now.step + away})
			if(number >= 1 && number <= length() && isInFront(step(number).screen) && controlOf(step(number)))
				return number;
	// Step 1 only opens a screen, and the player has closed it.
	return step(1).screen.empty() && isInFront(TOWN) ? 1 : 0;
}

// False after too many failed attempts. The guide has ended then, so that another one may run.
bool GuideRun::mayTryAgain()
{
	if(++vain < VAIN || !leadsAway())
		return true;
	ends({GuideEnd::givenUp});
	return false;
}

// ---------------------------------------------------------------- queries

const GuideStep &GuideRun::step(int number) const
{
	return guideOf(now.guide)->steps[number - 1];
}

int GuideRun::length() const
{
	return guideOf(now.guide)->steps.size();
}

bool GuideRun::isAsGoodAsDone() const
{
	return step().hint || (isAtLast() && (progress.used || step().onlyCloses()));
}

bool GuideRun::leadsAway() const
{
	return now.guide && !isTaskGuide(now.guide);
}

bool GuideRun::isForced() const
{
	return now.guide && (guideOf(now.guide)->kind & Guide::forced) && !step().hint;
}

bool GuideRun::hasJustTapped() const
{
	return the<Theatre>().time() - tappedAt < ANSWERED;
}
