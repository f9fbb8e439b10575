#include "client/PressCommand.h"
#include "client/ScriptTools.h"
#include "client/ServerAnswers.h"
#include "engine/Controls.h"
#include "engine/Input.h"
#include "engine/Runtime.h"
#include "engine/Touch.h"
#include "ui/ScreenLock.h"

namespace {
// Returns the node itself if it is a button, otherwise the button that contains it. Null if there is none.
MenuItem *findButtonAround(Node &node)
{
	for(Node *ancestor = &node; ancestor; ancestor = ancestor->parent())
		if(auto *button = dynamic_cast<MenuItem *>(ancestor))
			return button;
	return nullptr;
}
}

bool PressCommand::operator()(const std::string &buttonName)
{
	if(isWaitingForAnswer) {
		isWaitingForAnswer = the<ServerAnswers>().continueWaiting();
		return !isWaitingForAnswer;
	}
	if(const auto button = heldButton.lock()) {
		releaseHeldButton(*button);
		return false;
	}

	skipStory();
	const bool acceptsTouches = !the<ScreenLock>().isLocked() && !the<TouchDispatcher>().ignoresNewTouches;
	Node *button = acceptsTouches ? findVisibleNode(buttonName) : nullptr;
	if(button)
		pressIfStill(*button);
	return false;
}

// Holds menu items until the next frame, to see whether the touch has reached them.
void PressCommand::pressIfStill(Node &button)
{
	const Vec2 oldPosition = position;
	position = getTapPosition(button);
	if(position != oldPosition)
		return;

	the<Input>().touchBegan(SCRIPT_FINGER, position);
	if(MenuItem *menuItem = findButtonAround(button))
		heldButton = std::static_pointer_cast<MenuItem>(menuItem->shared_from_this());
	else
		endTouch();
}

void PressCommand::releaseHeldButton(const MenuItem &button)
{
	heldButton.reset();
	if(button.isPressed())
		endTouch();
	else // something covers the button
		the<TouchDispatcher>().cancelAllTouches();
}

void PressCommand::endTouch()
{
	the<Input>().touchEnded(SCRIPT_FINGER, position);
	the<ServerAnswers>().startWaiting();
	isWaitingForAnswer = true;
}
