#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_13.h"

struct MailBox {
	MailBox();
	SCMD13303 *find(ObjId id);
	std::vector<SCMD13303> mails;
	int day = 0; // he came last
};
void putIntoMailBox(Player &player, SCMD13303 mail); // a new one, and tells him
