#pragma once
#include "features/friend/PlayerCard.h"
#include "ui/Screen.h"

class ChatPanel;

class FriendPrivateChat : public Screen<FriendPrivateChat> {
public:
	static constexpr const char *NAME = "FriendPrivateChat";
	static void addChatItem(); // to be called when the server has accepted the player's message

	explicit FriendPrivateChat(PlayerCard player);
	void initUI() override;

private:
	void showChatPartner();
	void onMsgSend();

	PlayerCard partner;
	ChatPanel *panel = nullptr;
};
