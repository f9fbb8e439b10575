/*
 * Works the mailbox screen against the game server in the same process and compares what the
 * player sees with the client's MailController and the server's MailBox. A fresh mailbox holds 12
 * mails, two of them without attachments, and many numbers in the tests follow from that. Replies
 * take time, so a tap or a controller call is followed by a tick before its result is checked.
 * Failures come from a replaced answer, from a message left unanswered until the test pushes the
 * reply, or from a cut line. Separate tests save pictures of the screen and check the sorting
 * rules without a server.
 */
#include "gameserver/Mail.h"
#include "TextsIn.h"
#include "WindowPictureTest.h"
#include "core/MultiLang.h"
#include "engine/Theatre.h"
#include "features/mail/MailController.h"
#include "features/mail/MailUI.h"
#include "features/role/RoleController.h"
#include "gameserver/Bag.h"
#include "net/GameSocket.h"
#include "ui/ScreenLock.h"

namespace {
class MailTest : public GameTest {
protected:
	MailTest() { enterGame(); }

	void openMailbox()
	{
		// The screen isn't built until the server has sent the list of mails, as
		// LostConnectionUnlocksTheScreen shows. Hence the wait, and the handler for a request must
		// be replaced before this call if opening should meet it.
		MailUI::showDlg();
		EXPECT_TRUE(wait([] { return MailUI::getInstance()->isBuilt(); }));
		tick(0.5);
	}

	// Rows count from 1, but getMailInfo counts from 0: row 10 shows element 9.
	bool isSelected(int index) { return findList("nodeList").get_item(index)->layout().node("selectedBox").visible(); }
	// Needs a player who is online, since the index isn't checked. Tests that disconnect either
	// connect again before calling this or keep the player in a variable.
	MailBox &mailBox() { return server().onlinePlayers()[0]->data<MailBox>(); }
	// From now on the server refuses this request, or the connection is cut in the middle of the reply.
	template <ClientMessage Request, ServerMessage Reply> void makeRequestFail(bool cutConnection)
	{
		server().answer<Request>([cutConnection](Player &player, const Request &) -> std::optional<Reply> {
			if(!cutConnection)
				return Reply{.ret = 1};
			// A single byte starts a reply that is never completed. The empty result below then
			// leaves nothing more to send.
			player.line->sendBytes(std::string(1, '\0'));
			player.line->disconnect();
			return {};
		});
	}
};
}

TEST_F(MailTest, PlayerReadsClaimsAndDeletesMails)
{
	openMailbox();
	EXPECT_EQ(readLabel("ttfCount"), "12/12");

	tapRow("nodeList", 1);
	EXPECT_EQ(readLabel("ttfTitle"), "灯亮了，戏开场");
	EXPECT_EQ(the<MailController>().getInitUnread(), 11) << "the count of unread mails decreases";
	EXPECT_EQ(readLabel("ttfSender"), text("mail.system_mail"));

	tapRow("nodeList", 1);
	EXPECT_EQ(server().countReceived<OpenMail>(), 1) << "a mail that was read isn't reported again";

	tap("btnDelCur"); // refused while the mail has attachments
	tick(0.2);
	EXPECT_EQ(server().countReceived<DeleteMail>(), 0);

	const int coinsBefore = the<RoleController>().get_coin();
	tap("btnGetCur");
	tick(0.2);
	EXPECT_EQ(the<RoleController>().get_coin(), coinsBefore + 500);
	EXPECT_FALSE(isDialogButtonEnabled("btnGetCur"));
	EXPECT_TRUE(findVisibleNode("imgTaken"));

	tap("btnDelCur");
	tick(0.2);
	// 12 mails less the deleted one. The deletion is accepted now because the attachments were
	// claimed just before.
	EXPECT_EQ(mailBox().mails.size(), 11u);
	EXPECT_EQ(readLabel("ttfTitle"), "军营补给"); // the next mail opens automatically
	EXPECT_TRUE(isSelected(1));

	tap("btnGetAll");
	tick(0.2);
	EXPECT_FALSE(isDialogButtonEnabled("btnGetAll"));
	EXPECT_EQ(the<MailController>().getInitUnread(), 2) << "only the mails without attachments are still unread";
	EXPECT_FALSE(findVisibleNode("btnDelCur")) << "no mail is open after all attachments were claimed";
	EXPECT_FALSE(isSelected(1));

	// With every attachment claimed nothing holds a mail back, so even the two unread ones go.
	tap("btnDelAll");
	tick(0.2);
	EXPECT_EQ(readLabel("ttfCount"), "0/0");
	EXPECT_FALSE(isDialogButtonEnabled("btnDelAll"));
}

