/*
 * Tests friend lists, friend requests, private chat, stamina gifts and recommendations, mostly by
 * calling the client's FriendController and then checking its state or the server's Friendships
 * data. Where the order or content of replies matters, the server's own answer is switched off or
 * replaced and the test pushes the replies itself. Screens are opened when labels, badges or
 * buttons are the point. Tests of persistence disconnect the player, restart the server and
 * connect again, and then look players up in the new server. Short ticks between the steps give
 * messages time to arrive.
 */
#include "AlertHand.h"
#include "GameTest.h"
#include "Shown.h"
#include "core/MultiLang.h"
#include "engine/EditBox.h"
#include "features/chat/ChatController.h"
#include "features/chat/TwoClients.h"
#include "features/friend/FriendAddUI.h"
#include "features/friend/FriendController.h"
#include "features/friend/FriendPrivateChat.h"
#include "features/friend/FriendUI.h"
#include "features/friend/PlayerTips.h"
#include "features/friend/RecommendFriendsUI.h"
#include "features/role/RoleController.h"
#include "gameserver/Bag.h"
#include "gameserver/Company.h"
#include "gameserver/Friends.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "net/messages/pt_12.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_15.h"

namespace {
const Shown friends([] { FriendUI::showDlg(); });
// The window shows recommendations the client has already received, so one is dispatched first, as
// if it had come from the server.
const Shown strangers([] {
	the<GameSocket>().dispatchMessage(RecommendedFriends{{{.name = "燕"}}});
	RecommendFriendsUI::showDlg();
});
// The player's own card serves as the partner here and in the popup below, so no second player is
// needed.
const Shown letters([] { FriendPrivateChat::showDlg(getMyCard()); });
const Shown popup([] { showFriendActions(getMyCard()); });

class FriendTest : public GameTest {
protected:
	FriendTest()
	{
		enterGame(); // A new role has five friends from the start.
		// The client starts with an empty list of open requests, so tests can count them from
		// zero.
		receive(PendingFriendRequests{});
	}

	// Works only while the player is connected, because it takes the first one online. After a
	// disconnect, tests find the player by name in the new server.
	Player &player() { return *server().onlinePlayers()[0]; }
	FriendController &friends() { return the<FriendController>(); }

	// Bots 0 to 4 are the friends a new role starts with; the tests use higher numbers for
	// strangers.
	ObjId botId(int person) { return bots(server())[person]->id; }
	DATA_FRIEND_INFO botCard(int person) { return toPlayerCard(*bots(server())[person]); }

	// Pushes a message from the server's side and ticks briefly, so that the client has handled it
	// when the next line runs.
	template <ServerMessage M> void receive(const M &message)
	{
		player().push(message);
		tick(0.1);
	}

	ChatItem privateMessage(const std::string &content)
	{
		return {ChatChannelType::eChannelPrivate, ChatChannelContentType::TEXT, getMyCard(), content};
	}

	void openTab(int tab)
	{
		FriendUI::showDlg(ScreenArg{.number = tab});
		// The window is built some time after showDlg(), and taps or label lookups before that
		// would find nothing.
		ASSERT_TRUE(wait([] { return FriendUI::getBuiltInstance() != nullptr; }));
		tick(0.5);
	}
};
}

TEST_F(FriendTest, RepliesAreMatchedToPrivateMessagesInOrder)
{
	server().ignoreMessage<SendPrivateChat>(); // The test sends the replies itself.
	for(const char *message : {"一", "二", "三"})
		friends().sendPrivateChat(botId(0), privateMessage(message));
	friends().sendPrivateChat(botId(1), privateMessage("别人"));

	// A reply names the receiver but not the message, so the client has to match replies per
	// receiver, oldest message first. The first reply confirms the message to bot 1, although it
	// was sent last. For bot 0, the first message succeeds, the second fails with code 3 and is
	// dropped, and the third succeeds, which leaves the first and the third.
	receive(PrivateChatSent{0, botId(1)});
	receive(PrivateChatSent{0, botId(0)});
	receive(PrivateChatSent{3, botId(0)});
	receive(PrivateChatSent{0, botId(0)});
	const auto &sentMessages = friends().getPrivateChat(botId(0));
	ASSERT_EQ(sentMessages.size(), 2u);
	EXPECT_EQ(sentMessages[0].content, "一");
	EXPECT_EQ(sentMessages[1].content, "三");
	EXPECT_EQ(friends().getPrivateChat(botId(1)).size(), 1u);
}

