#include "hud/TownIcon.h"
#include "core/SoundManager.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/Functions.h"
#include "ui/Screens.h"

TownIcon::TownIcon(const std::string &word, std::function<void()> tapped)
{
	const std::string name = "mainUI_" + word;
	item = &addNew<MenuItem>(name + "_Normal.png", name + "_Selected.png");
	item->passOpacityToChildren(true);
	item->name = word;
	item->onTap = [tapped = std::move(tapped)](int, MenuItem &) { tapped(); };
}

void stopForScreen(bool clicks)
{
	if(clicks)
		the<SoundManager>().playButtonClickEffect();
	if(MainRole *hero = the<Game>().getMainRole())
		hero->stand();
}

void openFromTown(int function, const char *screen, std::optional<int> number, bool clicks)
{
	stopForScreen(clicks);
	if(!the<Functions>().openOwnScreen(function))
		the<Screens>().show(screen, {.number = number});
}