TEST_F(MailTest, PlayerReadsWhyMailsWithAttachmentsCannotBeDeleted)
{
	openMailbox();
	tap("btnDelAll");
	tick(0.2);
	// Only the two mails without attachments are deleted, so 12 - 2 = 10 stay and the message
	// explains why.
	EXPECT_EQ(readLabel("ttfCount"), "10/10");
	EXPECT_NE(collectTexts(*the<Theatre>().stage()).find(text("mail.del_unread_att_fail")), std::string::npos);
}

TEST_F(MailTest, DeletingAllMailsRightAfterClaimingAllShowsNoError)
{
	openMailbox();
	// With this latency the second tap can come while the client still waits for the first reply.
	// The server handles the claim first, so the deletion finds no attachments left and must not
	// be reported as failed.
	setLatency(0.1);
	tap("btnGetAll");
	tap("btnDelAll");
	tick(0.5);
	EXPECT_EQ(readLabel("ttfCount"), "0/0");
	EXPECT_EQ(collectTexts(*the<Theatre>().stage()).find(text("mail.del_unread_att_fail")), std::string::npos);
}

TEST_F(MailTest, MailboxWithThousandsOfMailsOpens)
{
	// Filled before the mailbox opens, so that the first list already comes from 5000 mails. The
	// client gets 200 of them to show.
	mailBox().mails.resize(5000, mailBox().mails.back());
	openMailbox();
	EXPECT_EQ(readLabel("ttfCount"), "200/200");
}

TEST_F(MailTest, ExpiredMailsAreDeletedUnlessTheyHaveAttachments)
{
	const size_t mailsBefore = mailBox().mails.size();
	// The player leaves before the clock jumps, so the 8 days pass during an absence and are dealt
	// with when he is back.
	server().onlinePlayers()[0]->line->disconnect();
	the<WallClock>().advance(8 * 86400);
	the<GameSocket>().connect();
	tick(2);
	EXPECT_EQ(mailBox().mails.size(), mailsBefore - 2) << "only the two mails without attachments are deleted";

	the<MailController>().requireMailList();
	tick(0.2);
	const auto &mails = the<MailController>().getMailInfo();
	// The mail that lasts longest starts with 30 days, and 30 - 8 = 22. The test below finds 29
	// for it after a single day.
	EXPECT_EQ(getDaysLeft(mails.front()), 22);
	EXPECT_EQ(getDaysLeft(mails.back()), 1);
}

TEST_F(MailTest, MailForAnAbsentPlayerKeepsItsFullTime)
{
	constexpr int DAY = 86400;
	// Keeps hold of the player, who is still needed after his line is cut.
	const auto player = server().onlinePlayers()[0];
	player->line->disconnect();
	the<WallClock>().advance(8 * DAY);
	putIntoMailBox(*player, {.title = "留言"});
	the<GameSocket>().connect();
	tick(2);
	EXPECT_EQ(mailBox().mails.back().title, "留言");
	// The mail arrives on the eighth day of the absence. If those 8 days were taken from its 7, it
	// would have expired before the player could read it.
	EXPECT_EQ(mailBox().mails.back().timestamp, 7 * DAY);
}

