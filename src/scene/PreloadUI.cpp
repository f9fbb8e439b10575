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
constexpr const char *PICTURE = "datu_001"; // for player levels without a picture of their own
constexpr float LINE = 30, RIM = 5;

// Text of several colours, in lines of a fixed width.
class Tip {
public:
	Tip(Node &on, float width) : on(on), width(width) {}

	void add(const PromptSegment &run)
	{
		std::string_view rest = run.str;
		Label *label = &place(rest, run);
		for(; label->size().width > width - x; label = &place(rest, run)) {
			const float share = std::max(0.f, width - x) / label->size().width;
			const auto head = truncateUTF8String(rest, size_t(rest.size() * share));
			if(head.empty() && x == 0)
				break; // not even one character fits
			label->setText(std::string(head));
			rest.remove_prefix(head.size());
			x = 0;
			line++;
		}
		x += label->size().width;
	}
	float x = 0; // width of the last line
	int line = 0;

private:
	Label &place(std::string_view words, const PromptSegment &run)
	{
		auto &label = on.addNew<Label>(std::string(words), TextStyle{.size = 22, .outline = 2});
		label.setAnchor({0, 1});
		label.setPosition(x, -LINE * line);
		label.setColor(run.colorId == PromptSegment::COLOR ? HIGHLIGHT : colorOnDarkBackground(Color::WHITE));
		return label;
	}

	Node &on;
	const float width;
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
	constexpr Vec2 ANCHORS[] = {{1, 0}, {0, 0}, {1, 1}, {0, 1}};
	constexpr const char *DASHES = "--------------------------";
	const std::string *fitting = the<UserPromptsCfg>().getImageName(heroLevel);
	const std::string name = fitting ? *fitting : PICTURE;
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
		piece->stretchTo({frame.width / 2 - RIM, frame.height / 2 - RIM});
		layout->node("nodeImage").add(piece);
	}
}

void PreloadUI::showTip(int heroLevel)
{
	const auto *runs = the<UserPromptsCfg>().get(heroLevel);
	if(!runs)
		return;
	Node &place = layout->node("nodeLabel");
	Tip tip(place.addNew<Node>(), layout->node("labelExample").size().width);
	for(auto &run : *runs)
		tip.add(run);
	if(tip.line > 0)
		return;
	auto &title = layout->node<Label>("ttfTitle"); // a single line is centred together with its title
	const float width = title.size().width, total = width + tip.x;
	title.setX(-total / 2);
	place.setX(width - total / 2);
}

void PreloadUI::setTotal(int steps)
{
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
	mProgressBar->setPercentage(100.f * mCurrent / mTotal);
}

float PreloadUI::getPercentage() const
{
	return mProgressBar->getPercentage();
}
