#include "features/story/StoryText.h"
#include "app/GameMgr.h"
#include "battle/show/RoleGraph.h"
#include "config/GameCfg.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Theatre.h"
#include <utility>

namespace {
constexpr const char *BLACK_IMAGE = "heidi.png";
constexpr Insets BLACK_IMAGE_BORDER{10, 10, 10, 10};
}

StoryText::StoryText(std::vector<std::string> textLines, double restSeconds, std::function<void()> onEnded)
	: lines(std::move(textLines)), restSeconds(restSeconds), onEnded(std::move(onEnded))
{
	the<Frames>().addSheet("ui/common");
	const Size screen = the<Theatre>().visibleSize();

	// The background is a button that is a little larger than the screen.
	constexpr float EXCESS = 50;
	const Size background{screen.width + EXCESS, screen.height + EXCESS};
	auto &button = addNew<MenuItem>();
	button.setSize(background);
	auto &blackPanel = button.addNew<Panel>(BLACK_IMAGE, background, BLACK_IMAGE_BORDER);
	blackPanel.setPosition(background.width / 2, background.height / 2);
	button.setPosition(screen.width / 2, screen.height / 2);
	button.setAnchor({0.5f, 0.5f});
	button.onTap = [this](int, MenuItem &) { onTapped(); };

	// A lamp is the only light while the lines appear. It stands left of them, since they are revealed from left to
	// right.
	constexpr int LAMP_FIGURE = 42000718;
	const auto lamp = RoleGraph::create(LAMP_FIGURE);
	lamp->setPosition(screen.width * 0.16f, screen.height * 0.1f);
	lamp->setScale(the<GameMgr>().getScaleFactor());
	add(lamp);

	linesNode = &addNew<Node>();
	revealLine(0);
	if(the<GameCfg>().sanity_mode())
		onTapped();
}

// The lines are spread evenly from top to bottom.
Label &StoryText::addLineLabel(size_t lineIndex, float fontSize)
{
	constexpr Rgb WARM_LIGHT{0xFF, 0xF3, 0xD2};
	const Size screen = the<Theatre>().visibleSize();
	const float shareFromTop = (lineIndex + 1.f) / (lines.size() + 1);
	auto &label = linesNode->addNew<Label>(lines[lineIndex], fontSize * the<GameMgr>().getScaleFactor());
	label.setColor(WARM_LIGHT);
	label.setAnchor({0.5f, 0.5f});
	label.setPosition(screen.width / 2, screen.height * (1 - shareFromTop));
	return label;
}

// A black panel covers the line and moves away to the right.
void StoryText::revealLine(size_t lineIndex)
{
	constexpr float FONT_SIZE = 32;
	constexpr double SECONDS_PER_BYTE = 0.1;
	if(lineIndex == lines.size())
		return closeTextAfter(restSeconds);

	const Label &label = addLineLabel(lineIndex, FONT_SIZE);
	auto &cover = linesNode->addNew<Panel>(BLACK_IMAGE, label.size(), BLACK_IMAGE_BORDER);
	cover.setPosition(label.position());
	const double seconds = lines[lineIndex].size() * SECONDS_PER_BYTE;
	cover.run(
		sequence(moveBy(seconds, {label.size().width, 0}), call([this, lineIndex] { revealLine(lineIndex + 1); })));
}

void StoryText::onTapped()
{
	constexpr float FONT_SIZE = 36;
	constexpr double REST_AFTER_TAP = 3; // seconds
	if(allShown)
		return closeText();
	allShown = true;
	linesNode->removeChildren();
	for(size_t index = 0; index < lines.size(); index++)
		addLineLabel(index, FONT_SIZE);
	closeTextAfter(REST_AFTER_TAP);
}

void StoryText::closeTextAfter(double seconds)
{
	stopActions();
	run(sequence(wait(seconds), call([this] { closeText(); })));
}

void StoryText::closeText()
{
	const auto callback = std::exchange(onEnded, nullptr); // this object may be gone after remove()
	remove();
	if(callback)
		callback();
}
