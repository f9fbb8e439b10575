#include "features/tips/Tip.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "features/role/RoleController.h"
#include "scene/Game.h"
#include "ui/FloatingMsg.h"
#include "ui/TipsManager.h"

namespace {
// EDGE is the margin around the parts. GLOW is the width of the frame's glow outside the panel.
constexpr float EDGE = 16, GLOW = 8;
constexpr float GAP = 12; // between parts
constexpr size_t MOST_IN_ROW = 4; // maximum number of buttons in a row, unless the tag of "nodeBtn" sets another one
constexpr float BUTTON_HEIGHT = 48, BUTTON_GAP = 8;

bool hasContent(const Node &part)
{
	const auto *label = dynamic_cast<const Label *>(&part);
	return part.visible() && part.size().height > 0 && (!label || !label->text().empty());
}
}

Tip::Tip(const char *path)
{
	setAnchor({0.5f, 0.5f});
	if(!path)
		return;
	form = Layout::load(path);
	add(form->root());
}

// The tip becomes as large as all children of `content` together.
void Tip::setContent(std::shared_ptr<Node> content)
{
	const auto parts = content->children();
	Rect whole = parts.empty() ? content->bounds() : parts[0]->boundsInParent();
	for(Node *part : parts)
		whole = whole.unite(part->boundsInParent());
	setSize({whole.width, whole.height});
	content->setAnchor({0, 0});
	content->setPosition(-whole.x, -whole.y);
	add(std::move(content));
}

float Tip::getContentWidth() const
{
	return node("sprBg").size().width - 2 * (GLOW + EDGE);
}

void Tip::addButton(const char *textKey, TipButtonLook look, std::function<void()> onTap)
{
	const std::string frame = look == MAIN ? "common_btn_small_red" : "common_btn_small_dark";
	auto &button = node("nodeBtn").addNew<MenuItem>(frame + ".png", frame + "_on.png");
	const Rgb lit = the<LayoutStyles>().color("glow");
	button.setTitle(std::make_shared<Label>(text(textKey), TextStyle{.size = 18, .outline = 1.4f}), {lit, INK, lit});
	button.name = textKey;
	button.onTap = [onTap = std::move(onTap)](int, MenuItem &) { onTap(); };
	buttons.push_back(&button);
}

// The buttons share the width, in as many rows as necessary.
void Tip::arrangeButtons()
{
	if(buttons.empty())
		return;
	const size_t taggedMax = node("nodeBtn").tag, maxInRow = taggedMax ? taggedMax : MOST_IN_ROW;
	const size_t rows = (buttons.size() + maxInRow - 1) / maxInRow;
	const size_t inRow = (buttons.size() + rows - 1) / rows;
	const float pitch = (getContentWidth() + BUTTON_GAP) / inRow, down = BUTTON_HEIGHT + BUTTON_GAP;
	node("nodeBtn").setSize({getContentWidth(), rows * down - BUTTON_GAP});
	for(size_t i = 0; i < buttons.size(); i++) {
		buttons[i]->setSize({pitch - BUTTON_GAP, BUTTON_HEIGHT});
		buttons[i]->setPosition((i % inRow + 0.5f) * pitch - BUTTON_GAP / 2,
								(rows - 1 - i / inRow) * down + BUTTON_HEIGHT / 2);
	}
}

void Tip::arrangeContent(float minHeight)
{
	if(!form)
		return;
	arrangeButtons();
	auto &place = node("nodeParts");
	const auto parts = place.children();
	float height = 0;
	for(size_t i = 0; i < parts.size(); i++) {
		Node &part = *parts[i];
		if(part.tag == HEADING)
			part.setVisible(i + 1 < parts.size() && hasContent(*parts[i + 1]));
		if(!hasContent(part))
			continue;
		height += height > 0 ? GAP : 0;
		part.setY(-height - (1 - part.anchor().y) * part.size().height);
		height += part.size().height;
	}
	const float spare = minHeight - height - 2 * EDGE;
	if(spare > 0) {
		node("nodeBtn").setY(node("nodeBtn").position().y - spare);
		height += spare;
	}
	setSize({getContentWidth() + 2 * EDGE, height + 2 * EDGE});
	place.setPosition(EDGE, size().height - EDGE);
	Node &ground = node("sprBg");
	ground.setSize({size().width + 2 * GLOW, size().height + 2 * GLOW});
	ground.setPosition(size().width / 2, size().height / 2);
}

void runTipAction(int functionId, TipRefusal refusal, const std::function<void()> &action)
{
	the<SoundManager>().playButtonClickEffect();
	const bool open = !functionId || the<RoleController>().is_function_open(functionId);
	if(open || refusal == CLOSES)
		the<TipsManager>().hideTips();
	if(open)
		action();
	else
		showFailMsg(text("common.function_not_open"));
}

bool isInTown()
{
	return the<Game>().getSceneType() == SceneType::stTown;
}
