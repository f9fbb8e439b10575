/*
 * Plays the chat from both ends: the tests push messages from a game server or tap and type on the
 * chat screen, let time pass with tick, and then look at the channel histories, the visible nodes
 * and the messages the server has received. Nothing arrives before a tick, so each push or tap is
 * followed by one before its result is checked. Voice tests swap the audio device or the recorder
 * for a substitute. The tests with two clients share one server and switch between the players,
 * and the last test saves pictures.
 */
#include "Shown.h"
#include "TextsIn.h"
#include "TwoClients.h"
#include "WindowPictureTest.h"
#include "app/phone/PhoneEvents.h"
#include "config/GameCfg.h"
#include "core/MultiLang.h"
#include "engine/Audio.h"
#include "engine/EditBox.h"
#include "engine/FileSystem.h"
#include "features/activity/ActivityRecords.h"
#include "features/chat/BlockWordController.h"
#include "features/chat/ChatController.h"
#include "features/chat/ChatEvents.h"
#include "features/chat/ChatLinks.h"
#include "features/chat/ChatUI.h"
#include "features/chat/LatestChat.h"
#include "features/chat/VoiceButton.h"
#include "features/chat/VoiceChat.h"
#include "features/friend/FriendController.h"
#include "features/friend/FriendPrivateChat.h"
#include "features/rank/RankEntry.h"
#include "features/role/RoleController.h"
#include "features/training/TrainingUI.h"
#include "gameserver/Company.h"
#include "net/GameSocket.h"
#include "ui/UIMgr.h"

using enum ChatChannelType::Value;

namespace {
// Notices of kind 2 appear in the strip nodeNotice, those of kind 1 in the system channel.
const Shown notice([] { the<GameSocket>().dispatchMessage(ServerNotice{2, "灯亮了"}); });

// An audio device that records what it is asked to play.
struct RecordingAudioDevice : AudioDevice {
	// Kept apart from the device because Audio takes ownership of the device, while the test goes
	// on reading these values.
	struct Played {
		bool paused = false;
		std::string effect; // file content of the last sound effect
	};
	explicit RecordingAudioDevice(Played &played) : played(played) {}
	void playMusic(const std::string &) override {}
	void setMusicPaused(bool isPaused) override { played.paused = isPaused; }
	bool playEffect(int, const std::string &path, bool) override
	{
		// The content is stored instead of the path, so a test can compare the sound with the
		// recording byte by byte. A file that can't be read counts as empty.
		played.effect = readFile(path).value_or("");
		return true;
	}
	void stopEffect(int) override {}
	void setVolumes(float, float) override {}
	Played &played;
};

class ChatTest : public TalkingTest {
protected:
	ChatTest()
	{
		// The game has to be entered first, because player() needs somebody online. Level 10 is
		// enough to chat, whereas level 4 is refused in a test below.
		enterGame();
		the<BlockWordController>().start();
		the<RoleController>().getRoleInfo().lv = 10;
	}
	Player &player() { return *server().onlinePlayers()[0]; }
	// The chat screen must be open. The tick gives the message time to reach the server and come
	// back.
	void sendText(const std::string &text)
	{
		ChatUI::getInstance()->node<EditBox>("edChatPanel").setText(text);
		tap("menuItemSendChat");
		tick(0.2);
	}
	const ChatItems &allMessages() { return the<ChatController>().getAllChatContent(); }
	static WorldChat worldMessage(const std::string &content)
	{
		return {.player_id = ObjId(9), .name = "燕", .content = content};
	}
};
}

TEST_F(ChatTest, EachChannelKeepsItsLastThirtyMessages)
{
	// The combined history receives 40 + 5 + 1 = 46 messages and keeps 30, so the first 16,
	// numbered 0 to 15, drop out and "16" is the oldest left. The guild and system messages are
	// also kept in histories of their own.
	for(int i = 0; i < 40; i++)
		player().push(worldMessage(std::to_string(i)));
	for(int i = 0; i < 5; i++)
		player().push(GuildChat{.content = "g" + std::to_string(i)});
	player().push(ServerNotice{1, "告示"});
	tick(0.2);
	EXPECT_EQ(allMessages().size(), 30u);
	EXPECT_EQ(allMessages().front().content, "16");
	EXPECT_EQ(allMessages().back().content, "告示");
	EXPECT_EQ(the<ChatController>().getGuildChatContent().size(), 5u);
	EXPECT_EQ(the<ChatController>().getSystemChatContent().size(), 1u);
}

