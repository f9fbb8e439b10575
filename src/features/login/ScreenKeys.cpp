/*
 * Connects key presses to a screen's handlers and ignores them while something covers the screen
 * or the player is typing.
 */
#include "features/login/ScreenKeys.h"
#include "engine/Input.h"
#include "engine/Node.h"
#include "engine/Runtime.h"
#include "engine/Touch.h"
#include "ui/AlertManager.h"
#include "ui/ScreenLock.h"
#include "ui/UIMgr.h"

// The handler keeps a reference to `screen`, so the subscription must end before the screen is
// destroyed. LoginUI ensures this by holding it as a member.
Subscription subscribeToKeys(Node &screen, std::map<std::string, std::function<void()>> keyHandlers)
{
	return the<Input>().onKeyPressed.connect(
		[&screen, keyHandlers = std::move(keyHandlers)](const std::string &pressed) {
			const auto handler = keyHandlers.find(pressed == "keypad enter" ? "return" : pressed);
			const bool isCovered = isAlertActive() || the<ScreenLock>().isLocked() ||
								   !the<UIMgr>().getShowingDlgs().empty() ||
								   the<TouchDispatcher>().ignoresNewTouches; // true until the screen is visible
			if(handler != keyHandlers.end() && screen.isOnStage() && !isCovered && !the<Input>().isTyping())
				handler->second();
		});
}
