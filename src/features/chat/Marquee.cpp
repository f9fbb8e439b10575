/*
 * Scrolls the waiting notices through a strip, one at a time. showNextNotice starts a notice and
 * is called again when that notice has passed, so a started queue goes on by itself until it is
 * empty. Adding a notice only queues it; someone has to call showNextNotice afterwards. The scene
 * owns the strip, and the weak pointer here lets a strip that vanished with its scene count as
 * finished.
 */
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
constexpr TextStyle NOTICE_STYLE{.size = 22, .outline = 2};

std::shared_ptr<Node> createTextNode(const std::string &text)
{
	// Only a font tag selects HtmlText. Text with other tags is shown by the label as it is.
	const bool hasMarkup = text.find("<font ") != std::string::npos || text.find("<font>") != std::string::npos;
	if(hasMarkup) {
		constexpr float MIDDLE_OF_STRIP = -13;
		auto htmlText = std::make_shared<HtmlText>(
			Markup(text), HtmlTextOptions{.line_size = {900, 24}, .alignment = ALIGNMENT_BOTTOM_LEFT, .outline = 2});
		htmlText->setPosition(0, MIDDLE_OF_STRIP);
		return htmlText;
	}

	auto label = std::make_shared<Label>(text, NOTICE_STYLE);
	label->setColor(colorOnDarkBackground(Color::GOLDEN));
	label->setAnchor({0, 0.5f});
	return label;
}

std::shared_ptr<Node> createLinkNode(const ChatLink &link)
{
	auto label = std::make_shared<Label>(link["desc"], NOTICE_STYLE);
	label->setColor(colorOnDarkBackground(Color::GREEN));
	enableUnderline(*label);
	auto item = std::make_shared<MenuItem>(label);
	item->setAnchor({0, 0.5f});
	// Copies the link, because the ChatContent it comes from is gone when createNoticeNode
	// returns.
	item->onTap = [link](int, MenuItem &) { followLink(link, LinkPlace::strip); };
	return item;
}

// The text followed by its link.
std::shared_ptr<Node> createNoticeNode(const std::string &notice)
{
	constexpr float HEIGHT = 20;
	const ChatContent content(notice);
	auto noticeNode = std::make_shared<Node>();
	const auto textNode = createTextNode(content.text);
	noticeNode->add(textNode);
	float width = textNode->size().width;

	// Other links, such as team invitations, get no node, and followLink wouldn't join a team from
	// the strip either.
	if(content.link && content.link->isScreenLink()) {
		const auto linkNode = createLinkNode(*content.link);
		linkNode->setX(width);
		noticeNode->add(linkNode);
		width += linkNode->size().width;
	}
	noticeNode->setSize({width, HEIGHT});
	return noticeNode;
}
}

void Marquee::showNextNotice()
{
	// While the player chooses a role, getGameScene returns the previous scene, which isn't running.
	const auto scene = the<GameMgr>().getGameScene();
	// Without a running scene the notice stays in the queue until a later call.
	const bool isSceneRunning = scene && scene->isOnStage();
	const auto currentStrip = visibleStrip.lock();
	const bool isNoticeVisible = currentStrip && currentStrip->isOnStage();
	if(waitingNotices.empty() || !isSceneRunning || isNoticeVisible)
		return;

	const std::string notice = std::move(waitingNotices.front());
	waitingNotices.pop_front();
	const auto layout = Layout::load("ui/broadcast_msg");
	const std::shared_ptr<Node> root = layout->root();
	scene->add(root, LayerOrder::eULTips);
	visibleStrip = root;

	constexpr int BACKGROUND_TAG = 1000;
	Node *background = root->findChild(BACKGROUND_TAG);
	// The notice has already left the queue, so it is dropped. The next one waits for another
	// call.
	if(!background)
		return root->remove();
	background->setScale(the<GameMgr>().getScaleFactor());
	const Size screen = the<Theatre>().visibleSize();
	// Puts the strip's middle half its scaled height below the top edge. A background 40 high at
	// scale 1.5 gives 30 units.
	root->setPosition(screen.width / 2, screen.height - background->size().height * background->scaleY() / 2);

	auto &clipBox = layout->node("nodeNotice").addNew<ClipBox>(background->size());
	const auto noticeNode = createNoticeNode(notice);
	noticeNode->setPosition(layout->node("nodeBegin").position());
	clipBox.add(noticeNode);

	constexpr double MIN_SECONDS = 8, PAUSE = 1;
	constexpr float SPEED = 50; // units per second
	const float width = noticeNode->size().width;
	// Only the notice's own width counts here. A width of 300 would take 6 seconds and is raised
	// to 8, while 1000 takes 20.
	const double seconds = std::max<double>(MIN_SECONDS, width / SPEED);
	const Vec2 target = layout->node("nodeTarget").position();
	// The move ends one full width left of nodeTarget, so that the end of the text and its link
	// get there too. The strip must be removed before showNextNotice is called, which would
	// otherwise find a visible notice and return.
	noticeNode->run(sequence(moveTo(seconds, {target.x - width, target.y}), wait(PAUSE), call([this] {
								 visibleStrip.lock()->remove();
								 visibleStrip.reset();
								 showNextNotice();
							 })));
}
