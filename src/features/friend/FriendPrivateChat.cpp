/*
 * Shows the chat with one player and sends the text typed there. The panel reads its messages from
 * `FriendController`, so this window stores none itself and merely schedules an update when
 * something changes. Sending goes through the controller, and an event tells other listeners about
 * the message.
 */
#include "features/friend/FriendPrivateChat.h"
#include "app/phone/NativeLayer.h"
#include "engine/EditBox.h"
#include "features/chat/ChatEvents.h"
#include "features/chat/ChatLayout.h"
#include "features/chat/ChatPanel.h"
#include "features/chat/EmotionUI.h"
#include "features/chat/HoldToTalk.h"
#include "features/friend/FriendController.h"
#include "features/friend/FriendEvents.h"
#include "features/friend/PlayerRow.h"
#include "ui/ArtNum.h"
#include "ui/Formats.h"
#include "ui/NodeTools.h"

namespace {
constexpr ChatPanelLook LOOK{.size = 21, .gap = 22, .bands = true};
}

void FriendPrivateChat::addChatItem()
{
	// Without a built window there is nothing to update; the controller holds the messages until
	// one is opened.
	if(FriendPrivateChat *window = getBuiltInstance())
		window->panel->scheduleUpdate();
}

FriendPrivateChat::FriendPrivateChat(PlayerCard player) : partner(std::move(player))
{
	fillMissingFields(partner);
}

void FriendPrivateChat::initUI()
{
	showChatPartner();
	panel = &node("nodeMsgPanel").addNew<ChatPanel>(node("nodeMsgPanel").size(), LOOK);
	// `getPrivateChat` creates an empty conversation for a new partner, so the source has a list
	// to point to even before the first message.
	panel->setMessageSource([id = partner.player_id] { return &the<FriendController>().getPrivateChat(id); });

	onButton("onMsgSend", [this] { onMsgSend(); });
	onButton("onEmotion", [this] { EmotionUI::showIn(node("nodeEmotion")); });
	onButton("onAddFriend", [this] { the<FriendController>().requestAddFriend(partner.name); });
	node<Sprite>("sprVoice").addNew<HoldToTalk>(node("nodeRecord")); // recordings made here aren't sent to anybody
	node("sprVoice").setVisible(the<NativeLayer>().platform() != TargetPlatform::ios);

	// The code of the chosen emotion is appended to the text, and the picker closes after one
	// choice.
	keepSubscription(the<Event>().Register(ON_EMOTION_ITEM_SELECT, [this](const std::string &code) {
		auto &input = node<EditBox>("edtMsg");
		input.setText(input.text() + code);
		node("nodeEmotion").removeChildren();
	}));
	keepSubscription(the<Event>().Register(ON_PRIVATE_CHAT_NUM_CHANGE, [this] { panel->scheduleUpdate(); }));
}

void FriendPrivateChat::showChatPartner()
{
	node<Label>("ttfTitle").setText(partner.name);
	// Comes after the title is set, since the panel is fitted to that label.
	fitPanelToTitle(node<Panel>("sprTitle"), node<Label>("ttfTitle"));
	node<Label>("ttfLv").setText(levelText(partner.lv));
	showPortrait(node("nodeIcon"), partner);
	node<Sprite>("sprVip").setFrame(vipBadgeFrame(partner.vip));
	node("nodeVip").add(createCentredDigitImages("common_phb_", partner.vip));
	node("nodeAddFriend").setVisible(!partner.bFriend);
}

void FriendPrivateChat::onMsgSend()
{
	auto &input = node<EditBox>("edtMsg");
	const std::string text = input.text();
	if(text.empty())
		return;

	const ChatItem message(ChatChannelType::eChannelPrivate, ChatChannelContentType::TEXT, getMyCard(), text);
	// Two versions are needed: the stored one carries the partner's id, while the event passes on
	// the one with the player's own card.
	ChatItem storedMessage = message;
	storedMessage.player_id = partner.player_id; // assigns the message to the chat with this player
	the<FriendController>().sendPrivateChat(partner.player_id, std::move(storedMessage));
	the<Event>().Trigger(ON_SEND_PRIVATE_CHAT, message);
	// Cleared without waiting for the server's answer.
	input.setText("");
}