TEST_F(MailTest, DaysLeftAreCountedFromTodayAfterMidnight)
{
	constexpr int DAY = 86400;
	the<WallClock>().advance(DAY);
	putIntoMailBox(*server().onlinePlayers()[0], {.title = "留言"});
	the<MailController>().requireMailList();
	tick(0.2);
	const auto &mails = the<MailController>().getMailInfo(); // sorted by the days left
	// The old mail has lost one of its 30 days, while the new one, put in after midnight, still
	// has its full 7.
	EXPECT_EQ(getDaysLeft(mails[0]), 29);
	EXPECT_EQ(mails[1].title, "留言");
	EXPECT_EQ(getDaysLeft(mails[1]), 7);
}

// The goods stay in the mail until the bag has room.
TEST_F(MailTest, GoodsThatDoNotFitTheBagArriveByMail)
{
	constexpr int JADE = 82010201;
	Player &player = *server().onlinePlayers()[0];
	auto &bag = player.data<Bag>();
	const int16_t cellCountBefore = bag.cellCount;
	bag.cellCount = bag.goods.size(); // no cell is free
	putIntoBag(player, JADE, 3);
	// The three pieces found no room and became the thirteenth mail.
	ASSERT_EQ(mailBox().mails.size(), 13u);

	const ObjId mail = mailBox().mails.back().id;
	// Refused while the bag is full. The refusal must also end the pending request, or the second
	// claim for the same mail would not be sent.
	the<MailController>().recvOneMailAttachment(mail);
	tick(0.5);
	EXPECT_EQ(bag.count(JADE), 0);

	bag.cellCount = cellCountBefore;
	the<MailController>().recvOneMailAttachment(mail);
	tick(0.2);
	EXPECT_EQ(bag.count(JADE), 3);
}

TEST_F(MailTest, DeletingAMailOpensThePreviousOneOnTheSamePage)
{
	setLatency(0); // no latency, so that the second tap counts as a quick one
	// Marks the attachments as taken, since a mail that still has some can't be deleted with the
	// button.
	for(auto &mail : mailBox().mails)
		std::fill(mail.attachment_status.begin(), mail.attachment_status.end(), 1);
	openMailbox();
	ListView &mails = findList("nodeList");
	mails.set_page(3);
	tapRow("nodeList", 10);
	// Row 9, the one above the tapped row. Its id is read before the deletion, which shifts the
	// elements.
	const ObjId previousId = the<MailController>().getMailInfo()[8].id;
	tap("btnDelCur");
	tick(0.2);
	EXPECT_EQ(mails.get_cur_page(), 3);
	EXPECT_EQ(the<MailController>().getMailInfo()[mails.get_selectedIndex() - 1].id, previousId);
	EXPECT_TRUE(isSelected(9));
	EXPECT_EQ(readLabel("ttfTitle"), the<MailController>().findMail(previousId)->title);

	tap("btnDelCur"); // a quick second tap must not delete this mail, too
	tick(0.2);
	EXPECT_TRUE(the<MailController>().findMail(previousId));
}

TEST_F(MailTest, ReplyUpdatesTheRequestedMailNotTheSelectedOne)
{
	openMailbox();
	tapRow("nodeList", 1);
	const auto &controller = the<MailController>();
	const ObjId first = controller.getMailInfo()[0].id, second = controller.getMailInfo()[1].id;
	// The replies carry no mail id, so the client has to remember which mail each request was for.
	// Holding them back lets the test select another mail in between.
	server().ignoreMessage<ClaimMailGift>(); // the test replies later
	server().ignoreMessage<DeleteMail>();
	tap("btnGetCur");
	// Called on the controller, because the button refuses to delete a mail whose attachments
	// aren't claimed yet.
	the<MailController>().delOneMail(first);
	tapRow("nodeList", 2);
	server().onlinePlayers()[0]->push(MailGiftClaimed{});
	tick(0.1);
	// The reply belongs to the first mail although the second is selected. The second keeps its 6
	// attachments, so its button stays enabled.
	EXPECT_EQ(controller.findMail(first)->unread_attachment_num, 0);
	EXPECT_EQ(controller.findMail(second)->unread_attachment_num, 6);
	EXPECT_TRUE(isDialogButtonEnabled("btnGetCur"));

	server().onlinePlayers()[0]->push(MailDeleted{});
	tick(0.1);
	EXPECT_FALSE(controller.findMail(first));
	EXPECT_EQ(controller.getMailInfo().size(), 11u);
	EXPECT_EQ(readLabel("ttfTitle"), "军营补给");
}

