/*
 * Small helpers for placing, scaling and styling nodes, and for giving buttons a click sound.
 */
#include "ui/NodeTools.h"
#include "app/GameMgr.h"
#include "core/SoundManager.h"
#include "engine/Layout.h"
#include "engine/Runtime.h"
#include "engine/ScrollView.h"
#include "engine/Shapes.h"
#include "engine/Theatre.h"

bool containTouchPoint(const Node &node, Vec2 point)
{
	// A mirrored node has a negative scale, which would make the rectangle's size negative.
	const Size size{node.size().width * std::abs(node.scaleX()), node.size().height * std::abs(node.scaleY())};
	const Vec2 corner = node.position() - Vec2{size.width, size.height} * 0.5f;
	return node.visibleInTree() && Rect{corner.x, corner.y, size.width, size.height}.contains(point);
}

Rect getNodeWorldSpaceRect(const Node &node)
{
	return node.parent()->transformToWorld().apply(node.boundsInParent());
}

void scaleBlocksToScreen(Node &root)
{
	const float scale = the<GameMgr>().getScaleFactor();
	// Looks at direct children only: a tag of 2000 is scaled, while 2001 and 0 are not.
	for(Node *block : root.children())
		if(block->tag >= 1000 && block->tag % 1000 == 0)
			block->setScale(scale);
}

void placeInMiddle(Node &node, float heightAboveMiddle)
{
	const Size screen = the<Theatre>().visibleSize();
	const float scale = the<GameMgr>().getScaleFactor();
	node.setPosition(screen.width / 2, screen.height / 2 + heightAboveMiddle * scale);
	node.setScale(scale);
}

void showTextFromTop(ScrollView &view, Label &label, const std::string &text)
{
	label.setText(text);
	// Never lower than the view: a text 50 high in a view of 200 gives content of 200, so a short
	// text starts at the top and not at the bottom.
	const float height = std::max(view.viewSize().height, label.size().height);
	view.setContentSize({view.viewSize().width, height});
	label.setY(height);
	// The content's height has to be set before this, because the smallest offset, which shows the
	// top, depends on it.
	view.setOffset(view.minOffset());
}

void onClick(Layout &layout, const std::string &handlerName, std::function<void()> callback)
{
	layout.setHandler(handlerName, withClickSound(std::move(callback)));
}

void onClick(Layout &layout, const std::string &handlerName, std::function<void(int)> callback)
{
	// Passes on the button's tag, so one callback can serve several buttons.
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
	// Without a frame there are no margins or natural width to calculate with.
	if(!panel.frame())
		return;
	const Insets &margins = panel.frame()->insets;
	const float neededWidth = title.size().width + margins.left + margins.right;
	// With a natural width of 120 and margins of 20 each, a title of 100 needs 140, while one of
	// 50 leaves the panel at 120. A panel widened earlier shrinks again.
	const float width = std::max(panel.frame()->full.width, neededWidth);
	panel.setSize({width, panel.size().height});
}

void enableOutline(Label &label)
{
	// Changes a copy of the current style, so the font size and other settings are kept.
	TextStyle style = label.style();
	style.outline = 2;
	style.outlineColor = {0, 0, 0};
	label.setStyle(style);
}

void enableUnderline(Label &label)
{
	constexpr float LINE_RADIUS = 0.5f, DISTANCE = 2;
	auto &line = label.addNew<Drawing>();
	// Length and colour are taken now; if the text changes later, the line doesn't follow.
	line.addLine({0, 0}, {label.size().width, 0}, LINE_RADIUS, {label.color()});
	line.setY(-DISTANCE);
}
