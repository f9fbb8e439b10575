#include "ui/DialogPad.h"
#include "engine/Theatre.h"
#include "features/guide/GuideManager.h"
#include "features/story/StoryMgr.h"
#include "ui/AlertManager.h"
#include "ui/Dialog.h"
#include "ui/TipsManager.h"
#include "ui/UIMgr.h"

namespace {
// A new dialog reacts after this time without input, because the player may still be pressing the attack buttons.
constexpr double REQUIRED_IDLE_SECONDS = 0.3;

// The only place that accepts touches: the gap in a lesson's overlay, or the middle of the screen while a story plays.
// Empty if touches are accepted everywhere.
std::optional<Vec2> findOnlyTouchPlace(const Node *front)
{
	const auto &guides = the<GuideManager>();
	const bool waitsForTouch = guides.isCurGuideForce() || (!front && guides.withIntroductionNode());
	const Rect gap = guides.getHighlightedArea();
	if(waitsForTouch && gap.width > 0)
		return gap.middle();

	if(front || !the<StoryMgr>().isPlayingStory())
		return {};
	const Size screen = the<Theatre>().visibleSize();
	return Vec2{screen.width / 2, screen.height / 2};
}

// The place that a lesson points at while the player may also do something else. Empty if there is none.
std::optional<Vec2> findSuggestedPlace()
{
	const Rect pointedArea = the<GuideManager>().getHighlightedArea();
	return pointedArea.width > 0 ? std::optional(pointedArea.middle()) : std::nullopt;
}
}

void DialogPad::setPanelForGamepad(Node &panelNode)
{
	panel = panelNode.weak_from_this();
}

Node *DialogPad::findNodeForInput() const
{
	for(Node *child : the<Theatre>().stage()->children())
		if(dynamic_cast<Alert *>(child))
			return child;

	const auto openPanel = panel.lock();
	if(openPanel && openPanel->isOnStage() && PadFocus::hasFocusableNode(*openPanel))
		return openPanel.get();

	const auto dialogs = the<UIMgr>().getShowingDlgs();
	const bool isDialogOpen = !dialogs.empty() && dialogs.back()->isShow();
	return isDialogOpen ? dialogs.back() : nullptr;
}

void DialogPad::update(double dt, const std::set<std::string> &pressed)
{
	Node *newFront = findNodeForInput();
	if(const auto place = findOnlyTouchPlace(newFront))
		return tapPlaceOnKeyPress(*place, dt, pressed);
	idleSecondsAtOnlyPlace = 0;

	if(newFront != front.lock().get()) {
		focus.hideHighlight();
		front = newFront ? newFront->weak_from_this() : std::weak_ptr<Node>();
		idleSeconds = 0;
		isBackKeyDown = false;
	}
	if(!newFront)
		return;
	if(idleSeconds < REQUIRED_IDLE_SECONDS) {
		idleSeconds = pressed.empty() ? idleSeconds + dt : 0;
		return;
	}

	// React when the key is released, so that the HUD below doesn't notice it.
	const bool wasBackKeyDown = std::exchange(isBackKeyDown, pressed.contains("buttonBack"));
	const bool isBackKeyReleased = wasBackKeyDown && !isBackKeyDown;
	const bool isTipsPanel = newFront == the<TipsManager>().currentPanel();
	if(isTipsPanel && (isBackKeyReleased || pressed.contains("buttonB")))
		return the<TipsManager>().hideTips(); // closes the panel, as a touch beside it does
	if(isBackKeyReleased)
		PadFocus::tapCloseButton(*newFront);
	focus.update(*newFront, pressed, findSuggestedPlace());
}

void DialogPad::tapPlaceOnKeyPress(Vec2 place, double dt, const std::set<std::string> &pressed)
{
	focus.hideHighlight();
	front.reset();

	const bool isTapKeyDown = pressed.contains("buttonA");
	if(idleSecondsAtOnlyPlace < REQUIRED_IDLE_SECONDS)
		idleSecondsAtOnlyPlace = pressed.empty() ? idleSecondsAtOnlyPlace + dt : 0;
	else if(isTapKeyDown && !wasTapKeyDown)
		PadFocus::simulateTap(place);
	wasTapKeyDown = isTapKeyDown;
}
