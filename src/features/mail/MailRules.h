#pragma once
#include "net/messages/pt_13.h"

// The `timestamp` of a mail in the list is not a date, but the time in seconds until the mail is deleted.
bool isUnread(const DATA_EMAIL_ITEM &mail);
void sortMails(std::vector<DATA_EMAIL_ITEM> &mails); // unread mails first, then by remaining time, longest first
int getDaysLeft(const DATA_EMAIL_ITEM &mail); // at least 1
bool hasUntakenAttachments(const OpenedMail &mail);
bool areAttachmentsTaken(const OpenedMail &mail); // false for a mail without attachments
std::string getSenderText(const std::string &senderName);