TEST_F(FriendTest, RepliesAreMatchedToTheirFriendRequests)
{
	server().ignoreMessage<AnswerFriendRequest>();
	receive(FriendRequestReceived{botCard(6)});
	receive(FriendRequestReceived{botCard(7)});
	EXPECT_EQ(friends().getUnaccepNum(), 2);

	friends().responseAddFriend(botId(6), true);
	friends().responseAddFriend(botId(7), false);
	// The replies come in the opposite order of the answers and don't say whether the answer was
	// yes or no. The client must find its own answer by the player's id: bot 6 becomes a friend,
	// bot 7 doesn't.
	receive(FriendRequestAnswered{botId(7), 0});
	receive(FriendRequestAnswered{botId(6), 0});
	EXPECT_TRUE(friends().checkInFriendList(botId(6)));
	EXPECT_FALSE(friends().checkInFriendList(botId(7)));
	EXPECT_EQ(friends().getUnaccepNum(), 0);

	const int requestsBefore = server().countReceived<RequestFriends>();
	friends().responseAddFriend(botId(8), true);
	receive(FriendRequestAnswered{botId(8), 0}); // The client no longer knows this request.
	// For a request it doesn't know, the client can't tell what was answered, so it asks the
	// server for the whole friend list again.
	EXPECT_EQ(server().countReceived<RequestFriends>(), requestsBefore + 1);
}

TEST_F(FriendTest, NoFriendRequestIsSentToAnExistingFriend)
{
	const std::string name = botCard(7).name;
	friends().requestAddFriend(name);
	tick(0.2);
	// The bot has accepted within the short tick, so the second request below would go to a
	// friend. The count of 1 shows that it was held back in the client.
	EXPECT_TRUE(friends().checkInFriendList(botId(7)));
	friends().requestAddFriend(name);
	EXPECT_EQ(server().countReceived<SendFriendRequest>(), 1);
}

TEST_F(FriendTest, StrangerWhoWritesDoesNotBecomeAFriend)
{
	receive(PrivateChat{"在吗", botCard(6)});
	EXPECT_FALSE(friends().checkInFriendList(botId(6)));
	// The list holds the five friends and the stranger, whose chat has to be reachable. It is
	// therefore longer than the list of real friends.
	EXPECT_EQ(friends().getAllFriend().size(), 6u);
	EXPECT_EQ(friends().getUnreadPrivateNums(), 1);

	friends().requestSendPSFriendList();
	tick(0.2);

	const int possibleGifts = friends().getCanSendPSNum();
	receive(PrivateChat{"送我", botCard(0)});
	EXPECT_EQ(friends().getCanSendPSNum(), possibleGifts - 1) << "the friend isn't counted until the next list arrives";

	friends().getOnePrivateChat(botId(0));
	friends().getOnePrivateChat(botId(0));
	EXPECT_EQ(friends().getUnreadPrivateNums(), 0);
}

