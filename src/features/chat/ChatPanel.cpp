#include "features/chat/ChatPanel.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "engine/Runtime.h"
#include "engine/Shapes.h"
#include "features/chat/ChatLayout.h"
#include "features/chat/ChatLinks.h"
#include "features/chat/VoiceButton.h"
#include "features/friend/PlayerTips.h"
#include "features/role/RoleController.h"
#include "ui/NodeTools.h"
#include "ui/widgets/Palette.h"
#include <utility>

using enum ChatChannelType::Value;

namespace {

Rgb tagColor(int channel)
{
	// By ChatChannelType. The first two are never used.
	constexpr Rgb COLORS[] = {Color::BLACK, Color::BLACK,  Color::GOLDEN, Color::GREEN,
							  Color::BLUE,	Color::PURPLE, Color::RED};
	return colorOnDarkBackground(COLORS[channel]);
}

// Creates the nodes of a chat message, piece by piece.
class MessageBuilder {
public:
	MessageBuilder(Node &parent, const ChatItem &message, float fontSize)
		: parent(parent), message(message), style{.size = fontSize}
	{
	}

	// `y` is the middle of the piece's line.
	void add(const ChatPiece &piece, float y)
	{
		switch(piece.kind) {
		case ChatPiece::tag: addLabel(piece, y, tagColor(message.type)); break;
		case ChatPiece::text:
			addLabel(piece, y, colorOnDarkBackground(message.type == eChannelSystem ? Color::RED : Color::WHITE));
			break;
		case ChatPiece::badge:
		case ChatPiece::emotion: parent.addNew<Sprite>(piece.what).setPosition(piece.x + piece.width / 2, y); break;
		case ChatPiece::voice:
			parent.addNew<VoiceButton>(std::stoi(piece.what), Size{piece.width, ChatPanel::LINE_HEIGHT})
				.setPosition(piece.x, y - ChatPanel::LINE_HEIGHT / 2);
			break;
		case ChatPiece::name: addName(piece, y); break;
		case ChatPiece::link: addLink(piece, y); break;
		}
	}

private:
	Label &addLabel(const ChatPiece &piece, float y, Rgb color)
	{
		auto &label = parent.addNew<Label>(piece.what, style);
		label.setAnchor({0, 0.5f});
		label.setPosition(piece.x, y);
		label.setColor(color);
		return label;
	}

	// The name is underlined. A tap on it opens a menu for that player.
	void addName(const ChatPiece &piece, float y)
	{
		constexpr Rgb COLOR{0xF0, 0xA0, 0x50};
		constexpr float LINE_THICKNESS = 0.5f, COLON_WIDTH = 6;
		Label &label = addLabel(piece, y, COLOR);
		const bool hasName = piece.what != " "; // layOutMessage leaves a space where a message has no name
		if(!hasName)
			return;
		auto &underline = label.addNew<Drawing>();
		underline.addLine({0, 0}, {label.size().width - COLON_WIDTH, 0}, LINE_THICKNESS, {COLOR});

		if(!message.player_id)
			return;
		addTapArea(piece, y, [message = message] {
			the<SoundManager>().playTabClickEffect();
			// Compare names: a private message that the player has sent contains the recipient's id.
			const bool isOwnMessage = message.name == the<RoleController>().get_name();
			showPlayerActions(isOwnMessage ? getMyCard() : PlayerCard(message));
		});
	}

	void addLink(const ChatPiece &piece, float y)
	{
		enableUnderline(addLabel(piece, y, colorOnDarkBackground(Color::GREEN)));
		addTapArea(piece, y, [link = *ChatContent(message.content).link] { followLink(link, LinkPlace::line); });
	}

	void addTapArea(const ChatPiece &piece, float y, std::function<void()> onTap)
	{
		auto &area = parent.addNew<MenuItem>();
		area.name = piece.kind == ChatPiece::name ? "chatName" : "chatLink";
		area.setSize({piece.width, ChatPanel::LINE_HEIGHT});
		area.setPosition(piece.x + piece.width / 2, y);
		area.onTap = [onTap = std::move(onTap)](int, MenuItem &) { onTap(); };
	}

	Node &parent;
	const ChatItem &message;
	const TextStyle style;
};
}

ChatPanel::ChatPanel(Size size, ChatPanelLook look) : ScrollView(size), look(look)
{
	for(const char *sheet : {"images/emotion/emotion", "ui/liaotian", "ui/commonnew"})
		the<Frames>().addSheet(sheet);
	enableUpdates(true);
}

