/*
 * Creates the arrow and, once its figure has loaded, hangs the optional title on the figure's
 * "wenzi".
 */
#include "battle/show/AtkGuide.h"
#include "core/Enums.h"
#include "engine/Label.h"
#include "ui/widgets/Palette.h"

std::shared_ptr<AtkGuide> AtkGuide::create(int resId, int guideId, const std::string &movement,
										   const std::string &title)
{
	// The title goes in through the constructor because initAfterResLoaded reads it.
	auto guide = std::make_shared<AtkGuide>(resId, guideId, title);
	guide->curMovement = movement;
	guide->loadAnimate();
	return guide;
}

void AtkGuide::initAfterResLoaded()
{
	Graph::initAfterResLoaded();
	if(title.empty() || !getArmature())
		return;
	const auto words = std::make_shared<Label>(title, TextStyle{.size = 32, .outline = 2});
	words->setColor(colorOnDarkBackground(Color::WHITE));
	getArmature()->attachNode("wenzi", words);
}
