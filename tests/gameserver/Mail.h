#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_13.h"

struct MailBox {
	MailBox();
	SCMD13303 *findMail(ObjId mailId);
	std::vector<SCMD13303> mails;
	int lastLoginDay = 0;
};
void putIntoMailBox(Player &player, SCMD13303 mail); // adds a mail and notifies the player