TEST_F(ChatTest, MessagesLinkingToALockedFeatureAreHidden)
{
	int notifications = 0;
	const auto subscription = the<Event>().Register(ON_RECV_CHAT_MSG, [&](const ChatItems &) { notifications++; });
	the<RoleController>().setOpenFunctions({FunctionIDS::Rank});
	const std::string link = "看@eventType=openDlg,desc=去看,function_id=";
	// Only the link to Rank, the one open function, gets through. Mars is locked, and "x" is no
	// function id, which hides the message as well.
	for(auto &function : {std::to_string(FunctionIDS::Rank), std::to_string(FunctionIDS::Mars), std::string("x")})
		player().push(worldMessage(link + function));
	// Text behind an @ that isn't a link doesn't hide a message. With the Rank link that makes two
	// messages and one notification for each, although all four arrive in the same tick.
	player().push(worldMessage("不是链接@随便"));
	tick(0.2);
	EXPECT_EQ(allMessages().size(), 2u);
	EXPECT_EQ(notifications, 2);
}

TEST_F(ChatTest, RefusedMessageIsExplainedInTheSameTab)
{
	ChatUI::showDlg();
	tick(0.5);
	const struct {
		const char *tab;
		const char *reason;
		ChatChannelType::Value channel;
	} cases[] = {{"btnChatChannelGuild", "chat.not_in_guild", eChannelGuild},
				 {"btnChatChannelTeam", "chat.not_in_team", eChannelTeam},
				 {"btnChatChannelSystem", "chat.not_allow_chat_in_system", eChannelSystem}};
	for(auto &testCase : cases) {
		tap(testCase.tab);
		sendText("有人吗");
		// Exactly one entry means that the explanation takes the place of the refused text and
		// lands in the channel where the player wrote it.
		ASSERT_EQ(the<ChatController>().history(testCase.channel).size(), 1u) << testCase.tab;
		EXPECT_EQ(the<ChatController>().history(testCase.channel)[0].content, text(testCase.reason));
	}

	EXPECT_FALSE(findVisibleNode("ttfPrivateHint"));
	tap("btnChatChannelPrivate");
	EXPECT_TRUE(findVisibleNode("ttfPrivateHint")) << "players must know that everybody reads what they write here";
	sendText("喂");
	// This is the first message to reach the world channel, so the count also shows that none of
	// the three refused ones was diverted there.
	EXPECT_EQ(server().countReceived<SendWorldChat>(), 1) << "the private tab sends to the world channel";

	// Below the required level the count stays at 1 and the reason appears in the combined
	// history. The input field is emptied although nothing was sent.
	the<RoleController>().getRoleInfo().lv = 4;
	tap("btnChatChannelAll");
	sendText("喂");
	EXPECT_EQ(server().countReceived<SendWorldChat>(), 1);
	EXPECT_EQ(allMessages().back().content, text("chat.not_enought_lv"));
	EXPECT_EQ(ChatUI::getInstance()->node<EditBox>("edChatPanel").text(), "");
}

