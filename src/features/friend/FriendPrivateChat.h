#pragma once
#include "features/friend/PlayerCard.h"
#include "ui/Screen.h"

class ChatPanel;

// A private chat with another player.
class FriendPrivateChat : public Screen<FriendPrivateChat> {
public:
	static constexpr const char *NAME = "FriendPrivateChat";
	static void addChatItem(); // the server has accepted a line of the player

	explicit FriendPrivateChat(PlayerCard with);
	void initUI() override;

private:
	void showPeer();
	void onMsgSend();

	PlayerCard peer;
	ChatPanel *panel = nullptr;
};