// The server would refuse the repeated request.
TEST_F(MailTest, SecondTapDoesNotRepeatARequest)
{
	openMailbox();
	tapRow("nodeList", 1);
	server().ignoreMessage<ClaimMailGift>(); // the test replies later
	tap("btnGetCur");
	tap("btnGetCur");
	tapRow("nodeList", 2);
	tap("btnGetCur"); // the attachments of another mail can be claimed meanwhile
	tick(0.1);
	// One request for each of the two mails. The repeated tap on the first sent nothing.
	EXPECT_EQ(server().countReceived<ClaimMailGift>(), 2);

	// The first reply answers the first request, so this refusal frees mail 1 while mail 2 is
	// still waiting.
	server().onlinePlayers()[0]->push(MailGiftClaimed{1});
	tick(0.1);
	tapRow("nodeList", 1);
	tap("btnGetCur"); // allowed again after the refusal
	tick(0.1);
	EXPECT_EQ(server().countReceived<ClaimMailGift>(), 3);
}

TEST_F(MailTest, TappedMailOpensEvenIfTheListIsReplaced)
{
	openMailbox();
	setLatency(0.3);
	tap("btnGetAll");
	tick(0.7); // the rewards have arrived, but not the new list of mails
	tapRow("nodeList", 2);
	tick(1);
	EXPECT_TRUE(findVisibleNode("btnDelCur"));
	// After the claim only the two mails without attachments are unread, and unread mails are
	// sorted to the top. The tapped mail moves from row 2 to row 2 + 2 = 4, so the selection must
	// follow the mail and not the row.
	EXPECT_TRUE(isSelected(4)) << "unread mails are now above it";
}

TEST_F(MailTest, RefusalDoesNotLockTheScreen)
{
	server().answer<ClaimAllMailGifts>(
		[](Player &, const ClaimAllMailGifts &) { return AllMailGiftsClaimed{.ret = 1}; });
	openMailbox();
	tap("btnGetAll");
	tick(0.2);
	EXPECT_FALSE(the<ScreenLock>().isLocked());

	MailUI::closeDlg();
	tick(0.5);
	openMailbox();
	EXPECT_EQ(readLabel("ttfCount"), "12/12");
}

// Tries each button with a full mailbox.
TEST_F(MailTest, PlayerCanContinueAfterAnyFailedRequest)
{
	// Mail 1 has attachments to claim. Mail 3 has none, which btnDelCur requires. The member
	// pointers choose which request the server spoils.
	struct {
		int mail;
		const char *button;
		void (MailTest::*makeRequestFail)(bool cutConnection);
	} const cases[] = {{1, "btnGetCur", &MailTest::makeRequestFail<ClaimMailGift, MailGiftClaimed>},
					   {3, "btnDelCur", &MailTest::makeRequestFail<DeleteMail, MailDeleted>},
					   {1, "btnGetAll", &MailTest::makeRequestFail<ClaimAllMailGifts, AllMailGiftsClaimed>},
					   {1, "btnDelAll", &MailTest::makeRequestFail<CleanUpMailbox, MailboxCleanedUp>}};
	for(const bool isCut : {false, true})
		for(auto &testCase : cases) {
			SCOPED_TRACE(testCase.button + std::string(isCut ? ", cut" : ", refused"));
			// Brings back the 12 fresh mails, because the round before has already opened some of
			// them.
			mailBox() = {};
			openMailbox();
			tapRow("nodeList", testCase.mail);
			(this->*testCase.makeRequestFail)(isCut);
			tap(testCase.button);
			tick(0.5);
			EXPECT_FALSE(the<ScreenLock>().isLocked());
			EXPECT_EQ(the<MailController>().getMailInfo().size(), 12u);
			// A failed request must leave the buttons as they were: enabled for mail 1, disabled
			// for mail 3, which has nothing to claim.
			EXPECT_EQ(isDialogButtonEnabled("btnGetCur"), testCase.mail == 1);
			tapRow("nodeList", 2);
			EXPECT_TRUE(isSelected(2));
			// Opening a mail needs the server. After a cut the row is still selected, but the text
			// of the mail doesn't appear.
			EXPECT_EQ(readLabel("ttfTitle") == "军营补给", !isCut);
			MailUI::closeDlg();
			if(isCut)
				the<GameSocket>().connect();
			tick(1);
		}
}