TEST_F(ChatTest, LinksOpenOnlyAllowedScreens)
{
	// The login screen, a path with "..", a name without its ui/ prefix and an empty name must all
	// leave the screen as it is.
	for(const char *ui : {"ui/LoginUI", "ui/../RankEntry", "RankEntry", ""}) {
		followLink(ChatLink("eventType=openDlg,ui=" + std::string(ui)), LinkPlace::line);
		tick(0.3);
		EXPECT_TRUE(the<UIMgr>().getShowingDlgs().empty()) << ui;
	}

	// "1x" is no number, so nothing happens.
	followLink(ChatLink("eventType=join3v3,team_id=1x,gold=5"), LinkPlace::line);
	player().push(worldMessage("看@eventType=openDlg,desc=去看,ui=ui/RankEntry"));
	ChatUI::showDlg();
	tick(0.5);
	// Here the link is followed by a tap on the message, to cover the way from the pushed text to
	// the opened screen.
	tap("chatLink");
	tick(0.5);
	EXPECT_TRUE(RankEntry::getBuiltInstance());

	followLink(ChatLink("eventType=openDlg,ui=ui/TrainingUI"), LinkPlace::line);
	tick(0.5);
	EXPECT_TRUE(TrainingUI::getBuiltInstance()) << "the link opens the training screen";

	// Opening the chat again puts it in front of the training screen. The link must then raise the
	// existing dialog, and the last dialog in the list is the front one.
	ChatUI::showDlg();
	tick(0.5);
	followLink(ChatLink("eventType=openDlg,ui=ui/TrainingUI"), LinkPlace::line);
	EXPECT_EQ(the<UIMgr>().getShowingDlgs().back(), TrainingUI::getBuiltInstance()->dialog())
		<< "the open screen moves to the front";

	// The pool is announced as active before its link is followed below.
	the<GameSocket>().dispatchMessage(WishingPoolOpen{.active = 1});
	for(const auto &[ui, screen] : {std::pair("ui/team3v3/Team3v3Entry", "Team3v3Entry"),
									{"ui/sacredWeapon/SacredWeaponUI", "SacredWeaponUI"},
									{"ui/Welfare", "WelfareUI"},
									{"ui/TargetUI", "TargetUI"},
									{"ui/WishingPoolUI", "WishingPoolUI"}}) {
		// The screen is looked up without a tick, so followLink has to create it at once. Path and
		// screen name can differ, as in ui/Welfare and WelfareUI.
		followLink(ChatLink("eventType=openDlg,ui=" + std::string(ui)), LinkPlace::line);
		EXPECT_TRUE(the<Screens>().findScreen(screen)) << ui;
	}
}

TEST_F(ChatTest, HudShowsTheNewestMessageShortened)
{
	auto &line = the<Theatre>().stage()->addNew<LatestChat>(Size{376, 40});
	player().push(worldMessage("一"));
	player().push(worldMessage("一二三四五六七八九十一二三"));
	tick(0.2);
	// Thirteen characters are cut to eleven. The tag and the name don't count towards that limit.
	EXPECT_EQ(collectTexts(line), text("chat.tag.world") + "燕:一二三四五六七八九十一...");

	player().push(ServerNotice{1, "今晚八点全城点灯，请各位侠士到持灯人处领取灯油。"});
	tick(0.2);
	const std::string displayedText = collectTexts(line);
	// The comma counts as a character: eight before it and two after it make eleven.
	EXPECT_EQ(displayedText, text("chat.tag.system") + " 今晚八点全城点灯，请各...");

	the<ChatController>().alert(ChatChannelType::eChannelWorld, "chat.not_in_team"); // shown only on the chat screen
	// A second LatestChat is built after the message arrived, so the newest message has to be
	// remembered outside the widget. The alert must not replace it.
	EXPECT_EQ(collectTexts(the<Theatre>().stage()->addNew<LatestChat>(Size{376, 40})), displayedText)
		<< "the next scene's HUD shows the same message";
}

TEST_F(ChatTest, HudShowsTheSenderAndTheLinkOfALongMessage)
{
	auto &line = the<Theatre>().stage()->addNew<LatestChat>(Size{376, 40});
	std::string longText;
	for(int i = 0; i < 40; i++)
		longText += "灯";
	// Gives the height of a node above the origin of the widget, or -1 if there is no such node.
	// The check for at least 0 therefore also fails when the link is missing.
	const auto getHeight = [&](const char *nodeName) {
		const Node *node = line.find(nodeName);
		return node ? node->localToWorld({}).y - line.localToWorld({}).y : -1;
	};

	ChatItem voiceMessage;
	voiceMessage.player_id = ObjId{5};
	voiceMessage.name = "燕";
	voiceMessage.content_type = ChatChannelContentType::VOICE;
	// The fields are duration, voice id and spoken text. Forty characters would wrap, yet the name
	// has to stay at height 0.
	voiceMessage.content = "3,1," + longText;
	the<Event>().Trigger(ON_RECV_CHAT_MSG, ChatItems{voiceMessage});
	tick(0.2);
	EXPECT_EQ(getHeight("chatName"), 0);

	player().push(worldMessage(longText + "@eventType=openDlg,desc=去看,ui=ui/RankEntry"));
	tick(0.2);
	EXPECT_GE(getHeight("chatLink"), 0);
	EXPECT_LT(getHeight("chatLink"), 40);
	// The widget is 40 high. The name and the link have to share a row within it, so the long text
	// between them must give way.
	EXPECT_EQ(getHeight("chatName"), getHeight("chatLink"));
}

