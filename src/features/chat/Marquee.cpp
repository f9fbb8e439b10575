#include "features/chat/Marquee.h"
#include "app/GameMgr.h"
#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/Controls.h"
#include "engine/Layout.h"
#include "engine/Theatre.h"
#include "features/chat/ChatItem.h"
#include "features/chat/ChatLinks.h"
#include "ui/NodeTools.h"
#include "ui/widgets/HtmlText.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int STRIP = 1000; // the background's tag
constexpr double SHORTEST = 8, PAUSE = 1; // seconds: shortest time for a notice to scroll past, pause after it
constexpr float SPEED = 50, NOTICE_HIGH = 20; // speed in units per second; height of a notice
constexpr TextStyle LETTERS{.size = 22, .outline = 2};

std::shared_ptr<Node> textNode(const std::string &text)
{
	if(text.find("<font ") != std::string::npos || text.find("<font>") != std::string::npos) {
		auto lines = std::make_shared<HtmlText>(
			Markup(text), HtmlTextOptions{.line_size = {900, 24}, .alignment = ALIGNMENT_BOTTOM_LEFT, .outline = 2});
		lines->setPosition(0, -13);
		return lines;
	}
	auto label = std::make_shared<Label>(text, LETTERS);
	label->setColor(colorOnDarkBackground(Color::GOLDEN));
	label->setAnchor({0, 0.5f});
	return label;
}

std::shared_ptr<Node> linkNode(const ChatLink &link)
{
	auto label = std::make_shared<Label>(link["desc"], LETTERS);
	label->setColor(colorOnDarkBackground(Color::GREEN));
	enableUnderline(*label);
	auto item = std::make_shared<MenuItem>(label);
	item->setAnchor({0, 0.5f});
	item->onTap = [link](int, MenuItem &) { followLink(link, LinkPlace::strip); };
	return item;
}

// The text followed by its link.
std::shared_ptr<Node> noticeNode(const std::string &notice)
{
	const ChatContent content(notice);
	auto line = std::make_shared<Node>();
	const auto text = textNode(content.text);
	line->add(text);
	float width = text->size().width;
	if(content.link && content.link->isScreenLink()) {
		const auto link = linkNode(*content.link);
		link->setX(width);
		line->add(link);
		width += link->size().width;
	}
	line->setSize({width, NOTICE_HIGH});
	return line;
}
}

void Marquee::showNextNotice()
{
	// While the player chooses a role, getGameScene returns the previous scene, which isn't running.
	const auto stage = the<GameMgr>().getGameScene();
	const auto passing = shown.lock();
	if(waiting.empty() || !stage || !stage->isOnStage() || (passing && passing->isOnStage()))
		return;
	const std::string notice = std::move(waiting.front());
	waiting.pop_front();
	const auto layout = Layout::load("ui/broadcast_msg");
	const std::shared_ptr<Node> root = layout->root();
	stage->add(root, LayerOrder::eULTips);
	shown = root;

	Node *strip = root->findChild(STRIP);
	if(!strip)
		return root->remove();
	strip->setScale(the<GameMgr>().getScaleFactor());
	const Size screen = the<Theatre>().visibleSize();
	root->setPosition(screen.width / 2, screen.height - strip->size().height * strip->scaleY() / 2);

	auto &window = layout->node("nodeNotice").addNew<ClipBox>(strip->size());
	const auto line = noticeNode(notice);
	line->setPosition(layout->node("nodeBegin").position());
	window.add(line);
	const float width = line->size().width;
	const Vec2 target = layout->node("nodeTarget").position();
	line->run(sequence(moveTo(std::max<double>(SHORTEST, width / SPEED), {target.x - width, target.y}), wait(PAUSE),
					   call([this] {
						   shown.lock()->remove();
						   shown.reset();
						   showNextNotice();
					   })));
}