void ChatPanel::setContent(ChatItems messages)
{
	const auto fixedList = std::make_shared<const ChatItems>(std::move(messages));
	setMessageSource([fixedList] { return fixedList.get(); });
}

void ChatPanel::setMessageSource(Source newSource)
{
	const bool isFirstSource = !source;
	source = std::move(newSource);
	if(isFirstSource)
		updateView();
	else
		needsUpdate = true;
}

void ChatPanel::update(double)
{
	if(!needsUpdate)
		return;
	needsUpdate = false;
	updateView();
}

// Messages that are still in the list keep their nodes. Only voice messages are created again, to reset their buttons.
void ChatPanel::updateView()
{
	const ChatItems &messages = *source();

	const size_t removedEntries = countRemovedEntries(messages);
	for(size_t i = 0; i < removedEntries; i++)
		entries[i].node->remove();
	entries.erase(entries.begin(), entries.begin() + removedEntries);

	for(auto &entry : entries)
		if(entry.message.content_type == ChatChannelContentType::VOICE) {
			entry.node->remove();
			entry = makeEntry(entry.message);
		}

	for(size_t i = entries.size(); i < messages.size(); i++)
		entries.push_back(makeEntry(messages[i]));
	arrangeEntries();

	float offsetY = 0; // shows the end of the newest message
	if(look.showsBeginning && !entries.empty()) {
		const Entry &newest = entries.back();
		const bool hasLink = newest.message.content.find(LINK_MARK) != std::string::npos;
		if(!hasLink)
			offsetY = LINE_HEIGHT - newest.node->size().height;
	}
	setOffset({0, offsetY});
	onOffsetChanged();
}

// Returns how many of the oldest entries are no longer in the new list.
size_t ChatPanel::countRemovedEntries(const ChatItems &messages) const
{
	const auto isSameMessage = [](const Entry &entry, const ChatItem &message) { return entry.message == message; };
	for(size_t removed = 0; removed < entries.size(); removed++) {
		const size_t kept = entries.size() - removed;
		if(kept <= messages.size() &&
		   std::equal(entries.begin() + removed, entries.end(), messages.begin(), isSameMessage))
			return removed;
	}
	return entries.size();
}

ChatPanel::Entry ChatPanel::makeEntry(const ChatItem &message)
{
	auto node = makeEntryNode(message);
	if(look.bands) {
		const bool hasBand = createdEntries % 2 == 1;
		createdEntries++;
		if(hasBand) {
			constexpr Rgb COLOR{0x6E, 0x4A, 0x31};
			constexpr int OPACITY = 52;
			auto &band = node->addNew<Fill>(Size{size().width, node->size().height + look.gap}, COLOR, OPACITY);
			band.setPosition(0, -look.gap / 2);
			band.setDepth(-1);
		}
	}
	container().add(node);
	return {message, std::move(node)};
}

// Puts the newest message at the bottom, and the older ones above it.
void ChatPanel::arrangeEntries()
{
	float y = look.gap / 2;
	for(auto entry = entries.rbegin(); entry != entries.rend(); ++entry) {
		entry->node->setPosition(0, y);
		y += entry->node->size().height + look.gap;
	}
	setContentSize({size().width, std::max(size().height, y - look.gap / 2)});
}

// Hides messages outside the view, so that they are not drawn.
void ChatPanel::onOffsetChanged()
{
	const float viewBottom = -offset().y, viewTop = viewBottom + size().height;
	for(auto &entry : entries) {
		const float bottom = entry.node->position().y;
		const float top = bottom + entry.node->size().height;
		entry.node->setVisible(bottom < viewTop && top > viewBottom);
	}
	ScrollView::onOffsetChanged();
}

std::shared_ptr<Node> ChatPanel::makeEntryNode(const ChatItem &message) const
{
	const ChatBlock layout = layOutMessage(message, size().width, {.size = look.size});
	auto node = std::make_shared<Node>();
	node->setSize({size().width, layout.lines * LINE_HEIGHT});
	MessageBuilder builder(*node, message, look.size);
	for(auto &piece : layout.pieces)
		builder.add(piece, (layout.lines - piece.line - 0.5f) * LINE_HEIGHT); // lines are numbered from the top
	return node;
}
