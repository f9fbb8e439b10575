#pragma once
#include "engine/ScrollView.h"
#include "features/chat/ChatItem.h"

struct ChatPanelLook {
	float size = 20; // of the letters
	float gap = 0; // between one speaker and the next
	bool bands = false; // behind every second one
	bool head = false; // of one longer than the view shows how it begins, if not its link, which is at the end
};

// Lines of chat in a scrolling view, the newest at its bottom. A name leads to what can be done with the player.
//
//	panel.setContent({line});											// these, until others are given
//	panel.follow([] { return &the<ChatController>().getAllChatContent(); }); // a list that grows, and each time
//	panel.changed();													// it did, however often: the view is drawn once
// a frame
class ChatPanel : public ScrollView {
public:
	static constexpr float LINE = 40;
	using Source = std::function<const ChatItems *()>;

	explicit ChatPanel(Size size, ChatPanelLook look = {});

	void setContent(ChatItems records);
	void follow(Source list);
	void changed() { late = true; }

protected:
	void update(double) override;
	void scrolled() override;

private:
	struct Line {
		ChatItem record;
		std::shared_ptr<Node> block;
	};
	void updateView();
	size_t leaving(const ChatItems &records) const;
	Line makeLine(const ChatItem &record);
	std::shared_ptr<Node> makeContent(const ChatItem &record) const;
	void stack();

	const ChatPanelLook look;
	Source source;
	std::vector<Line> lines; // the oldest first
	size_t made = 0; // lines ever: tells which have a band
	bool late = false;
};
