#pragma once
#include "net/messages/pt_13.h"

void sortMails(std::vector<DATA_EMAIL_ITEM> &mails); // unread mails first, then by remaining time, longest first
int getDaysLeft(const DATA_EMAIL_ITEM &mail); // at least 1
bool hasUntakenAttachments(const OpenedMail &mail);
bool areAttachmentsTaken(const OpenedMail &mail); // false for a mail without attachments
std::string getSenderText(const std::string &senderName);
