/*
 * Builds the conversation bar anew under a marker node of the town's HUD and removes it by
 * clearing that node, so nothing else should be put there.
 */
#include "hud/Conversation.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "hud/Huds.h"
#include "ui/widgets/Palette.h"

namespace {
Node *findConversationPlace()
{
	const Hud *town = the<Huds>().at(HudKind::town);
	return town ? town->find("nodeConversation") : nullptr;
}
}

void showConversation(std::function<void()> onTapped)
{
	constexpr Size STRIP_SIZE{2000, 50}; // wider than any screen
	// Removes an earlier bar, whose button would still call the old callback.
	hideConversation();
	Node *place = findConversationPlace();
	if(!place)
		return cclog("no mainUI");
	for(const char *sheet : {"ui/NPCjjrenwu", "ui/common"})
		the<Frames>().addSheet(sheet);

	auto &strip = place->addNew<Node>();
	// Raised by half its height, so that the centred button spans 0 to 50 above the marker.
	strip.setY(STRIP_SIZE.height / 2);
	strip.addNew<Panel>("NPCjjrenwu_NPCduihuatongmingdi.png", STRIP_SIZE);
	auto &label = strip.addNew<Label>(text("common.coversation"), TextStyle{.size = 20, .outline = 2});
	label.setColor(colorOnDarkBackground(Color::WHITE));

	auto &button = strip.addNew<MenuItem>();
	button.setAnchor({0.5f, 0.5f});
	button.setSize(STRIP_SIZE);
	// Called without a check, so the callback mustn't be empty.
	button.onTap = [onTapped = std::move(onTapped)](int, MenuItem &) { onTapped(); };
}

void hideConversation()
{
	if(Node *place = findConversationPlace())
		place->removeChildren();
}