TEST_F(FriendTest, GiftsCanBeTakenOneByOneOrAllUpToTheDailyLimit)
{
	// Replaces the server's list with five gifts from friends, sent at 100 to 104, and one from a
	// stranger. The client must leave out the stranger's, so five remain.
	server().answer<RequestStaminaGifts>([this](Player &, const RequestStaminaGifts &) {
		StaminaGiftList reply{.remain_times = 3, .max_add_ps = 15};
		for(int i = 0; i < 5; i++)
			reply.info.push_back({botId(i), 100 + i});
		reply.info.push_back({botId(9), 1}); // from somebody who isn't a friend
		return reply;
	});
	server().ignoreMessage<ClaimStaminaGift>();
	friends().requestPSInfoList();
	tick(0.2);
	ASSERT_EQ(friends().getPSInfo().size(), 5u);

	// A claimed gift is identified by its sender and its time, here bot 1 and 101. Those of bots
	// 0, 2, 3 and 4 remain.
	receive(StaminaGiftClaimed{0, 2, botId(1), 101});
	EXPECT_EQ(friends().getPSInfo().size(), 4u);

	// The last number tells how many gifts were taken, counted from the front of the list. Taking
	// 2 removes those of bots 0 and 2, so bot 3 comes first.
	receive(AllStaminaGiftsClaimed{0, 0, 2});
	ASSERT_EQ(friends().getPSInfo().size(), 2u);
	EXPECT_EQ(friends().getPSInfo()[0].sender_id, botId(3));
	EXPECT_EQ(friends().getPSRemainTimes(), 0);

	// Claims far more gifts than the two that are left; the client must empty the list and not run
	// past its end.
	receive(AllStaminaGiftsClaimed{0, 0, 99});
	EXPECT_TRUE(friends().getPSInfo().empty());
}

TEST_F(FriendTest, BadgeDisappearsOnceAllGiftsAreTaken)
{
	// Five friends have each sent a gift worth 5 stamina.
	EXPECT_EQ(friends().getMaxAddPS(), 25) << "the gifts are known right after the login";
	the<RoleController>().getRoleInfo().vip = 3;
	openTab(FriendUI::TAB_GET_PS_LIST);
	EXPECT_EQ(readLabel("ttfCanGetPSNum"), "25");
	tap("btnGetPSAll");
	tick(0.2);
	EXPECT_EQ(friends().getMaxAddPS(), 0);
	EXPECT_FALSE(findVisibleNode("sprNotePS"));
}

TEST_F(TwoClientsTest, NewGiftAppearsInTheOpenListOfGifts)
{
	Player &taker = *server().findPlayerByName("灯影");
	makeFriends(taker, *server().findPlayerByName("阿九"));
	// After each switch, the calls act on the other client. Here 灯影 opens the list, then 阿九 sends
	// the gift, and at last 灯影's open list is read without being opened again.
	switchClient();
	FriendUI::showDlg(ScreenArg{.number = FriendUI::TAB_GET_PS_LIST});
	tickBoth(1);
	switchClient();
	the<FriendController>().sendPStoOne(taker.id);
	tickBoth(0.5);
	switchClient();
	// Five gifts from the bots and the new one, 5 stamina each, make 30.
	EXPECT_EQ(readLabel("ttfCanGetPSNum"), "30");
	EXPECT_EQ(findList("nodePSList").get_total_cell(), 6);
}

TEST_F(FriendTest, GiftsOfFormerFriendsAreNotCounted)
{
	friends().requestDeleteFriend(botId(0));
	tick(0.2);
	// One of the five gifts no longer counts, which leaves 4 times 5.
	EXPECT_EQ(friends().getMaxAddPS(), 20);
	friends().sendPStoOne(botId(0)); // The list of a client may still show somebody who has ended the friendship.
	tick(0.2);
	// The client may send the gift, but the server must not store it for somebody who is no longer
	// a friend.
	EXPECT_TRUE(bots(server())[0]->data<Friendships>().gifts.empty());
	openTab(FriendUI::TAB_GET_PS_LIST);
	EXPECT_EQ(friends().getPSInfo().size(), 4u);
	EXPECT_EQ(readLabel("ttfCanGetPSNum"), "20");
}

TEST_F(FriendTest, StaminaCanBeGivenAgainAfterMidnight)
{
	advanceToTuesdayEvening();
	the<Days>().setDayLength(10);
	openTab(FriendUI::TAB_FRIEND_LIST);
	tap("btnSendPStoOne");
	tick(0.3);
	EXPECT_TRUE(findVisibleNode("btnCantSendTips"));
	// Jumps just past midnight instead of waiting for it. The time left is asked for after the day
	// length has been set, as it depends on it.
	the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 0.1);
	tick(0.5);
	EXPECT_FALSE(findVisibleNode("btnCantSendTips"));
}