TEST_F(ChatTest, NoticesAreShownOneAfterAnother)
{
	for(const char *notice : {"一", "二", "三"})
		player().push(ServerNotice{2, notice});
	tick(1);
	ASSERT_TRUE(findVisibleNode("nodeNotice"));
	// Exactly one child means that two notices never overlap at the moments checked. The label
	// sits three levels below the strip.
	const auto isNoticeShown = [this](const std::string &text) {
		Node &strip = *findVisibleNode("nodeNotice");
		return strip.children().size() == 1 &&
			   static_cast<Label &>(*strip.children()[0]->children()[0]->children()[0]).text() == text;
	};
	EXPECT_TRUE(isNoticeShown("一"));

	// Ten seconds after the push the first notice has made way for the second.
	tick(9);
	EXPECT_TRUE(isNoticeShown("二"));

	// The third notice is still waiting at this point. If it stayed in the queue it would follow
	// the second and keep the strip visible at the last check.
	the<ChatController>().clear_broadcast_msg();
	tick(9.5);
	EXPECT_FALSE(findVisibleNode("nodeNotice"));
}

TEST_F(ChatTest, HoldingTheButtonSendsAPlayableVoiceMessage)
{
	ChatUI::showDlg();
	tick(0.5);
	RecordingAudioDevice::Played played;
	// The device is replaced before recording, so that pausing the music and playing the message
	// both reach the recorder.
	the<Audio>().setDevice(std::make_unique<RecordingAudioDevice>(played));
	recordVoiceMessage();
	EXPECT_FALSE(findVisibleNode("nodeRecord"));
	ASSERT_EQ(allMessages().size(), 1u);
	EXPECT_EQ(allMessages()[0].content_type, ChatChannelContentType::VOICE);

	tap("voice");
	// The recording is fetched only after the tap, so the button shows loading until the server
	// has answered.
	EXPECT_EQ(firstVoiceMessageState(), VoiceButton::loading);

	tick(0.5);
	EXPECT_EQ(firstVoiceMessageState(), VoiceButton::playing);
	EXPECT_TRUE(played.paused);
	// The sound has travelled to the server and back and must equal the recorder's own file. The
	// next check is needed because two empty strings would be equal too.
	EXPECT_EQ(played.effect, readFile(the<VoiceChat>().getRecorderFileName()));
	EXPECT_FALSE(played.effect.empty());

	// The short recording is over by now, so the music resumes and the button can be tapped again.
	tick(3);
	EXPECT_FALSE(played.paused);
	EXPECT_EQ(firstVoiceMessageState(), VoiceButton::normal);

	// Cleared so that only a sound started by the messages below can show up in it.
	played.effect.clear();
	// Only MP3 is played, since small files of other formats can unpack to more than the memory holds.
	for(const char *other : {"RIFF", "fLaC", "\xFF\xFB\x01M.K."})
		the<GameSocket>().dispatchMessage(VoiceRecording{.data = other});
	EXPECT_EQ(played.effect, "");
}

TEST_F(ChatTest, TeamTabDoesNotPromiseToSendVoiceMessages)
{
	ChatUI::showDlg();
	tick(0.5);
	// The reference stays valid across the change of tab, because the same label gets a new text.
	const Label &hint = ChatUI::getInstance()->node<Label>("ttfRecord");
	EXPECT_EQ(hint.text(), text("chat.voice_release"));
	tap("btnChatChannelTeam");
	EXPECT_EQ(hint.text(), text("chat.voice_channels"));
	// The button still reacts to the touch on this tab, but neither voice message may reach the
	// server.
	recordVoiceMessage();
	EXPECT_EQ(server().countReceived<SendWorldVoiceChat>() + server().countReceived<SendGuildVoiceChat>(), 0);
}

