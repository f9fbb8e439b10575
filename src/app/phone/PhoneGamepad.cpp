/*
 * Compares the buttons held now with those of the previous poll and passes only the differences to
 * Input.
 */
#include "app/phone/PhoneGamepad.h"
#include "app/PlatformSdk.h"
#include "engine/Input.h"
#include "engine/Runtime.h"

void PhoneGamepad::poll()
{
	if(!isPhone())
		return;
	auto newButtons = the<PlatformSdk>().get_gamepad_state();
	newButtons.erase(""); // Android's answer when no button is held

	auto &input = the<Input>();
	for(auto &button : newButtons)
		if(!heldButtons.contains(button))
			input.padDown(button);
	for(auto &button : heldButtons)
		if(!newButtons.contains(button))
			input.padUp(button);
	// Without this, a held button would count as newly pressed in each poll.
	heldButtons = newButtons;
}
