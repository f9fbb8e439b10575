#include "features/story/StoryText.h"
#include "battle/show/RoleGraph.h"
#include "config/GameCfg.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Theatre.h"
#include <utility>

namespace {
constexpr float SIZE = 32, LARGE = 36, OVER_EDGE = 50;
// EACH_BYTE: seconds to reveal a byte of text. AFTER_TAP: seconds that the whole text stays after the first tap.
constexpr double EACH_BYTE = 0.1, AFTER_TAP = 3;
constexpr const char *BLACK = "heidi.png";
constexpr Insets BORDER{10, 10, 10, 10};
constexpr Rgb GLOW{0xFF, 0xF3, 0xD2};
constexpr int LAMP = 42000718; // figure of a lamp, the only light while the lines appear
// The lamp's position as a fraction of the screen. It stands left of the lines, which are revealed from left to right.
constexpr Vec2 LAMP_PLACE{0.16f, 0.1f};
}

StoryText::StoryText(std::vector<std::string> itsLines, double restSeconds, std::function<void()> onEnded)
	: lines(std::move(itsLines)), restSeconds(restSeconds), onEnded(std::move(onEnded))
{
	the<Frames>().addSheet("ui/common");
	const Size screen = the<Theatre>().visibleSize(), ground{screen.width + OVER_EDGE, screen.height + OVER_EDGE};
	auto &button = addNew<MenuItem>();
	button.setSize(ground);
	button.addNew<Panel>(BLACK, ground, BORDER).setPosition(ground.width / 2, ground.height / 2);
	button.setPosition(screen.width / 2, screen.height / 2);
	button.setAnchor({0.5f, 0.5f});
	button.onTap = [this](int, MenuItem &) { onTapped(); };
	const auto lamp = RoleGraph::create(LAMP);
	lamp->setPosition(screen.width * LAMP_PLACE.x, screen.height * LAMP_PLACE.y);
	add(lamp);
	linesNode = &addNew<Node>();
	revealLine(0);
	if(the<GameCfg>().sanity_mode())
		onTapped();
}

// The lines are spread evenly from top to bottom.
Label &StoryText::addLineLabel(size_t lineIndex, float fontSize)
{
	const Size screen = the<Theatre>().visibleSize();
	auto &label = linesNode->addNew<Label>(lines[lineIndex], fontSize);
	label.setColor(GLOW);
	label.setAnchor({0.5f, 0.5f});
	label.setPosition(screen.width / 2, screen.height * (1 - (lineIndex + 1.f) / (lines.size() + 1)));
	return label;
}

void StoryText::revealLine(size_t lineIndex)
{
	if(lineIndex == lines.size())
		return closeTextAfter(restSeconds);
	const Label &label = addLineLabel(lineIndex, SIZE);
	auto &mask = linesNode->addNew<Panel>(BLACK, label.size(), BORDER);
	mask.setPosition(label.position());
	mask.run(sequence(moveBy(lines[lineIndex].size() * EACH_BYTE, {label.size().width, 0}),
					  call([this, lineIndex] { revealLine(lineIndex + 1); })));
}

void StoryText::onTapped()
{
	if(std::exchange(allShown, true))
		return closeText();
	linesNode->removeChildren();
	for(size_t line = 0; line < lines.size(); line++)
		addLineLabel(line, LARGE);
	closeTextAfter(AFTER_TAP);
}

void StoryText::closeTextAfter(double seconds)
{
	stopActions();
	run(sequence(wait(seconds), call([this] { closeText(); })));
}

void StoryText::closeText()
{
	const auto then = std::exchange(onEnded, nullptr);
	remove();
	if(then)
		then();
}
