#include "ui/NodeTools.h"
#include "app/GameMgr.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Input.h"
#include "engine/Layout.h"
#include "engine/Runtime.h"
#include "engine/ScrollView.h"
#include "engine/Shapes.h"
#include "engine/Theatre.h"
#include "engine/Touch.h"
#include "net/GameSocket.h"
#include "ui/Dialog.h"
#include "ui/SecondTap.h"
#include "ui/UIMgr.h"

namespace {
constexpr float MAX_REPEAT_DISTANCE = 40; // taps within this distance count as repeated
// A second tap near the first one counts as repeated within this many seconds, since the player may still be waiting
// for the server's reply.
constexpr double REPLY_SECONDS = 1.5;
}

bool containTouchPoint(const Node &node, Vec2 point)
{
	const Size size{node.size().width * std::abs(node.scaleX()), node.size().height * std::abs(node.scaleY())};
	const Vec2 corner = node.position() - Vec2{size.width, size.height} * 0.5f;
	return node.visibleInTree() && Rect{corner.x, corner.y, size.width, size.height}.contains(point);
}

void swallowTouches(Node &node)
{
	node.addTouchListener({.began = [](const Touch &) { return true; }});
}

bool isRepeatedTap()
{
	const auto &first = the<Input>().previousTouch(), &second = the<Input>().lastTouch();
	const bool isNear = second.at.distance(first.at) < MAX_REPEAT_DISTANCE;
	return isNear && second.time - first.time <= REPLY_SECONDS;
}

static double secondsSinceLastTap()
{
	return the<Theatre>().engineTime() - the<Input>().lastTouch().time;
}

static void releaseButtons(const Node &root)
{
	for(Node *child : root.children()) {
		const auto *button = dynamic_cast<const MenuItem *>(child);
		if(button && button->isPressed())
			the<TouchDispatcher>().cancelTouchesOn(*child);
		releaseButtons(*child);
	}
}

// For the given time, ignores touches on the node near the player's last tap.
static void coverLastTap(Node &node, double seconds)
{
	constexpr int COVER_DEPTH = 1000;
	if(isRepeatedTap()) // the finger of the second tap may already hold a button
		for(const Dialog *dialog : the<UIMgr>().getShowingDlgs())
			releaseButtons(*dialog);
	if(seconds <= 0)
		return;

	const Vec2 lastTap = the<Input>().lastTouch().at;
	const auto cover = std::make_shared<Node>();
	cover->addTouchListener({.began = [lastTap, wasTappedElsewhere = false](const Touch &touch) mutable {
		if(touch.at.distance(lastTap) >= MAX_REPEAT_DISTANCE)
			wasTappedElsewhere = true;
		return !wasTappedElsewhere; // after a tap elsewhere, the next tap here is intended
	}});
	cover->run(sequence(wait(seconds), call([&cover = *cover] { cover.remove(); })));
	node.add(cover, COVER_DEPTH);
}

void ignoreSecondTap(Node &node)
{
	if(the<GameSocket>().isHandlingMessage())
		return ignoreTapAfterReply(node);
	coverLastTap(node, SecondTap::QUICK - secondsSinceLastTap()); // a later tap is intended
}

void ignoreTapAfterReply(Node &node)
{
	if(secondsSinceLastTap() <= REPLY_SECONDS)
		coverLastTap(node, SecondTap::QUICK);
}

Rect getNodeWorldSpaceRect(const Node &node)
{
	return node.parent()->transformToWorld().apply(node.boundsInParent());
}

void scaleBlocksToScreen(Node &root)
{
	const float scale = the<GameMgr>().getScaleFactor();
	for(Node *block : root.children())
		if(block->tag >= 1000 && block->tag % 1000 == 0)
			block->setScale(scale);
}

void showTextFromTop(ScrollView &view, Label &label, const std::string &text)
{
	label.setText(text);
	const float height = std::max(view.viewSize().height, label.size().height);
	view.setContentSize({view.viewSize().width, height});
	label.setY(height);
	view.setOffset(view.minOffset());
}

void onClick(Layout &layout, const std::string &handlerName, std::function<void()> callback)
{
	layout.setHandler(handlerName, withClickSound(std::move(callback)));
}

void onClick(Layout &layout, const std::string &handlerName, std::function<void(int)> callback)
{
	layout.setHandler(handlerName, [callback = std::move(callback)](int tag, Node &) {
		the<SoundManager>().playButtonClickEffect();
		callback(tag);
	});
}

std::function<void(int, Node &)> withClickSound(std::function<void()> callback)
{
	return [callback = std::move(callback)](int, Node &) {
		the<SoundManager>().playButtonClickEffect();
		callback();
	};
}

void fitPanelToTitle(Panel &panel, const Label &title)
{
	if(!panel.frame())
		return;
	const Insets &margins = panel.frame()->insets;
	const float neededWidth = title.size().width + margins.left + margins.right;
	const float width = std::max(panel.frame()->full.width, neededWidth);
	panel.setSize({width, panel.size().height});
}

void enableOutline(Label &label)
{
	TextStyle style = label.style();
	style.outline = 2;
	style.outlineColor = {0, 0, 0};
	label.setStyle(style);
}

void enableUnderline(Label &label)
{
	constexpr float LINE_RADIUS = 0.5f, DISTANCE = 2;
	auto &line = label.addNew<Drawing>();
	line.addLine({0, 0}, {label.size().width, 0}, LINE_RADIUS, {label.color()});
	line.setY(-DISTANCE);
}
