#pragma once
#include "features/mail/MailRules.h"
#include "net/PendingRequests.h"

// The player's mailbox, as last received from the server.
class MailController {
public:
	void start();

	void requireUnreadMailNum();
	void requireMailList();
	void readOneMail(ObjId id);
	void recvOneMailAttachment(ObjId id);
	void delOneMail(ObjId id);
	void recvAllMailAttachment();
	void delAllMail();

	const std::vector<DATA_EMAIL_ITEM> &getMailInfo() const { return email_list; }
	const DATA_EMAIL_ITEM *findMail(ObjId id) const;
	// Null unless the player has opened the mail since the last list arrived.
	const OpenedMail *getMailByID(ObjId id) const;
	bool checkMailRecv(ObjId id) const { return getMailByID(id); }
	int getUnreadMailNum() const;
	int getInitUnread() const { return unreadCount; } // the number from the server, known before the mail list

private:
	void onMailList(const MailList &reply);
	void onMailOpened(const OpenedMail &mail);
	void onAttachmentsTaken(const MailGiftClaimed &reply);
	void onMailDeleted(const MailDeleted &reply);

	std::vector<DATA_EMAIL_ITEM> email_list;
	std::vector<OpenedMail> openedMails;
	PendingRequests<ObjId> pendingTakes, pendingDeletions; // ids of mails, because the replies don't contain them
	int unreadCount = 0;
};