TEST_F(FriendTest, OfflinePlayerGetsFriendRequestsButNoMessages)
{
	// The role is created without a connection, so it stays offline. Unlike a bot it doesn't
	// answer, and the request remains open.
	const auto offlinePlayer = server().createRole("another", "阿九", 1, 1);
	EXPECT_FALSE(toPlayerCard(*offlinePlayer).online_flag);
	the<GameSocket>().send(SendFriendRequest{"阿九"});
	friends().sendPrivateChat(offlinePlayer->id, privateMessage("在吗？"));
	tick(0.5);
	EXPECT_FALSE(friendIds(player()).contains(offlinePlayer->id));
	EXPECT_TRUE(offlinePlayer->data<Friendships>().requests.contains(player().id));
	// The client keeps a private message only once the server has confirmed it, so an undelivered
	// one must not appear in the chat.
	EXPECT_TRUE(friends().getPrivateChat(offlinePlayer->id).empty());
}

TEST_F(FriendTest, AcceptingEndsTheFriendRequestsOfBothPlayers)
{
	const auto other = server().createRole("another", "阿九", 1, 1);
	// Both players have asked each other. The requests are put straight into the server's data, so
	// neither is answered before the test does it.
	player().data<Friendships>().requests.insert(other->id);
	other->data<Friendships>().requests.insert(player().id);
	friends().responseAddFriend(other->id, true);
	tick(0.3);
	EXPECT_TRUE(friendIds(*other).contains(player().id));
	EXPECT_FALSE(other->data<Friendships>().requests.contains(player().id)) << "the answer ends both requests";
}

TEST_F(FriendTest, FriendsAndRequestsSurviveAServerRestart)
{
	constexpr int NEW_FRIEND = 11, FORMER_FRIEND = 0, REFUSED = 5; // numbers of bots
	friends().requestFriendList();
	tick(0.2);
	makeFriends(player(), *bots(server())[NEW_FRIEND]);
	friends().requestDeleteFriend(bots(server())[FORMER_FRIEND]->id);
	friends().responseAddFriend(bots(server())[REFUSED]->id, false);
	tick(0.2);

	player().line->disconnect();
	const auto newServer = restartServer(server());
	the<GameSocket>().connect();
	tick(2);
	// Friends and bots are looked up again in the new server, because players and ids of the old
	// one need not match.
	const auto &restoredFriends = friendIds(*newServer->findPlayerByName("灯影"));
	EXPECT_TRUE(restoredFriends.contains(bots(*newServer)[NEW_FRIEND]->id));
	EXPECT_FALSE(restoredFriends.contains(bots(*newServer)[FORMER_FRIEND]->id));
	const auto &restoredRequests = newServer->findPlayerByName("灯影")->data<Friendships>().requests;
	EXPECT_FALSE(restoredRequests.contains(bots(*newServer)[REFUSED]->id));
	// This request was never answered. It shows that requests are really restored, as an empty
	// list would pass the check above as well.
	EXPECT_TRUE(restoredRequests.contains(bots(*newServer)[REFUSED + 1]->id));
}

TEST_F(FriendTest, OpenGameListsEachFriendOnceAfterAServerRestart)
{
	friends().requestFriendList();
	tick(0.2);
	const size_t friendsBefore = friends().getAllFriend().size();

	player().line->disconnect();
	server().createRole("another", "阿九", 1, 1); // one more player, who is loaded before the bots are created
	const auto next = restartServer(server());
	the<GameSocket>().connect();
	tick(2);
	// The client has kept running and still holds the old list. The new one must replace it; if
	// the two were merged, friends whose ids have changed would be listed twice.
	friends().requestFriendList();
	tick(0.2);
	EXPECT_EQ(friends().getAllFriend().size(), friendsBefore);
}

