#include "features/story/StoryText.h"
#include "battle/show/RoleGraph.h"
#include "config/GameCfg.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Theatre.h"
#include <utility>

namespace {
constexpr float SIZE = 32, LARGE = 36, OVER_EDGE = 50;
constexpr double EACH_BYTE = 0.1, AFTER_TAP = 3; // seconds
constexpr const char *BLACK = "heidi.png";
constexpr Insets BORDER{10, 10, 10, 10};
constexpr Rgb GLOW{0xFF, 0xF3, 0xD2};
constexpr int LAMP = 42000718; // figure of a lamp, the only light while the lines appear
// The lamp's position as a fraction of the screen. It stands left of the lines, which are revealed from left to right.
constexpr Vec2 LAMP_PLACE{0.16f, 0.1f};
}

StoryText::StoryText(std::vector<std::string> itsLines, double rest, std::function<void()> over)
	: lines(std::move(itsLines)), rest(rest), over(std::move(over))
{
	the<Frames>().addSheet("ui/common");
	const Size screen = the<Theatre>().visibleSize(), ground{screen.width + OVER_EDGE, screen.height + OVER_EDGE};
	auto &button = addNew<MenuItem>();
	button.setSize(ground);
	button.addNew<Panel>(BLACK, ground, BORDER).setPosition(ground.width / 2, ground.height / 2);
	button.setPosition(screen.width / 2, screen.height / 2);
	button.setAnchor({0.5f, 0.5f});
	button.onTap = [this](int, MenuItem &) { tapped(); };
	const auto lamp = RoleGraph::create(LAMP);
	lamp->setPosition(screen.width * LAMP_PLACE.x, screen.height * LAMP_PLACE.y);
	add(lamp);
	words = &addNew<Node>();
	uncover(0);
	if(the<GameCfg>().sanity_mode())
		tapped();
}

// The lines are spread evenly from top to bottom.
Label &StoryText::write(size_t line, float size)
{
	const Size screen = the<Theatre>().visibleSize();
	auto &label = words->addNew<Label>(lines[line], size);
	label.setColor(GLOW);
	label.setAnchor({0.5f, 0.5f});
	label.setPosition(screen.width / 2, screen.height * (1 - (line + 1.f) / (lines.size() + 1)));
	return label;
}

void StoryText::uncover(size_t line)
{
	if(line == lines.size())
		return endIn(rest);
	const Label &label = write(line, SIZE);
	auto &mask = words->addNew<Panel>(BLACK, label.size(), BORDER);
	mask.setPosition(label.position());
	mask.run(sequence(moveBy(lines[line].size() * EACH_BYTE, {label.size().width, 0}),
					  call([this, line] { uncover(line + 1); })));
}

void StoryText::tapped()
{
	if(std::exchange(allShown, true))
		return end();
	words->removeChildren();
	for(size_t line = 0; line < lines.size(); line++)
		write(line, LARGE);
	endIn(AFTER_TAP);
}

void StoryText::endIn(double seconds)
{
	stopActions();
	run(sequence(wait(seconds), call([this] { end(); })));
}

void StoryText::end()
{
	const auto then = std::exchange(over, nullptr);
	remove();
	if(then)
		then();
}
