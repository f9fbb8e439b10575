/*
 * Runs the chat screen, where the current tab decides which history the panel shows and which
 * functions send what the player writes or records. The table PAGES ties these together: a tab
 * click, the send button and a finished recording each look up their Page by the tab's number. The
 * panel reads the history itself whenever it redraws, so new messages only need a scheduled
 * update. Emotions come back as an event and are added to the input.
 */
#include "features/chat/ChatUI.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "engine/EditBox.h"
#include "features/chat/BlockWordController.h"
#include "features/chat/ChatController.h"
#include "features/chat/ChatEvents.h"
#include "features/chat/ChatPanel.h"
#include "features/chat/EmotionUI.h"
#include "features/chat/HoldToTalk.h"
#include "features/chat/VoiceChat.h"
#include "features/role/RoleController.h"
#include "scene/Game.h"
#include "ui/FloatingMsg.h"

using enum ChatChannelType::Value;

namespace {
// A message of one line is 40 units high, so with the gap of 12 its band is 52 high.
constexpr ChatPanelLook LOOK{.size = 20, .gap = 12, .bands = true};

// A tab, with the functions that send a text and a voice message from there.
struct Page {
	ChatChannelType::Value channel;
	const char *button, *caption;
	void (ChatController::*send)(const std::string &);
	void (VoiceChat::*sendVoice)() = nullptr; // null where voice messages can't be sent
};

// Private messages are written on another screen, FriendPrivateChat. What is written on the private tab here goes to
// everybody, and the tab says so.
constexpr Page PAGES[] = {
	{eChannelAll, "btnChatChannelAll", "ttfAll", &ChatController::sendWorldChat, &VoiceChat::sendVoiceChat},
	{eChannelGuild, "btnChatChannelGuild", "ttfGuild", &ChatController::sendGuildChat, &VoiceChat::sendGuildVoiceChat},
	{eChannelTeam, "btnChatChannelTeam", "ttfTeam", &ChatController::sendTeamChat},
	{eChannelPrivate, "btnChatChannelPrivate", "ttfPrivate", &ChatController::sendWorldChat},
	{eChannelSystem, "btnChatChannelSystem", "ttfSystem", &ChatController::sendSystemChat}};

// `tab` must be from 1 to 5. The numbers match the order of PAGES because initTabs adds the
// buttons in that order.
const Page &getPage(int tab) // tabs count from 1
{
	return PAGES[tab - 1];
}
}

void ChatUI::update()
{
	if(ChatUI *screen = getBuiltInstance())
		screen->panel->scheduleUpdate();
}

void ChatUI::initUI()
{
	input = &node<EditBox>("edChatPanel");
	panel = &node("nodeChatPanel").addNew<ChatPanel>(node("nodeChatPanel").size(), LOOK);
	// showPage uses `panel`, so the panel has to exist before the tabs do.
	initTabs();

	onButton("menuItemSendChat", [this] { sendChat(); });
	onButton("menuItemEmotion", [this] { EmotionUI::showIn(node("nodeEmotion")); });
	node<Sprite>("sprVoice").addNew<HoldToTalk>(node("nodeRecord"), [this] { sendVoice(); });

	auto &events = the<Event>();
	keepSubscription(events.Register(ON_EMOTION_ITEM_SELECT, [this](const std::string &code) {
		input->setText(input->text() + code);
		node("nodeEmotion").removeChildren();
	}));
	// Each status has its own text: status 3 shows "chat.chat_status_3".
	keepSubscription(events.Register(
		ON_CHAT_STATUS, [](int status, int) { showFailMsg(text("chat.chat_status_" + std::to_string(status))); }));
}

void ChatUI::initTabs()
{
	const bool isInTeam = the<Game>().getSceneType() == SceneType::stTeamDungeon;
	const auto firstChannel = isInTeam ? eChannelTeam : eChannelAll;

	Tab::Options options{.clickHandler = [this](int tab, int) { showPage(tab); }};
	for(auto &page : PAGES) {
		options.items.push_back(&node<MenuItem>(page.button));
		options.labels.push_back(&node<Label>(page.caption));
		// The page has just been added, so the size is its number counted from 1. The team channel
		// is the third page and gives 3.
		if(page.channel == firstChannel)
			options.defaultTab = options.items.size();
	}
	tabs = Tab(options);
}

void ChatUI::showPage(int tab)
{
	const Page &page = getPage(tab);
	// The panel calls this at each redraw and gets the history as it is then, so the source only
	// changes with the tab.
	panel->setMessageSource([channel = page.channel] { return &the<ChatController>().history(channel); });
	node("ttfPrivateHint").setVisible(page.channel == eChannelPrivate);
	node<Label>("ttfRecord").setText(text(page.sendVoice ? "chat.voice_release" : "chat.voice_channels"));
}

void ChatUI::sendChat()
{
	if(input->text().empty())
		return;
	const std::string maskedText = the<BlockWordController>().replace_chat_content(input->text());
	// The masked copy must be taken before this. The input is emptied even if the level check
	// below refuses the message.
	input->setText("");

	auto &controller = the<ChatController>();
	const Page &page = getPage(tabs.get_cur_tab());
	if(the<RoleController>().get_lv() < ChatController::REQUIRED_LEVEL)
		controller.alert(page.channel, "chat.not_enought_lv");
	else
		(controller.*page.send)(maskedText);
}

// Runs when the recording is complete, not when it starts. If the player changes the tab in
// between, the new tab decides where the message goes.
void ChatUI::sendVoice()
{
	if(!isBuilt()) // the player has closed the chat during the recording
		return;
	const Page &page = getPage(tabs.get_cur_tab());
	// The team, private and system tabs have no such function. The button still records there, but
	// nothing is sent.
	if(page.sendVoice)
		(the<VoiceChat>().*page.sendVoice)();
}
