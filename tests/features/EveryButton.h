#pragma once
#include "GameTest.h"
#include "engine/Controls.h"
#include "engine/Theatre.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/ScreenLock.h"
#include "ui/TipsManager.h"
#include "ui/UIMgr.h"
#include <span>

// Presses every button of a screen, also while the connection breaks.
class EveryButton : public GameTest {
protected:
	struct TestedScreen {
		const char *name;
		std::function<void()> show;
	};
	Player &player() { return *server().onlinePlayers()[0]; }

	void openAndWait(const TestedScreen &screen)
	{
		the<UIMgr>().closeAllDlg();
		tick(0.5);
		screen.show();
		ASSERT_TRUE(wait([] { return !frontScreenButtons().empty(); })) << screen.name;
		tick(0.5);
	}
	// Taps as many buttons as the screen has when it opens, one after another. Alerts and tips are closed after each
	// tap, and the screen is opened again when a tap has closed it or opened another one.
	void pressAll(const TestedScreen &screen)
	{
		openAndWait(screen);
		const Dialog *dialog = frontScreen();
		const size_t buttonCount = frontScreenButtons().size();
		EXPECT_GT(buttonCount, 0u) << screen.name;
		for(size_t i = 0; i < buttonCount; i++) {
			if(frontScreen() != dialog) {
				openAndWait(screen);
				dialog = frontScreen();
			}
			if(const auto currentButtons = frontScreenButtons(); i < currentButtons.size())
				// Start with the last button: the main buttons come last, and they need the initial selection.
				tap(*currentButtons[currentButtons.size() - 1 - i]);
			tick(0.1);
			hideAlert();
			the<TipsManager>().hideTips();
			pressCount++;
		}
		// Some buttons lock the screen until the server replies, for at most 10 seconds.
		EXPECT_TRUE(wait([] { return !the<ScreenLock>().isLocked(); }, 11)) << screen.name;
	}
	void pressAll(std::span<const TestedScreen> screens)
	{
		for(auto &screen : screens)
			pressAll(screen);
	}
	// Cuts the connection while the client waits for replies. After the reconnect nothing may stay locked.
	void disconnectDuringRequests(const TestedScreen &screen)
	{
		openAndWait(screen);
		for(size_t i = 1; i < 6 && !isAlertActive() && !the<UIMgr>().getShowingDlgs().empty(); i++)
			if(const auto currentButtons = frontScreenButtons(); currentButtons.size() >= i)
				tap(*currentButtons[currentButtons.size() - i]);
		player().line->disconnect();
		tick(0.5);
		hideAlert();
		the<GameSocket>().connect();
		EXPECT_TRUE(wait([] { return !the<ScreenLock>().isLocked(); }, 11)) << screen.name;
		tick(1);
	}
	void disconnectDuringRequests(std::span<const TestedScreen> screens)
	{
		for(auto &screen : screens)
			disconnectDuringRequests(screen);
	}

	int pressCount = 0;

private:
	static void collectButtons(Node &parent, std::vector<Node *> &found)
	{
		for(Node *child : parent.children())
			if(child->visible()) {
				if(const auto *item = dynamic_cast<MenuItem *>(child); item && item->isEnabled())
					found.push_back(child);
				collectButtons(*child, found);
			}
	}
	static Dialog *frontScreen()
	{
		const auto screens = the<UIMgr>().getShowingDlgs();
		return screens.empty() ? nullptr : screens.back();
	}
	static std::vector<Node *> frontScreenButtons()
	{
		std::vector<Node *> found;
		if(Dialog *screen = frontScreen())
			collectButtons(*screen, found);
		return found;
	}
};
