#pragma once
#include "core/MultiLang.h"
#include "ui/FloatingMsg.h"

// Battles of three against three. There are no teams yet.
class Team3v3Controller {
public:
	// Asks whether to join the team of whoever wrote the invitation, for that much gold.
	void onClickChatInvitation(const std::string & /*inviter*/, int /*team*/, int /*gold*/)
	{
		showFailMsg(text("common.function_not_open"));
	}
};
