#pragma once
#include "ui/Screen.h"
#include "ui/widgets/Tab.h"

class ChatPanel;
class EditBox;

// The chat: the latest messages by channel, and an input line.
class ChatUI : public Screen<ChatUI> {
public:
	static constexpr const char *NAME = "ChatUI";
	static void update(); // shows new messages, if the screen is open

	void initUI() override;

private:
	void initTabs();
	void showPage(int tab);
	void sendChat();
	void sendVoice();

	Tab tabs;
	EditBox *input = nullptr;
	ChatPanel *panel = nullptr;
};
