/*
 * Holds what all tips share: loading a layout or wrapping finished content, adding buttons, and
 * stacking the parts into a panel that fits them. Texts and buttons have to be filled in first,
 * because `arrangeContent` measures them once and later changes move nothing. `runTipAction` sets
 * the rules for a tapped action, including the refusal when its function is closed.
 */
#include "features/tips/Tip.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "features/role/RoleController.h"
#include "scene/Game.h"
#include "ui/FloatingMsg.h"
#include "ui/TipsManager.h"

namespace {
constexpr float MARGIN = 16; // around the parts
constexpr float GLOW_WIDTH = 8; // of the frame's glow outside the panel

bool hasContent(const Node &part)
{
	const auto *label = dynamic_cast<const Label *>(&part);
	return part.visible() && part.size().height > 0 && (!label || !label->text().empty());
}
}

Tip::Tip(const char *path)
{
	setAnchor({0.5f, 0.5f});
	// Without a path `form` stays null, as for a tip that gets its content from `setContent`.
	// `arrangeContent` then does nothing.
	if(!path)
		return;
	form = Layout::load(path);
	add(form->root());
}

// The tip becomes as large as all children of `content` together.
void Tip::setContent(std::shared_ptr<Node> content)
{
	const auto parts = content->children();
	Rect bounds = parts.empty() ? content->bounds() : parts[0]->boundsInParent();
	for(Node *part : parts)
		bounds = bounds.unite(part->boundsInParent());
	setSize({bounds.width, bounds.height});
	content->setAnchor({0, 0});
	// Moves the corner of the bounds to the tip's origin: bounds that start at (-20, -10) put the
	// content at (20, 10).
	content->setPosition(-bounds.x, -bounds.y);
	add(std::move(content));
}

float Tip::getContentWidth() const
{
	// A panel 448 wide leaves 448 - 2 * 24 = 400. `arrangeContent` gives the panel the same width
	// again, so this value stays stable.
	return node("sprBg").size().width - 2 * (GLOW_WIDTH + MARGIN);
}

void Tip::addButton(const char *textKey, TipButtonLook look, std::function<void()> onTap)
{
	const std::string frame = look == MAIN ? "common_btn_small_red" : "common_btn_small_dark";
	auto &button = node("nodeBtn").addNew<MenuItem>(frame + ".png", frame + "_on.png");
	const Rgb light = the<LayoutStyles>().color("glow");
	button.setTitle(std::make_shared<Label>(text(textKey), TextStyle{.size = 18, .outline = 1.4f}),
					{light, INK, light});
	button.name = textKey;
	button.onTap = [onTap = std::move(onTap)](int, MenuItem &) { onTap(); };
	buttons.push_back(&button);
}

// The buttons share the width, in as many rows as necessary.
void Tip::arrangeButtons()
{
	if(buttons.empty())
		return;
	constexpr size_t DEFAULT_MAX_COLUMNS = 4;
	constexpr float BUTTON_HEIGHT = 48, GAP = 8;
	const size_t taggedMax = node("nodeBtn").tag; // set in the layout; 0 if it isn't
	const size_t maxColumns = taggedMax ? taggedMax : DEFAULT_MAX_COLUMNS;
	// As few rows as possible, then only as many columns as these need: 5 buttons with at most 4
	// columns make 2 rows of 3 columns, filled with 3 and 2 instead of 4 and 1.
	const size_t rows = (buttons.size() + maxColumns - 1) / maxColumns;
	const size_t columns = (buttons.size() + rows - 1) / rows;

	// The distances from one button to the next contain a gap.
	const float distanceX = (getContentWidth() + GAP) / columns;
	const float distanceY = BUTTON_HEIGHT + GAP;
	node("nodeBtn").setSize({getContentWidth(), rows * distanceY - GAP});
	for(size_t i = 0; i < buttons.size(); i++) {
		const size_t column = i % columns, rowFromBottom = rows - 1 - i / columns;
		buttons[i]->setSize({distanceX - GAP, BUTTON_HEIGHT});
		buttons[i]->setPosition((column + 0.5f) * distanceX - GAP / 2, rowFromBottom * distanceY + BUTTON_HEIGHT / 2);
	}
}

void Tip::arrangeContent(float minHeight)
{
	if(!form)
		return;
	// Must come first, because it sets the height of "nodeBtn".
	arrangeButtons();

	constexpr float GAP = 12;
	auto &partsNode = node("nodeParts");
	const auto parts = partsNode.children();
	float height = 0;
	for(size_t i = 0; i < parts.size(); i++) {
		Node &part = *parts[i];
		// A heading is shown only if the part right after it has content. This must be settled
		// before the heading itself is checked below.
		if(part.tag == HEADING)
			part.setVisible(i + 1 < parts.size() && hasContent(*parts[i + 1]));
		if(!hasContent(part))
			continue;
		if(height > 0)
			height += GAP;
		// Parts hang down from y = 0, and the anchor term puts the top edge at `-height`. At a
		// height of 50, a part 20 high with its anchor in the middle gets y = -60.
		part.setY(-height - (1 - part.anchor().y) * part.size().height);
		height += part.size().height;
	}

	// Spare height goes above the buttons, which move down to the bottom edge. Other parts stay in
	// place, so the buttons must be the lowest part.
	const float freeHeight = minHeight - height - 2 * MARGIN;
	if(freeHeight > 0) {
		node("nodeBtn").setY(node("nodeBtn").position().y - freeHeight);
		height += freeHeight;
	}

	setSize({getContentWidth() + 2 * MARGIN, height + 2 * MARGIN});
	partsNode.setPosition(MARGIN, size().height - MARGIN);
	Node &background = node("sprBg");
	background.setSize({size().width + 2 * GLOW_WIDTH, size().height + 2 * GLOW_WIDTH});
	background.setPosition(size().width / 2, size().height / 2);
}

void runTipAction(int functionId, TipRefusal refusal, const std::function<void()> &action)
{
	the<SoundManager>().playButtonClickEffect();
	const bool isOpen = !functionId || the<RoleController>().is_function_open(functionId);
	// Hidden before the action runs, so that a tip opened by the action isn't hidden with the old
	// one.
	if(isOpen || refusal == CLOSES)
		the<TipsManager>().hideTips();
	if(isOpen)
		action();
	else
		showFailMsg(text("common.function_not_open"));
}

bool isInTown()
{
	return the<Game>().getSceneType() == SceneType::stTown;
}