TEST_F(ChatTest, VoiceMessageStopsLoadingWithoutAConnection)
{
	// Changed after the game was entered, so the existing connection still delivers the message
	// below. Only a connection opened later, for fetching the recording, meets the dead port.
	the<GameCfg>().port = 1; // nothing answers there
	ChatUI::showDlg();
	player().push(WorldVoiceChat{.player_id = ObjId(9), .name = "燕", .length = 100, .voice_id = 1});
	tick(0.5);
	tap("voice");
	tick(10);
	// Giving up takes more than 10 but less than 20 seconds.
	EXPECT_EQ(firstVoiceMessageState(), VoiceButton::loading);
	tick(10);
	EXPECT_EQ(firstVoiceMessageState(), VoiceButton::normal);
}

TEST_F(ChatTest, ChatDoesNotSendARecordingMadeByAnotherScreen)
{
	// Writes no file and reports no end, so the recording begun on the chat screen never
	// completes.
	struct BrokenMicrophone : VoiceBackend {
		void startRecording(const std::string &) override {}
		void stopRecording() override {}
		void play(const std::string &) override {}
	};
	the<VoiceChat>().backend = std::make_unique<BrokenMicrophone>();
	ChatUI::showDlg();
	tick(0.5);
	recordVoiceMessage();
	// Stands for another screen: it starts a recording, writes the file and reports the end by
	// hand. The chat began a recording earlier and must not take this event for its own.
	the<VoiceChat>().startVoiceRecorder();
	writeFile(the<VoiceChat>().getRecorderFileName(), "...");
	the<Event>().Trigger(ON_RECORD_AUDIO_COMPLETE);
	tick(0.5);
	EXPECT_EQ(server().countReceived<SendWorldVoiceChat>(), 0);
}

TEST_F(ChatTest, ClosingTheChatWhileRecordingResumesTheMusic)
{
	RecordingAudioDevice::Played played;
	the<Audio>().setDevice(std::make_unique<RecordingAudioDevice>(played));
	ChatUI::showDlg();
	tick(0.5);
	// The finger stays down, because recordVoiceMessage would release it and send the message.
	the<Input>().touchBegan(1, centerOf(*findVisibleNode("sprVoice")));
	tick(0.5);
	EXPECT_TRUE(played.paused);

	ChatUI::closeDlg();
	tick(1);
	EXPECT_FALSE(played.paused);

	// The button is gone by the time the finger is lifted, so the late release must not send
	// anything.
	the<Input>().touchEnded(1, {});
	EXPECT_EQ(server().countReceived<SendWorldVoiceChat>(), 0) << "closing the chat discards the recording";
}

TEST_F(TwoClientsTest, VoiceMessageToAGuildIsRefusedWithoutOne)
{
	// Sent straight through the socket, past the checks of the chat screen, so the refusal has to
	// come from the server.
	the<GameSocket>().auxSend(SendGuildVoiceChat{.content = "..."});
	tickBoth(1);
	const auto &chat = the<ChatController>();
	ASSERT_EQ(chat.getGuildChatContent().size(), 1u);
	EXPECT_EQ(chat.getGuildChatContent()[0].content, text("chat.not_in_guild"));

	switchClient();
	EXPECT_TRUE(the<ChatController>().getGuildChatContent().empty()) << "the other player has no guild either";
}

