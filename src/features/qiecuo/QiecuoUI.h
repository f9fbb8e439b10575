#pragma once
#include "core/MultiLang.h"
#include "net/ObjId.h"
#include "ui/FloatingMsg.h"

// Invitations to a friendly duel. There are no such duels yet, so nobody can accept one.
class QiecuoUI {
public:
	static void showInviter(const std::string &invited) { showMsg(text("friend.qiecuo_inviter.content", invited)); }
	static void showInvitee(const std::string & /*inviter*/, ObjId /*id*/) {}
	static void onRecvQiecuoResp() {}
	static void onRecvQiecuoTimeout(bool /*mine*/, const std::string & /*peer*/) {}
};
