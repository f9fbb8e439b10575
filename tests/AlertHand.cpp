/*
 * Finds the alert's nodes by name on the stage and presses its buttons with simulated touches.
 */
#include "AlertHand.h"
#include "engine/Controls.h"

std::string alertText()
{
	const auto *content = isAlertActive() ? the<Theatre>().stage()->find<Label>("ttfContent") : nullptr;
	return content ? content->text() : "";
}

void tapAlertButton(const std::string &buttonName)
{
	Node *node = isAlertActive() ? the<Theatre>().stage()->find(buttonName) : nullptr;
	ASSERT_TRUE(node) << buttonName;
	const Vec2 middle = node->localToWorld({node->size().width / 2, node->size().height / 2});
	const auto item = std::dynamic_pointer_cast<MenuItem>(node->shared_from_this());
	bool isPressed = false;
	// An alert that follows another one ignores the first touches.
	for(int tries = 0; tries < 5 && !isPressed; tries++) {
		the<Input>().touchBegan(1, middle);
		the<Theatre>().tick(0.1);
		// Asked while the finger is still down, as the release would end the press. A button that
		// has gone or is disabled also ends the loop, and so does a node that is no MenuItem.
		isPressed = !item || !item->isOnStage() || !item->isEnabled() || item->isPressed();
		the<Input>().touchEnded(1, middle);
		the<Theatre>().tick(0.1);
	}
}
