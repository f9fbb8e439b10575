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
	static constexpr float LINE_HEIGHT = 40;
	using Source = std::function<const ChatItems *()>;

	explicit ChatPanel(Size size, ChatPanelLook look = {});

	void setContent(ChatItems messages);
	void setMessageSource(Source newSource);
	void scheduleUpdate() { needsUpdate = true; }

protected:
	void update(double) override;
	void onOffsetChanged() override;

private:
	struct Entry {
		ChatItem message;
		std::shared_ptr<Node> node;
	};
	void updateView();
	size_t countRemovedEntries(const ChatItems &messages) const;
	Entry makeEntry(const ChatItem &message);
	std::shared_ptr<Node> makeEntryNode(const ChatItem &message) const;
	void arrangeEntries();

	const ChatPanelLook look;
	Source source;
	std::vector<Entry> entries; // the oldest first
	size_t createdEntries = 0; // number of entries created so far; every second one has a band
	bool needsUpdate = false;
};