TEST_F(FriendTest, RenamedPlayerStaysInFriendLists)
{
	makeFriends(player(), *server().createRole("another", "阿九", 1, 1));
	// Changing the name uses up this item, so the player needs one.
	putIntoBag(player(), CHANGE_PLAYER_NAME_BASE_GOODS_ID, 1);
	tick(0.3);

	player().line->disconnect();
	const auto newServer = restartServer(server());
	the<GameSocket>().connect();
	tick(2);
	// The name changes after the restart, when the friend list of 阿九 comes from saved data. It
	// must still lead to the same player under the new name.
	the<GameSocket>().send(ChangeOwnName{.name = "夜行人"});
	tick(0.3);
	EXPECT_TRUE(friendIds(*newServer->findPlayerByName("阿九")).contains(newServer->findPlayerByName("夜行人")->id));
}

TEST_F(FriendTest, GiftForAnOfflineFriendSurvivesAServerRestart)
{
	const ObjId friendId = server().createRole("another", "阿九", 1, 1)->id;
	makeFriends(player(), *server().findPlayerByName("阿九"));
	friends().sendPStoOne(friendId);
	tick(0.3);

	player().line->disconnect();
	const auto newServer = restartServer(server());
	// A reference into the new server's data, so the second check below sees any gift that is
	// added later.
	const auto &gifts = newServer->findPlayerByName("阿九")->data<Friendships>().gifts;
	EXPECT_EQ(gifts.size(), 1u);

	the<GameSocket>().connect();
	tick(2);
	// Sent directly, past any check in the client. The server itself has to remember across the
	// restart that today's gift was already given.
	the<GameSocket>().send(SendStaminaGift{friendId});
	tick(0.3);
	EXPECT_EQ(gifts.size(), 1u) << "each friend gets only one gift a day";
}

TEST_F(FriendTest, GiftShowsHowManyDaysAgoItWasSent)
{
	for(const int days : {0, 1}) {
		friends().requestPSInfoList();
		tick(0.2);
		// The first pass sees a gift of today, 0 days old. The clock then moves on by 86400
		// seconds, one day, and the second pass expects 1.
		EXPECT_EQ(friends().getPSInfo().front().days, days);
		the<WallClock>().advance(86400);
	}
}

TEST_F(FriendTest, GiftsFromTheSameFriendDiffer)
{
	const auto receiver = server().createRole("another", "阿九", 1, 1);
	makeFriends(player(), *receiver);
	auto &gifts = receiver->data<Friendships>().gifts;
	// This extra gift makes the list one long before the first sending, and removing it later
	// makes it one long before the second. A time derived from the length of the list would then
	// be the same for both gifts.
	gifts.push_back({.sender_id = botId(0)});
	the<GameSocket>().send(SendStaminaGift{receiver->id});
	tick(0.3);
	gifts.erase(gifts.begin()); // claimed

	the<WallClock>().advance(86400);
	the<GameSocket>().send(SendStaminaGift{receiver->id});
	tick(0.3);
	ASSERT_EQ(gifts.size(), 2u);
	EXPECT_NE(gifts[0].send_time, gifts[1].send_time) << "the client would remove both when one is claimed";
}

TEST_F(FriendTest, BotsSendOneGiftADay)
{
	advanceToTuesdayEvening();
	tick(0.3); // until the gifts have arrived if this is another day
	the<GameSocket>().send(ClaimAllStaminaGifts{});
	tick(0.3);
	player().line->disconnect();
	const auto newServer = restartServer(server());
	the<GameSocket>().connect();
	ASSERT_TRUE(wait([&] { return !newServer->onlinePlayers().empty(); }));
	tick(0.3);
	// All gifts were taken before the restart on the same day, so bots that sent theirs again
	// would show up here.
	EXPECT_EQ(friends().getMaxAddPS(), 0);

	the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 1);
	tick(0.3);
	// On the new day each of the five bots sends one gift of 5 stamina.
	EXPECT_EQ(friends().getMaxAddPS(), 25);
}

