#pragma once
#include "core/Enums.h"
#include "features/GrownTest.h"
#include "hud/Huds.h"
#include "hud/IconMarks.h"
#include "hud/MainUI.h"
#include "hud/TownIcon.h"
#include "net/messages/pt_13.h"
#include "ui/Screen.h"

// A new player in town, with access to the icons of the HUD. Icons that don't exist are null.
class TownHudTest : public NewcomerTest {
protected:
	// Unlocks exactly these functions, without announcing them.
	void openFunctions(const std::vector<int16_t> &functions)
	{
		constexpr uint8_t ALL_OPEN_FUNCTIONS = 1;
		sendToClient(FunctionsOpened{ALL_OPEN_FUNCTIONS, functions});
	}

	static MainUI &townHud() { return *the<Huds>().get<MainUI>(); }

	// Blocks of the HUD, by their tags in its layout.
	static Node &cornerBlock() { return townHud().blockWithTag(1000); }
	static Node &menuBlock() { return townHud().blockWithTag(3000); }
	static Node &bottomBar() { return townHud().blockWithTag(4000); }

	static TownIcon *cornerIcon(Misc icon) { return findIcon(cornerBlock().requireChild(1100), icon); }
	static TownIcon *menuIcon(Module icon) { return findIcon(menuBlock().requireChild(3300), icon); }

	// The marks of these two buttons belong to the nodes around them.
	static Node &markedMenuButton() { return *townHud().node("expanseBtn").parent(); }
	static Node &markedGridButton() { return *townHud().node("btnFunctions").parent(); }
	static bool hasMark(const Node *icon, IconMark mark) { return icon && icon->findChild(mark); }

	bool waitForScreen(const char *name, double seconds = 10)
	{
		const auto isBuilt = [=] {
			const DialogUI *screen = the<Screens>().findScreen(name);
			return screen && screen->isBuilt();
		};
		return wait(isBuilt, seconds);
	}

private:
	static TownIcon *findIcon(const Node &group, int tag)
	{
		const Node *icons = group.findChild(ICON_GROUP_TAG);
		return icons ? dynamic_cast<TownIcon *>(icons->findChild(tag)) : nullptr;
	}
};
