/*
 * Keeps the player's mailbox in step with the server. The methods that act on mails only send
 * requests; the stored mails change when a reply reaches a handler that start() has registered. A
 * new list replaces the old one, while replies about a single mail patch both the list and the
 * opened mails, then tell MailUI if it is built. Claims and deletions of one mail remember its id,
 * since their replies carry none.
 */
#include "features/mail/MailController.h"
#include "core/Enums.h"
#include "features/mail/MailUI.h"
#include "hud/NoticeEvents.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include "ui/Screens.h"

namespace {
// Gives the list's end if no mail has the id. In const methods, List is deduced as a const vector,
// so the iterator can't change the mail.
template <class List> auto findById(List &list, ObjId id)
{
	return std::find_if(list.begin(), list.end(), [&](auto &mail) { return mail.id == id; });
}
}

void MailController::start()
{
	the<Screens>().registerScreen<MailUI>();
	the<Functions>().registerCallbacks(FunctionIDS::Email, {.timesLeft = [this] { return unreadCount; }});

	auto &socket = the<GameSocket>();
	socket.on<UnreadMailCount>([this](const UnreadMailCount &reply) {
		// Stored before the events are triggered, since their listeners may ask for the count
		// through the callback above.
		unreadCount = reply.num;
		the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE);
		the<Event>().Trigger(ON_MAINUI_MISC_INFO_CHANGE);
	});

	socket.on<MailList>([this](const MailList &reply) { onMailList(reply); });
	socket.on<OpenedMail>([this](const OpenedMail &mail) { onMailOpened(mail); });
	socket.on<MailGiftClaimed>([this](const MailGiftClaimed &reply) { onAttachmentsTaken(reply); });
	socket.on<MailDeleted>([this](const MailDeleted &reply) { onMailDeleted(reply); });

	socket.on<AllMailGiftsClaimed>([this](const AllMailGiftsClaimed &reply) {
		if(!reportResult(reply))
			return;
		showRewardMsg(reply.rewards);
		requireMailList();
	});
	socket.on<MailboxCleanedUp>([this](const MailboxCleanedUp &reply) {
		if(reportResult(reply))
			requireMailList();
	});
}

void MailController::requireUnreadMailNum()
{
	the<GameSocket>().send(RequestUnreadMailCount{});
}
void MailController::requireMailList()
{
	the<GameSocket>().send(RequestMails{});
}
void MailController::readOneMail(ObjId id)
{
	the<GameSocket>().send(OpenMail{id});
}
void MailController::recvAllMailAttachment()
{
	the<GameSocket>().sendUnlessRepeated(ClaimAllMailGifts{});
}
void MailController::delAllMail()
{
	the<GameSocket>().sendUnlessRepeated(CleanUpMailbox{});
}

void MailController::recvOneMailAttachment(ObjId id)
{
	// The id is remembered for onAttachmentsTaken(), which has no other way to tell which mail was
	// emptied.
	if(pendingTakes.addUnlessRepeated(id))
		the<GameSocket>().send(ClaimMailGift{id});
}

void MailController::delOneMail(ObjId id)
{
	if(pendingDeletions.addUnlessRepeated(id))
		the<GameSocket>().send(DeleteMail{id});
}

// The pointer leads into email_list, so it is valid only until the list is replaced or a mail is
// erased.
const DATA_EMAIL_ITEM *MailController::findMail(ObjId id) const
{
	const auto it = findById(email_list, id);
	return it == email_list.end() ? nullptr : &*it;
}

const OpenedMail *MailController::getMailByID(ObjId id) const
{
	const auto it = findById(openedMails, id);
	return it == openedMails.end() ? nullptr : &*it;
}

int MailController::getUnreadMailNum() const
{
	return std::count_if(email_list.begin(), email_list.end(), isUnread);
}

void MailController::onMailList(const MailList &reply)
{
	email_list = reply.email_list;
	sortMails(email_list);
	// Without this, checkMailRecv() would still find contents that were loaded before the new
	// list.
	openedMails.clear();
}

void MailController::onMailOpened(const OpenedMail &mail)
{
	const auto entry = findById(email_list, mail.id);
	if(entry != email_list.end())
		entry->status = mail.status;
	if(!checkMailRecv(mail.id))
		openedMails.push_back(mail);
	if(MailUI *screen = MailUI::getBuiltInstance())
		screen->updateMail(mail.id);
}

void MailController::onAttachmentsTaken(const MailGiftClaimed &reply)
{
	// Taken before the result is checked, so that a refused claim doesn't stay pending and get
	// matched with a later reply.
	const auto id = pendingTakes.takeAnsweredRequest();
	if(!reportResult(reply) || !id)
		return;

	const auto mail = findById(openedMails, *id);
	// Statuses 0, 1, 0 become 1, 1, 1, so hasUntakenAttachments() turns false.
	if(mail != openedMails.end())
		mail->attachment_status.assign(mail->attachment_status.size(), 1);
	const auto entry = findById(email_list, *id);
	if(entry != email_list.end())
		entry->unread_attachment_num = 0;

	showRewardMsg(reply.rewards);
	if(MailUI *screen = MailUI::getBuiltInstance())
		screen->updateMail(*id);
}

void MailController::onMailDeleted(const MailDeleted &reply)
{
	const auto id = pendingDeletions.takeAnsweredRequest();
	if(!reportResult(reply) || !id)
		return;

	std::erase_if(openedMails, [&](auto &mail) { return mail.id == *id; });
	std::erase_if(email_list, [&](auto &mail) { return mail.id == *id; });
	// The screen is told last, because removeOneMail() refills its rows from email_list, which
	// must already lack the mail.
	if(MailUI *screen = MailUI::getBuiltInstance())
		screen->removeOneMail(*id);
}
