#pragma once
#include "features/friend/PlayerCard.h"
#include "ui/Screen.h"

class ChatPanel;

// What was said with one other player, and the line to answer him.
class FriendPrivateChat : public Screen<FriendPrivateChat> {
public:
	static constexpr const char *NAME = "FriendPrivateChat";
	static void addChatItem(); // a line of the player's was taken

	explicit FriendPrivateChat(PlayerCard with);
	void initUI() override;

private:
	void showPeer();
	void onMsgSend();

	PlayerCard peer;
	ChatPanel *panel = nullptr;
};
