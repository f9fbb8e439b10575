#include "ui/UnwantedTaps.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Input.h"
#include "engine/Runtime.h"
#include "engine/Touch.h"
#include "net/GameSocket.h"
#include "ui/Dialog.h"
#include "ui/UIMgr.h"

namespace {
constexpr double IMPATIENT_SECONDS = 1.5; // a player who taps again later has seen what the first tap did
constexpr float SAME_PLACE_DISTANCE = 40; // taps within this distance are in the same place

double secondsSinceLastTap()
{
	return the<Theatre>().engineTime() - the<Input>().lastTouch().time;
}

void releaseButtonsIn(const Node &root)
{
	for(Node *child : root.children()) {
		const auto *button = dynamic_cast<const MenuItem *>(child);
		if(button && button->isPressed())
			the<TouchDispatcher>().cancelTouchesOn(*child);
		releaseButtonsIn(*child);
	}
}

// If the unwanted tap has already begun, its finger may hold a button. Releases the button without triggering it.
void cancelUnwantedTap()
{
	if(!isLastTapImpatient())
		return;
	for(const Dialog *dialog : the<UIMgr>().getShowingDlgs())
		releaseButtonsIn(*dialog);
}

// Covers the node for some seconds. The cover only blocks touches near the player's last tap, and none after a tap
// elsewhere: if the player then returns to this place, the tap is intended.
void coverPlaceOfLastTap(Node &node, double seconds)
{
	constexpr int IN_FRONT = 1000;
	const Vec2 lastTap = the<Input>().lastTouch().at;
	const auto cover = std::make_shared<Node>();
	cover->addTouchListener({.began = [lastTap, wasTappedElsewhere = false](const Touch &touch) mutable {
		if(touch.at.distance(lastTap) >= SAME_PLACE_DISTANCE)
			wasTappedElsewhere = true;
		return !wasTappedElsewhere;
	}});
	cover->run(sequence(wait(seconds), call([&cover = *cover] { cover.remove(); })));
	node.add(cover, IN_FRONT);
}
}

void blockTouchesBehind(Node &node)
{
	node.addTouchListener({.began = [](const Touch &) { return true; }});
}

void ignoreDoubleTap(Node &node)
{
	// Then a reply has opened or closed something. The player may have waited for it longer than a double tap takes.
	if(the<GameSocket>().isHandlingMessage())
		return ignoreImpatientTap(node);

	cancelUnwantedTap();
	const double remainingSeconds = DoubleTapFilter::SECONDS - secondsSinceLastTap();
	if(remainingSeconds > 0)
		coverPlaceOfLastTap(node, remainingSeconds);
}

void ignoreImpatientTap(Node &node)
{
	if(secondsSinceLastTap() > IMPATIENT_SECONDS)
		return;
	cancelUnwantedTap();
	coverPlaceOfLastTap(node, DoubleTapFilter::SECONDS);
}

bool isLastTapImpatient()
{
	const auto &firstTap = the<Input>().previousTouch(), &secondTap = the<Input>().lastTouch();
	const bool isInSamePlace = secondTap.at.distance(firstTap.at) < SAME_PLACE_DISTANCE;
	return isInSamePlace && secondTap.time - firstTap.time <= IMPATIENT_SECONDS;
}
