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
constexpr Rgb NAME_COLOR_1{0xF0, 0xA0, 0x50}, BAND{0x6E, 0x4A, 0x31};
constexpr int BAND_OPACITY = 52;
constexpr float UNDERLINE = 0.5f, COLON = 6; // thickness of the line under a name; width of the colon after it

Rgb tagColor(int channel)
{
	constexpr Rgb COLORS[] = {Color::BLACK, Color::BLACK,  Color::GOLDEN, Color::GREEN,
							  Color::BLUE,	Color::PURPLE, Color::RED};
	return colorOnDarkBackground(COLORS[channel]);
}

// Draws a chat message, piece by piece.
class Scribe {
public:
	Scribe(Node &block, const ChatItem &record, float size) : block(block), record(record), letters{.size = size} {}

	void draw(const ChatPiece &piece, float middle)
	{
		y = middle;
		switch(piece.kind) {
		case ChatPiece::tag: write(piece, tagColor(record.type)); break;
		case ChatPiece::text:
			write(piece, colorOnDarkBackground(record.type == eChannelSystem ? Color::RED : Color::WHITE));
			break;
		case ChatPiece::badge:
		case ChatPiece::emotion: block.addNew<Sprite>(piece.what).setPosition(piece.x + piece.width / 2, y); break;
		case ChatPiece::voice:
			block.addNew<VoiceButton>(std::stoi(piece.what), Size{piece.width, ChatPanel::LINE})
				.setPosition(piece.x, y - ChatPanel::LINE / 2);
			break;
		case ChatPiece::name: name(piece); break;
		case ChatPiece::link: link(piece); break;
		}
	}

private:
	Label &write(const ChatPiece &piece, Rgb color)
	{
		auto &label = block.addNew<Label>(piece.what, letters);
		label.setAnchor({0, 0.5f});
		label.setPosition(piece.x, y);
		label.setColor(color);
		return label;
	}

	void name(const ChatPiece &piece)
	{
		Label &label = write(piece, NAME_COLOR_1);
		if(piece.what == " ")
			return;
		auto &line = label.addNew<Drawing>();
		line.addLine({0, 0}, {label.size().width - COLON, 0}, UNDERLINE, {NAME_COLOR_1});
		if(record.player_id)
			onTap(piece, [record = record] {
				the<SoundManager>().playTabClickEffect();
				// Compare names: a private message that the player has sent contains the recipient's id.
				showPlayerActions(record.name == the<RoleController>().get_name() ? getMyCard() : PlayerCard(record));
			});
	}

	void link(const ChatPiece &piece)
	{
		enableUnderline(write(piece, colorOnDarkBackground(Color::GREEN)));
		onTap(piece, [link = *ChatContent(record.content).link] { followLink(link, LinkPlace::line); });
	}

	void onTap(const ChatPiece &piece, std::function<void()> call)
	{
		auto &area = block.addNew<MenuItem>();
		area.name = piece.kind == ChatPiece::name ? "chatName" : "chatLink";
		area.setSize({piece.width, ChatPanel::LINE});
		area.setPosition(piece.x + piece.width / 2, y);
		area.onTap = [call = std::move(call)](int, MenuItem &) { call(); };
	}

	Node &block;
	const ChatItem &record;
	const TextStyle letters;
	float y = 0;
};
}

ChatPanel::ChatPanel(Size size, ChatPanelLook look) : ScrollView(size), look(look)
{
	for(const char *sheet : {"images/emotion/emotion", "ui/liaotian", "ui/commonnew"})
		the<Frames>().addSheet(sheet);
	enableUpdates(true);
}

void ChatPanel::setContent(ChatItems records)
{
	setMessageSource([held = std::make_shared<const ChatItems>(std::move(records))] { return held.get(); });
}

void ChatPanel::setMessageSource(Source messages)
{
	const bool first = !source;
	source = std::move(messages);
	if(first)
		updateView();
	else
		needsUpdate = true;
}

void ChatPanel::update(double)
{
	if(std::exchange(needsUpdate, false))
		updateView();
}

// Messages that are still in the list keep their nodes. Only voice messages are created again, to reset their buttons.
void ChatPanel::updateView()
{
	const ChatItems &records = *source();
	const size_t gone = countRemovedLines(records);
	for(size_t i = 0; i < gone; i++)
		lines[i].block->remove();
	lines.erase(lines.begin(), lines.begin() + gone);
	for(auto &line : lines)
		if(line.record.content_type == ChatChannelContentType::VOICE) {
			line.block->remove();
			line = makeLine(line.record);
		}
	for(size_t i = lines.size(); i < records.size(); i++)
		lines.push_back(makeLine(records[i]));
	arrangeLines();
	const bool fromTop =
		look.showsBeginning && !lines.empty() && lines.back().record.content.find('@') == std::string::npos;
	setOffset({0, fromTop ? LINE - lines.back().block->size().height : 0});
	onOffsetChanged();
}

// Returns how many of the oldest lines are no longer in the new list.
size_t ChatPanel::countRemovedLines(const ChatItems &records) const
{
	for(size_t gone = 0; gone < lines.size(); gone++)
		if(lines.size() - gone <= records.size() &&
		   std::equal(lines.begin() + gone, lines.end(), records.begin(),
					  [](auto &line, auto &record) { return line.record == record; }))
			return gone;
	return lines.size();
}

ChatPanel::Line ChatPanel::makeLine(const ChatItem &record)
{
	auto block = makeContent(record);
	if(look.bands && createdLines++ % 2) {
		auto &band = block->addNew<Fill>(Size{size().width, block->size().height + look.gap}, BAND, BAND_OPACITY);
		band.setPosition(0, -look.gap / 2);
		band.setDepth(-1);
	}
	container().add(block);
	return {record, std::move(block)};
}

void ChatPanel::arrangeLines()
{
	float height = look.gap / 2;
	for(auto line = lines.rbegin(); line != lines.rend(); ++line) {
		line->block->setPosition(0, height);
		height += line->block->size().height + look.gap;
	}
	setContentSize({size().width, std::max(size().height, height - look.gap / 2)});
}

// Hides lines outside the view, so that they are not drawn.
void ChatPanel::onOffsetChanged()
{
	const float low = -offset().y, high = low + size().height;
	for(auto &line : lines) {
		const float y = line.block->position().y;
		line.block->setVisible(y < high && y + line.block->size().height > low);
	}
	ScrollView::onOffsetChanged();
}

std::shared_ptr<Node> ChatPanel::makeContent(const ChatItem &record) const
{
	const ChatBlock layout = layOutMessage(record, size().width, {.size = look.size});
	auto block = std::make_shared<Node>();
	block->setSize({size().width, layout.lines * LINE});
	Scribe scribe(*block, record, look.size);
	for(auto &piece : layout.pieces)
		scribe.draw(piece, (layout.lines - piece.line - 0.5f) * LINE);
	return block;
}