TEST_F(FriendTest, RecommendedFriendsCanBeDeselected)
{
	int openCount = 0;
	// Adds up the flags, so an event with flag 0 doesn't count as a request to show the
	// recommendations.
	const auto subscription = the<Event>().Register(ON_RECOMMEND_FRIENDS, [&](int flag) { openCount += flag; });
	suggestBotsAsFriends(player());
	tick(0.2);
	EXPECT_EQ(openCount, 1);

	// Checking again must not announce the same recommendations a second time.
	friends().check_pending_recommend();
	EXPECT_EQ(openCount, 1);

	RecommendFriendsUI::showDlg();
	tick(0.5);
	// Everybody is selected at first, so this tap deselects one. Rows count from 1 while the
	// vector counts from 0: row 2 is getRecommendInfo()[1], the name that must be missing from the
	// request.
	tapRow("nodeListBG", 2);
	tap("onAddFriends");
	tick(0.2);
	const auto request = server().lastReceived<SendFriendRequests>();
	ASSERT_TRUE(request);
	EXPECT_EQ(request->player_name.size(), friends().getRecommendInfo().size() - 1);
	EXPECT_EQ(std::ranges::count(request->player_name, friends().getRecommendInfo()[1].name), 0);
}

TEST_F(FriendTest, FriendsAreSuggestedAtALogin)
{
	EXPECT_FALSE(findVisibleNode("menuItemRecommendFriends"));
	// The level is raised in the server's data while the player is still connected. The suggestion
	// comes with the next login, hence the new connection.
	player().role.ga.lv = 5;
	player().line->disconnect();
	the<GameSocket>().connect();
	EXPECT_TRUE(wait([&] { return findVisibleNode("menuItemRecommendFriends"); }));
}

TEST_F(FriendTest, FriendWithUnreadMessagesIsListedFirst)
{
	receive(PrivateChat{"在吗", botCard(4)}); // This friend is offline and has a low level.
	openTab(FriendUI::TAB_FRIEND_LIST);
	EXPECT_EQ(readLabel("ttfOnlineAllFriendsNum"), "3 / 5");
	EXPECT_EQ(readLabel("ttfPrivateChatNum"), "1");
	EXPECT_FALSE(isDialogButtonEnabled("btnSendPSAll")) << "giving stamina to all friends needs VIP 3";
	EXPECT_TRUE(findVisibleNode("ttfSendAllNeedsVip")) << "the reason must be shown";
	// Offline and of low level, this friend would not come first by those criteria; the unread
	// message moves him to the top.
	EXPECT_EQ(findList("nodeFriendList").get_item(1)->layout().node<Label>("ttfName").text(), botCard(4).name);

	tapRow("nodeFriendList", 1);
	tick(0.5);
	ASSERT_TRUE(FriendPrivateChat::getBuiltInstance());
	EXPECT_EQ(readLabel("ttfTitle"), botCard(4).name);
	// Opening the chat is what marks its messages as read.
	EXPECT_EQ(friends().getUnreadPrivateNums(), 0);

	receive(PrivateChat{"来了？", botCard(4)});
	EXPECT_EQ(friends().getUnreadPrivateNums(), 1) << "the message is unread until the chat is opened again";
	EXPECT_TRUE(friends().hasUnreadChat(botCard(4).player_id));
}

TEST_F(FriendTest, TapOnTheOwnNameInAChatOffersNoFriendRequest)
{
	FriendPrivateChat::showDlg(botCard(0));
	tick(0.5);
	FriendPrivateChat::getInstance()->node<EditBox>("edtMsg").setText("在吗");
	tap("onMsgSend");
	tick(0.3);
	tap("chatName");
	// The popup itself must open; otherwise the missing button below would prove nothing.
	EXPECT_TRUE(findVisibleNode("playerTips.view"));
	EXPECT_FALSE(findVisibleNode("playerTips.add_friend"));
}

