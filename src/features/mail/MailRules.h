#pragma once
#include "net/messages/pt_13.h"

using Mail = SCMD13303; // one that was read, with its text and attachments

void sortMails(std::vector<DATA_EMAIL_ITEM> &mails); // unread ones first, then those that stay longest
int daysLeft(const DATA_EMAIL_ITEM &mail); // at least 1
bool hasUntaken(const Mail &mail);
bool isTaken(const Mail &mail); // it had attachments, and all are taken
std::string senderOf(const std::string &name);
