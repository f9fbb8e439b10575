/*
 * Builds the town's icons and opens their functions. Opening first makes the hero stand still,
 * then tries the callback registered for the function, and falls back to the named screen only if
 * openByCallback() returns false.
 */
#include "hud/TownIcon.h"
#include "core/SoundManager.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/Functions.h"
#include "ui/Screens.h"

TownIcon::TownIcon(const std::string &word, std::function<void()> onTapped)
{
	const std::string name = "mainUI_" + word;
	item = &addNew<MenuItem>(name + "_Normal.png", name + "_Selected.png");
	item->passOpacityToChildren(true);
	item->name = word;
	item->onTap = [onTapped = std::move(onTapped)](int, MenuItem &) { onTapped(); };
}

void stopHeroToOpenScreen(bool playsClickSound)
{
	if(playsClickSound)
		the<SoundManager>().playButtonClickEffect();
	// There may be no hero, and the screen opens all the same.
	if(MainRole *hero = the<Game>().getMainRole())
		hero->stand();
}

void openFunctionFromTown(int function, const char *screen, std::optional<int> screenArg, bool playsClickSound)
{
	stopHeroToOpenScreen(playsClickSound);
	if(!the<Functions>().openByCallback(function))
		the<Screens>().show(screen, {.number = screenArg});
}
