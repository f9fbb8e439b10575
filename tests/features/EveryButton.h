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
	struct Opened {
		const char *name;
		std::function<void()> show;
	};
	Player &player() { return *server().onlinePlayers()[0]; }

	void open(const Opened &screen)
	{
		the<UIMgr>().closeAllDlg();
		tick(0.5);
		screen.show();
		ASSERT_TRUE(wait([] { return !buttons().empty(); })) << screen.name;
		tick(0.5);
	}
	// Taps as many buttons as the screen has when it opens, one after another. Alerts and tips are closed after each
	// tap, and the screen is opened again when a tap has closed it.
	void pressAll(const Opened &screen)
	{
		open(screen);
		const size_t all = buttons().size();
		EXPECT_GT(all, 0u) << screen.name;
		for(size_t i = 0; i < all; i++) {
			if(the<UIMgr>().getShowingDlgs().empty())
				open(screen);
			if(const auto now = buttons(); i < now.size())
				// Start with the last button: the main buttons come last, and they need the initial selection.
				tap(*now[now.size() - 1 - i]);
			tick(0.1);
			hideAlert();
			the<TipsManager>().hideTips();
			pressed++;
		}
		// Some buttons lock the screen until the server replies, for at most 10 seconds.
		EXPECT_TRUE(wait([] { return !the<ScreenLock>().isLocked(); }, 11)) << screen.name;
	}
	void pressAll(std::span<const Opened> screens)
	{
		for(auto &screen : screens)
			pressAll(screen);
	}
	// Cuts the connection while the client waits for replies. After the reconnect nothing may stay locked.
	void breakLine(const Opened &screen)
	{
		open(screen);
		for(size_t i = 1; i < 6 && !isAlertActive() && !the<UIMgr>().getShowingDlgs().empty(); i++)
			if(const auto now = buttons(); now.size() >= i)
				tap(*now[now.size() - i]);
		player().line->disconnect();
		tick(0.5);
		hideAlert();
		the<GameSocket>().connect();
		EXPECT_TRUE(wait([] { return !the<ScreenLock>().isLocked(); }, 11)) << screen.name;
		tick(1);
	}
	void breakLine(std::span<const Opened> screens)
	{
		for(auto &screen : screens)
			breakLine(screen);
	}

	int pressed = 0;

private:
	static void collect(Node &in, std::vector<Node *> &found)
	{
		for(Node *child : in.children())
			if(child->visible()) {
				if(const auto *item = dynamic_cast<MenuItem *>(child); item && item->isEnabled())
					found.push_back(child);
				collect(*child, found);
			}
	}
	static std::vector<Node *> buttons()
	{
		std::vector<Node *> found;
		if(const auto open = the<UIMgr>().getShowingDlgs(); !open.empty())
			collect(*open.back(), found);
		return found;
	}
};
