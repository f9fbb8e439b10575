/*
 * Builds the loading screen in the constructor: a black ground, the layout on top, then the
 * picture and the hint for the hero's level. `Tip` breaks the coloured segments into lines itself,
 * by measuring labels. Afterwards only the progress changes. `setTotal` must come before
 * `setCurrent`, because steps beyond the total are ignored and the total starts at 0.
 */
#include "scene/PreloadUI.h"
#include "config/tables/UserPromptsCfg.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "engine/Layout.h"
#include "engine/Shapes.h"
#include "engine/Theatre.h"
#include "features/role/RoleController.h"
#include "ui/Formats.h"
#include "ui/NodeTools.h"
#include "ui/widgets/Palette.h"
#include "ui/widgets/ProcessBar.h"

namespace {
constexpr Rgb BLACK{0, 0, 0}, HIGHLIGHT{240, 170, 100};

// Text of several colours, in lines of a fixed width.
class Tip {
public:
	Tip(Node &parent, float maxWidth) : parent(parent), maxWidth(maxWidth) {}

	// Continues on the line where the previous segment ended, so that the segments read as one
	// text.
	void add(const PromptSegment &segment)
	{
		std::string_view rest = segment.str;
		Label *label = &addLabel(rest, segment);
		while(label->size().width > maxWidth - lineWidth) {
			// Shorten the label to what fits into the line, and put the rest into the next line.
			const float fittingShare = std::max(0.f, maxWidth - lineWidth) / label->size().width;
			// An estimate that treats all bytes as equally wide: if 300 units are left, a label of
			// 40 bytes that is 400 wide keeps about 30 bytes. The loop measures the rest again on
			// the next line.
			const auto fittingText = truncateUTF8String(rest, size_t(rest.size() * fittingShare));
			// On a line that already has text, an empty part is fine: the whole rest moves to the
			// next line. On an empty line, the loop would never end.
			if(fittingText.empty() && lineWidth == 0)
				break; // not even one character fits
			label->setText(std::string(fittingText));
			rest.remove_prefix(fittingText.size());
			lineWidth = 0;
			lineIndex++;
			label = &addLabel(rest, segment);
		}
		lineWidth += label->size().width;
	}
	float lineWidth = 0; // of the last line
	int lineIndex = 0;

private:
	Label &addLabel(std::string_view text, const PromptSegment &segment)
	{
		constexpr float LINE_HEIGHT = 30;
		auto &label = parent.addNew<Label>(std::string(text), TextStyle{.size = 22, .outline = 2});
		label.setAnchor({0, 1});
		// The y axis points up, so the line with index 2 hangs at y = -60.
		label.setPosition(lineWidth, -LINE_HEIGHT * lineIndex);
		label.setColor(segment.colorId == PromptSegment::COLOR ? HIGHLIGHT : colorOnDarkBackground(Color::WHITE));
		return label;
	}

	Node &parent;
	const float maxWidth;
};
}

PreloadUI::PreloadUI()
{
	const Size screen = the<Theatre>().visibleSize();
	setSize(screen);
	addNew<Fill>(screen, BLACK);
	layout = Layout::load("ui/preload");
	add(layout->root());
	scaleBlocksToScreen(*layout->root());

	auto &dim = layout->node("nodeBg").addNew<Fill>(screen, BLACK, 200);
	dim.setAnchor({0.5f, 0.5f});
	// Created after the layout has loaded, since it uses the same pictures.
	mProgressBar = std::make_shared<ProcessBar>();
	layout->node("nodeProgress").add(mProgressBar);

	const int level = the<RoleController>().get_lv();
	showPicture(level);
	showTip(level);
}

// The picture consists of four quarters that meet in the middle.
void PreloadUI::showPicture(int heroLevel)
{
	// Each quarter is anchored at the corner that touches the middle. The first has its lower
	// right corner there, so it is the upper left quarter; upper right, lower left and lower right
	// follow.
	constexpr Vec2 ANCHORS[] = {{1, 0}, {0, 0}, {1, 1}, {0, 1}};
	constexpr const char *DASHES = "--------------------------";
	constexpr const char *DEFAULT_PICTURE = "datu_001"; // for player levels without a picture of their own
	constexpr float FRAME_BORDER = 5;
	const std::string *levelPicture = the<UserPromptsCfg>().getImageName(heroLevel);
	const std::string name = levelPicture ? *levelPicture : DEFAULT_PICTURE;
	const Size frame = layout->node("imageBg").size();
	for(int i = 0; i < 4; i++) {
		const std::string quarter = name + "_0" + std::to_string(i + 1);
		auto piece = std::make_shared<Sprite>();
		if(!piece->setFrame("images/preLoad/" + quarter + ".jpg")) {
			cclog("%s", DASHES);
			cclog("can't find images/preLoad/%s", quarter);
			cclog("%s", DASHES);
			continue;
		}
		piece->setAnchor(ANCHORS[i]);
		// In a frame 810 wide, each quarter is 810 / 2 - 5 = 400 wide, which leaves a border of 5
		// at the outer edge.
		piece->stretchTo({frame.width / 2 - FRAME_BORDER, frame.height / 2 - FRAME_BORDER});
		layout->node("nodeImage").add(piece);
	}
}

void PreloadUI::showTip(int heroLevel)
{
	const auto *segments = the<UserPromptsCfg>().get(heroLevel);
	if(!segments)
		return;

	Node &tipNode = layout->node("nodeLabel");
	Tip tip(tipNode.addNew<Node>(), layout->node("labelExample").size().width);
	for(auto &segment : *segments)
		tip.add(segment);
	if(tip.lineIndex > 0)
		return;

	// A single line is centred together with its title.
	auto &title = layout->node<Label>("ttfTitle");
	// A title 60 wide and a tip 240 wide make 300 in total: the title goes to x = -150 and the tip
	// to x = -90, where the title ends.
	const float titleWidth = title.size().width, totalWidth = titleWidth + tip.lineWidth;
	title.setX(-totalWidth / 2);
	tipNode.setX(titleWidth - totalWidth / 2);
}

void PreloadUI::setTotal(int steps)
{
	// A total below the current step is refused, so that the bar can't pass 100 percent.
	if(steps <= 0 || mCurrent > steps)
		return;
	mTotal = steps;
	showProgress();
}

void PreloadUI::setCurrent(int step)
{
	if(step <= 0 || step > mTotal)
		return;
	mCurrent = step;
	showProgress();
}

void PreloadUI::showProgress()
{
	// Both setters return early unless the total is at least 1, so this doesn't divide by zero.
	// Step 3 of 12 gives 25 percent.
	mProgressBar->setPercentage(100.f * mCurrent / mTotal);
}

float PreloadUI::getPercentage() const
{
	return mProgressBar->getPercentage();
}
