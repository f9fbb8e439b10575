#pragma once
#include "ui/Screen.h"
#include "ui/widgets/Tab.h"

class ChatPanel;
class EditBox;

// What was said lately, by channel, and the line to say something.
class ChatUI : public Screen<ChatUI> {
public:
	static constexpr const char *NAME = "ChatUI";
	static void update(); // something was said

	void initUI() override;

private:
	void showPage(int tab);
	void sendChat();
	void sendVoice();

	Tab tabs;
	EditBox *input = nullptr;
	ChatPanel *panel = nullptr;
};
