#pragma once
#include "engine/ScrollView.h"
#include "features/chat/ChatItem.h"

struct ChatPanelLook {
	float size = 20; // font size
	float gap = 0; // space between two messages
	bool bands = false; // a coloured band behind every second message
	// If a message is longer than the view, show its beginning. But if it has a link, show its end, where the link is.
	bool showsBeginning = false;
};

// Chat messages in a scrolling view, the newest at the bottom. A tap on a name opens a menu for that player.
//
//	panel.setContent({line}); // a fixed list
//	panel.setMessageSource([] { return &the<ChatController>().getAllChatContent(); }); // or a list that grows
//	panel.scheduleUpdate(); // after each change of that list; the view is redrawn once a frame at most
class ChatPanel : public ScrollView {
public:
	static constexpr float LINE = 40;
	using Source = std::function<const ChatItems *()>;

	explicit ChatPanel(Size size, ChatPanelLook look = {});

	void setContent(ChatItems records);
	void setMessageSource(Source messages);
	void scheduleUpdate() { needsUpdate = true; }

protected:
	void update(double) override;
	void onOffsetChanged() override;

private:
	struct Line {
		ChatItem record;
		std::shared_ptr<Node> block;
	};
	void updateView();
	size_t countRemovedLines(const ChatItems &records) const;
	Line makeLine(const ChatItem &record);
	std::shared_ptr<Node> makeContent(const ChatItem &record) const;
	void arrangeLines();

	const ChatPanelLook look;
	Source source;
	std::vector<Line> lines; // the oldest first
	size_t createdLines = 0; // number of lines created so far; every second one has a band
	bool needsUpdate = false;
};
