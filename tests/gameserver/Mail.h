#pragma once
#include "gameserver/GameServer.h"

struct MailBox {
	MailBox();
	SCMD13303 *find(ObjId id);
	std::vector<SCMD13303> mails;
};
