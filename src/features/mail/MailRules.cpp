/*
 * Answers questions about mails for the controller and the screen: their order, remaining days and
 * attachments.
 */
#include "features/mail/MailRules.h"
#include "core/Enums.h"
#include "core/MultiLang.h"

bool isUnread(const DATA_EMAIL_ITEM &mail)
{
	return mail.status == 0;
}

void sortMails(std::vector<DATA_EMAIL_ITEM> &mails)
{
	std::stable_sort(mails.begin(), mails.end(), [](auto &a, auto &b) {
		if(isUnread(a) != isUnread(b))
			return isUnread(a);
		return a.timestamp > b.timestamp;
	});
}

int getDaysLeft(const DATA_EMAIL_ITEM &mail)
{
	// Whole days, rounded down: two and a half days give 2, while one hour gives 0 and is raised
	// to 1.
	return std::max(1, mail.timestamp / ONE_DAY_SECONDS);
}

bool hasUntakenAttachments(const OpenedMail &mail)
{
	return std::find(mail.attachment_status.begin(), mail.attachment_status.end(), 0) != mail.attachment_status.end();
}

bool areAttachmentsTaken(const OpenedMail &mail)
{
	// Without the first test, an empty status list, which contains no 0, would count as taken.
	return !mail.attachment.empty() && !hasUntakenAttachments(mail);
}

std::string getSenderText(const std::string &senderName)
{
	return senderName == "system" ? text("mail.system_mail") : senderName;
}