TEST_F(FriendTest, PopupClosesWhenAnActionIsTapped)
{
	openTab(FriendUI::TAB_FRIEND_LIST);
	tapRow("nodeFriendList", 2);
	tap("friend.pop_del_friend");
	// Checked before the question is answered: the popup has to go at the tap, not when the friend
	// is deleted.
	EXPECT_FALSE(findVisibleNode("friend.pop_del_friend"));
	EXPECT_EQ(alertText(), text("chat.del_friend_confirm"));
	tapAlertButton("btnOk");
	tick(0.3);
	// The list began with 3 of 5 friends online. The deleted one was online, so both numbers drop
	// by one.
	EXPECT_EQ(readLabel("ttfOnlineAllFriendsNum"), "2 / 4");
}

TEST(PlayerCard, CanBeCreatedFromEveryTypeOfPlayerData)
{
	// A card is converted implicitly from each kind of player data, whose fields differ: the
	// ranking calls the level "level", the scene "lv". Designated initialisers leave the other
	// fields at their defaults.
	const PlayerCard ranked =
		DATA_RANK_PLAYER{.player_id = ObjId(7), .name = "甲", .career = 2, .level = 40, .power = 9};
	EXPECT_EQ(ranked.lv, 40);
	EXPECT_EQ(ranked.power, 9);
	const PlayerCard met = DATA_SCENE_USER{.player_id = ObjId(7), .name = "甲", .lv = 41, .wing_id = 3};
	EXPECT_EQ(met.lv, 41);
	EXPECT_EQ(met.wing_id, 3);
	EXPECT_TRUE(PlayerCard(DATA_NEARBY_PLAYER_INFO{.is_friend = 1}).bFriend);
}

// Pictures of the screens about friends.
class CompanyPictureTest : public GamePictureTest {
protected:
	CompanyPictureTest() { enterGame(); }
};

TEST_F(CompanyPictureTest, FriendListsChatAndRecommendations)
{
	Player &player = *server().onlinePlayers()[0];
	the<RoleController>().getRoleInfo().vip = 5;
	const auto allBots = bots(server());
	// Requests of bots 7 and 8 are put into the server's data before the client asks for its
	// lists, so that the tab of requests isn't empty.
	for(int i = 7; i < 9; i++)
		player.data<Friendships>().requests.insert(allBots[i]->id);
	the<FriendController>().requestFriendList();
	tick(0.3);
	player.push(PrivateChat{"黑风关你过了没有？", toPlayerCard(*allBots[0])});
	player.push(PrivateChat{"等他举斧，往后退一步。#06#", toPlayerCard(*allBots[0])});
	tick(0.2);
	FriendUI::showDlg();
	tick(1);
	savePicture("friends");

	tapRow("nodeFriendList", 2);
	tick(0.2);
	savePicture("friend_popup");

	// A tap near the corner, away from the popup, closes it, so that it doesn't cover the tabs
	// tapped next.
	tap(Vec2{20, 20});
	for(auto &[button, name] : {std::pair{"btnFriendAccep", "friend_requests"},
								{"btnGetPSList", "friend_gifts"},
								{"btnNearBy", "friend_nearby"}}) {
		tap(button);
		tick(0.3);
		savePicture(name);
	}

	FriendAddUI::showDlg();
	tick(0.7);
	FriendAddUI::getInstance()->node<EditBox>("edtName").setText("柳三更");
	savePicture("friend_add");

	FriendAddUI::closeDlg();
	tick(0.5);
	FriendPrivateChat::showDlg(toPlayerCard(*allBots[0]));
	tick(0.5);
	savePicture("private_chat");

	FriendPrivateChat::closeDlg();
	suggestBotsAsFriends(player);
	tick(0.5);
	RecommendFriendsUI::showDlg();
	tick(0.5);
	// One row is deselected, so the picture shows both states of a row.
	tapRow("nodeListBG", 3);
	savePicture("recommended_friends");
}
