#include "hud/Conversation.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "hud/Huds.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr Size STRIP{2000, 50}; // wider than any screen
constexpr float ABOVE = 25;

Node *holder()
{
	const Hud *town = the<Huds>().at(HudKind::town);
	return town ? town->find("nodeConversation") : nullptr;
}
}

void showConversation(std::function<void()> onTapped)
{
	hideConversation();
	Node *place = holder();
	if(!place)
		return cclog("no mainUI");
	for(const char *sheet : {"ui/NPCjjrenwu", "ui/common"})
		the<Frames>().addSheet(sheet);
	auto &strip = place->addNew<Node>();
	strip.setY(ABOVE);
	strip.addNew<Panel>("NPCjjrenwu_NPCduihuatongmingdi.png", STRIP);
	strip.addNew<Label>(text("common.coversation"), TextStyle{.size = 20, .outline = 2})
		.setColor(colorOnDarkBackground(Color::WHITE));
	auto &button = strip.addNew<MenuItem>();
	button.setAnchor({0.5f, 0.5f});
	button.setSize(STRIP);
	button.onTap = [onTapped = std::move(onTapped)](int, MenuItem &) { onTapped(); };
}

void hideConversation()
{
	if(Node *place = holder())
		place->removeChildren();
}
