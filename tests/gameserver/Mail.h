#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_13.h"

struct MailBox {
	MailBox();
	OpenedMail *findMail(ObjId mailId);

	std::vector<OpenedMail> mails; // the oldest first; their `timestamp` is the number of seconds until they expire
	int lastLoginDay = 0;
};
void putIntoMailBox(Player &player, OpenedMail mail); // adds a mail and notifies the player