TEST_F(MailTest, LostConnectionUnlocksTheScreen)
{
	server().ignoreMessage<RequestMails>();
	MailUI::showDlg();
	tick(1);
	// The screen is locked while it waits for the list. As the reply never comes, the lost
	// connection has to release the lock.
	EXPECT_TRUE(the<ScreenLock>().isLocked());
	server().onlinePlayers()[0]->line->disconnect();
	tick(5);
	EXPECT_FALSE(the<ScreenLock>().isLocked());
	EXPECT_FALSE(MailUI::getInstance()->isBuilt());
}

TEST_F(MailTest, PendingRequestsAreForgottenAfterReconnect)
{
	openMailbox();
	// A reference to the controller's own list, so the checks at the end see the mails loaded
	// after the reconnect.
	const auto &mails = the<MailController>().getMailInfo();
	the<MailController>().recvOneMailAttachment(mails[0].id);
	server().onlinePlayers()[0]->line->disconnect();
	tick(0.5);
	the<GameSocket>().connect();
	tick(1); // the player enters the town again, which closes all screens
	openMailbox();
	tapRow("nodeList", 2);
	tap("btnGetCur");
	tick(0.2);
	// If the claim for the first mail were still pending, the reply to the second would be
	// credited to it. So the first must keep its 2 attachments and the second must have none.
	EXPECT_EQ(mails[0].unread_attachment_num, 2);
	EXPECT_EQ(mails[1].unread_attachment_num, 0);
}

// The mailbox in windows with different aspect ratios.
class MailPictureTest : public WindowPictureTest {};
INSTANTIATE_TEST_SUITE_P(Windows, MailPictureTest, testing::ValuesIn(windowSizes({{960, 640}, {1024, 768}})));

TEST_P(MailPictureTest, TheMailbox)
{
	// Unlike MailTest, this fixture doesn't enter the game in its constructor.
	enterGame();
	MailUI::showDlg();
	ASSERT_TRUE(wait([] { return MailUI::getBuiltInstance(); }));
	tick(1);
	savePictureWithWidth("mailbox");

	tapRow("nodeList", 2);
	tick(0.3);
	savePictureWithWidth("mail");

	tap("btnGetCur");
	tick(0.7);
	savePictureWithWidth("mail_taken");

	tapRow("nodeList", 3);
	tick(0.3);
	savePictureWithWidth("mail_long");

	tap("btnGetAll");
	tick(3);
	savePictureWithWidth("mail_all_taken");
}

TEST(MailRules, SortsUnreadFirstThenNewest)
{
	const auto mail = [](int id, int status, int time) {
		return DATA_EMAIL_ITEM{.id = ObjId(id), .timestamp = time, .status = status};
	};
	std::vector<DATA_EMAIL_ITEM> mails{mail(1, 1, 900), mail(2, 0, 100), mail(3, 2, 950), mail(4, 0, 200)};
	sortMails(mails);
	std::vector<int64_t> sortedIds;
	for(auto &item : mails)
		sortedIds.push_back(item.id.value());
	// Status 0 means unread, so 4 and 2 come first, the one with the larger timestamp ahead.
	// Status 1 and 2 count alike: 3 with 950 comes before 1 with 900.
	EXPECT_EQ(sortedIds, (std::vector<int64_t>{4, 2, 3, 1}));
	// Whole days of 86400 seconds, but at least 1: 3000 gives 0 and is raised to 1, 100000 gives
	// 1, and 172800 gives exactly 2.
	for(auto [seconds, days] : {std::pair{3000, 1}, {100000, 1}, {172800, 2}})
		EXPECT_EQ(getDaysLeft(mail(1, 0, seconds)), days);
}
