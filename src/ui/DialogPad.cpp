#include "ui/DialogPad.h"
#include "engine/Theatre.h"
#include "features/guide/GuideManager.h"
#include "features/story/StoryMgr.h"
#include "ui/AlertManager.h"
#include "ui/Dialog.h"
#include "ui/TipsManager.h"
#include "ui/UIMgr.h"

namespace {
// Seconds without input before a new dialog reacts: the player may still be pressing the attack buttons.
constexpr double CALM = 0.3;

// The only place that accepts touches: the gap in a lesson's overlay, or the middle of the screen while a story plays.
// Empty if touches are accepted everywhere.
std::optional<Vec2> findOnlyTouchPlace(const Node *front)
{
	const auto &guides = the<GuideManager>();
	const bool listens = guides.isCurGuideForce() || (!front && guides.withIntroductionNode());
	if(const Rect hole = guides.getHighlightedArea(); listens && hole.width > 0)
		return hole.middle();
	if(front || !the<StoryMgr>().isPlayingStory())
		return {};
	const Size screen = the<Theatre>().visibleSize();
	return Vec2{screen.width / 2, screen.height / 2};
}
}

void DialogPad::setPanelForGamepad(Node &panelNode)
{
	panel = panelNode.weak_from_this();
}

Node *DialogPad::findNodeForInput() const
{
	for(Node *it : the<Theatre>().stage()->children())
		if(dynamic_cast<Alert *>(it))
			return it;
	if(const auto it = panel.lock(); it && it->isOnStage() && PadFocus::hasFocusableNode(*it))
		return it.get();
	const auto open = the<UIMgr>().getShowingDlgs();
	return open.empty() || !open.back()->isShow() ? nullptr : open.back();
}

void DialogPad::update(double dt, const std::set<std::string> &pressed)
{
	Node *now = findNodeForInput();
	if(const auto place = findOnlyTouchPlace(now))
		return tapPlaceOnKeyPress(*place, dt, pressed);
	idleSecondsAtOnlyPlace = 0;
	if(now != front.lock().get()) {
		focus.hideHighlight();
		front = now ? now->weak_from_this() : std::weak_ptr<Node>();
		idleSeconds = 0;
	}
	if(!now)
		return;
	if(idleSeconds < CALM) {
		idleSeconds = pressed.empty() ? idleSeconds + dt : 0;
		return;
	}
	if(now == the<TipsManager>().currentPanel() && pressed.contains("buttonB"))
		return the<TipsManager>().hideTips(); // closes the panel, as a touch beside it does
	focus.update(*now, pressed);
}

void DialogPad::tapPlaceOnKeyPress(Vec2 place, double dt, const std::set<std::string> &pressed)
{
	focus.hideHighlight();
	front.reset();
	const bool taps = pressed.contains("buttonA");
	if(idleSecondsAtOnlyPlace < CALM)
		idleSecondsAtOnlyPlace = pressed.empty() ? idleSecondsAtOnlyPlace + dt : 0;
	else if(taps && !wasTapKeyDown)
		PadFocus::simulateTap(place);
	wasTapKeyDown = taps;
}