TEST_F(TwoClientsTest, PlayersChatBecomeFriendsAndSendVoiceMessages)
{
	// The first player writes a blocked word.
	the<BlockWordController>().start();
	// Set by hand, as this fixture doesn't raise the level the way ChatTest does.
	the<RoleController>().getRoleInfo().lv = 10;
	ChatUI::showDlg();
	tick(0.5);
	ChatUI::getInstance()->node<EditBox>("edChatPanel").setText("卖外挂#05#");
	tap("menuItemSendChat");
	tickBoth(0.3);

	// The second player sees the word masked, taps the name and sends a friend request.
	switchClient();
	ChatUI::showDlg();
	tick(0.5);
	// Copied because its player_id identifies the first player in the later steps, after the
	// clients have been switched several times.
	const ChatItem receivedMessage = the<ChatController>().getAllChatContent().at(0);
	EXPECT_EQ(receivedMessage.content, "卖*#05#");

	tap("chatName");
	tap("playerTips.add_friend");
	// Read while the second client is current. After switchClient the same call would give the
	// first player's id.
	const ObjId requesterId = the<RoleController>().getRoleID();
	tickBoth(0.3);
	switchClient();
	ASSERT_TRUE(the<FriendController>().getAccepters().contains(requesterId));

	// tickBoth switches twice and so ends on the client it began with. The first player is still
	// current after it.
	the<FriendController>().responseAddFriend(requesterId, true);
	tickBoth(0.3);

	// The second player writes a private message. The first player's badge counts it as unread.
	switchClient();
	EXPECT_TRUE(the<FriendController>().checkInFriendList(receivedMessage.player_id));

	tap("chatName");
	tap("playerTips.chat");
	tick(0.5);
	FriendPrivateChat::getInstance()->node<EditBox>("edtMsg").setText("在哪");
	tap("onMsgSend");
	tickBoth(0.3);
	EXPECT_EQ(the<FriendController>().getPrivateChat(receivedMessage.player_id).size(), 1u);

	// Leaves the chat screen free for the tap on the voice message at the end. The first client's
	// chat has been open since the start, so recordVoiceMessage finds its button there.
	FriendPrivateChat::closeDlg();
	switchClient();
	EXPECT_EQ(the<FriendController>().getUnreadPrivateNums(), 1);

	// The first player answers with a voice message.
	recordVoiceMessage();
	tickBoth(0.5);
	switchClient();
	tap("voice");
	tick(0.5);
	EXPECT_EQ(firstVoiceMessageState(), VoiceButton::playing);
}

class ChatPictureTest : public WindowPictureTest {};
INSTANTIATE_TEST_SUITE_P(Windows, ChatPictureTest, testing::ValuesIn(windowSizes({{1024, 768}})));

TEST_P(ChatPictureTest, ChatWithMessagesEmoticonsAndNotice)
{
	enterGame();
	Player &player = *server().onlinePlayers()[0];
	const auto speakers = bots(server());
	const auto makeMessage = [&](int speaker, const std::string &content) {
		const auto card = toPlayerCard(*speakers[speaker]);
		// The values are given by position, so their order must follow the fields of WorldChat.
		return WorldChat{card.player_id, card.vip, card.name, card.career, card.gender, card.lv, content};
	};

	player.push(ServerNotice{1, "千灯阵今夜开阵，三人成队方可入内。"});
	player.push(makeMessage(1, "今晚的灯影戏，谁来？#02#"));
	player.push(GuildChat{.player_id = speakers[0]->id, .name = "燕小七", .content = "城门口集合，别迟到。"});
	player.push(makeMessage(4, "群雄战旗缺一人，@eventType=join3v3,desc=加入队伍,team_id=1,gold=5"));
	player.push(WorldVoiceChat{speakers[2]->id, "白芷", 110, 1, "快来"});
	player.push(makeMessage(3, "黑风关缺一人，速来！我在城门口等到三更，带上酒和干粮，过了时辰就不等了。#12##37#"));
	player.push(makeMessage(5, "算我一个#01#"));
	tick(0.3);
	ChatUI::showDlg();
	tick(0.6);
	savePictureWithWidth("chat");

	tap("menuItemEmotion");
	tick(0.2);
	savePictureWithWidth("chat_faces");

	ChatUI::closeDlg();
	// Sent after the chat is closed, to show the strip on its own. The picture is taken after six
	// seconds, while a notice is still up.
	player.push(ServerNotice{2, "恭喜燕小七在灯影戏台连胜十场！@eventType=openDlg,desc=去看排行,ui=ui/RankEntry"});
	tick(6);
	savePictureWithWidth("chat_notice");
}
