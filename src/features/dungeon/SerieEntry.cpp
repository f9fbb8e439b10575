/*
 * Draws one serie on a map page: a dotted path from the previous serie, a button, and labels with
 * the name and star count. The constructor adds all of these to the page, and the object keeps
 * plain pointers to them, so it must not be used after the page has dropped them. hide() and
 * reveal() belong together: the first makes the parts transparent, the second fades them in along
 * the path. Depths keep the button above the dots, the labels above the button and the arrow on
 * top.
 */
#include "features/dungeon/SerieEntry.h"
#include "config/tables/BarrierSeriesCfg.h"
#include "core/Enums.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "features/dungeon/Campaign.h"
#include "features/dungeon/DungeonWidgets.h"
#include "ui/widgets/Palette.h"

namespace {
Vec2 getMapPosition(const BarrierSeriesRow &serie)
{
	return {float(serie.entry_x), float(serie.entry_y)};
}
}

std::vector<Vec2> getPathDots(Vec2 from, Vec2 to, int pathNumber)
{
	constexpr float DOT_DISTANCE = 20;
	constexpr float FIRST_BEND = 20; // how far the path moves aside at first; at its end, it moves back as far
	const Vec2 distance = to - from;
	const bool isHorizontal = std::abs(distance.x) > std::abs(distance.y);
	// Kept as a fraction, so the dots stay evenly spaced when the distance isn't a multiple of 20.
	// Below 20 there are no dots, and since the loop doesn't run, nothing is divided by zero.
	const float dotCount = std::abs(isHorizontal ? distance.x : distance.y) / DOT_DISTANCE;
	// Paths with even and odd numbers bend to opposite sides.
	const bool bendsUpOrRight = pathNumber % 2 == 0;

	std::vector<Vec2> dots;
	// The bend shrinks evenly from 20 towards -20, which makes an arc. For a path from (0, 0) to
	// (100, 0) with an even number, there are 5 dots, the bend drops by 8 each time, and the dots
	// lie 0, 12, 16, 12 and 0 aside.
	float bend = FIRST_BEND, aside = 0;
	for(int number = 1; number <= int(dotCount); number++) {
		const Vec2 offset = isHorizontal ? Vec2{0, aside} : Vec2{aside, 0};
		dots.push_back(from + distance * (number / dotCount) + offset);
		bend -= 2 * FIRST_BEND / dotCount;
		aside += bendsUpOrRight ? bend : -bend;
	}
	return dots;
}

SerieEntry::SerieEntry(Node &page, const BarrierSeriesRow &serie, const BarrierSeriesRow *previous, int number)
	: page(page), serie(serie)
{
	// The first serie has no predecessor and therefore no path.
	if(previous)
		addPath(*previous, number);
	addButton();
	addLabels();
}

void SerieEntry::addPath(const BarrierSeriesRow &previous, int number)
{
	for(Vec2 dotPosition : getPathDots(getMapPosition(previous), getMapPosition(serie), number)) {
		auto &dot = page.addNew<Sprite>("jinrufuben_baidian.png");
		dot.setPosition(dotPosition);
		dots.push_back(&dot);
	}
}

void SerieEntry::addButton()
{
	const std::string frame = serie.entry_img + ".png";
	// Falls back to a common picture if the serie's own frame doesn't exist.
	button = &page.addNew<MenuItem>(the<Frames>().find(frame) ? frame : "jinrufuben_zhongcheng.png");
	button->name = "serie" + std::to_string(serie.id);
	button->setPosition(getMapPosition(serie));
	button->setDepth(1);
}

void SerieEntry::addLabels()
{
	constexpr Vec2 NAME_POSITION{0, -58};
	constexpr float PLATE_MARGINS = 36, PLATE_HEIGHT = 34;
	labels = &page.addNew<Node>();
	labels->setPosition(getMapPosition(serie));
	labels->setDepth(2);

	// The name is created first because its width sets the plate's: 80 gives 80 + 36 = 116. It is
	// added after the plate so that it is drawn over it.
	const auto name = std::make_shared<Label>(serie.name, TextStyle{.size = 20});
	const Size plateSize{name->size().width + PLATE_MARGINS, PLATE_HEIGHT};
	auto &namePlate = labels->addNew<Panel>("common_plate_full.png", plateSize);
	namePlate.setPosition(NAME_POSITION);
	name->setPosition(NAME_POSITION);
	labels->add(name);
	addStarCount();
}

void SerieEntry::addStarCount()
{
	constexpr float GLOW_SCALE = 0.75f;
	const auto &campaign = the<Campaign>();
	auto &star = labels->addNew<Sprite>("common_xingxingliang.png");
	star.setPosition(44, 42);
	const std::string gainedStars = std::to_string(campaign.get_serie_star_num(serie.id));
	// A serie of 4 barriers with 7 gained stars shows "7/12".
	const std::string allStars = std::to_string(STARS_PER_BARRIER * serie.barrier_list.size());
	auto &starCount = labels->addNew<Label>(gainedStars + "/" + allStars, TextStyle{.size = 20, .outline = 2});
	starCount.setColor(colorOnDarkBackground(Color::GREEN));
	starCount.setAnchor({0, 0.5f});
	starCount.setPosition(62, 42);

	// Claimable means that the whole serie has the first grade and the reward hasn't been taken.
	// Otherwise glowingStar stays unset and removeRewardGlow() does nothing.
	const bool isRewardClaimable = campaign.is_serie_firstgrade(serie.id) && !campaign.is_serie_reward_token(serie.id);
	if(isRewardClaimable) {
		addBoxGlow(star, GLOW_SCALE);
		glowingStar = &star;
	}
}

void SerieEntry::removeRewardGlow()
{
	if(glowingStar)
		removeBoxGlow(*glowingStar);
}

void SerieEntry::addArrow()
{
	constexpr double MOVE_SECONDS = 0.5;
	// The parent fixes the place at the button while the arrow moves inside it. Equal steps up and
	// down bring it back each time, so it doesn't drift.
	auto &arrowParent = page.addNew<Node>();
	arrowParent.setPosition(button->position());
	arrowParent.setDepth(3);
	auto &arrow = arrowParent.addNew<Sprite>("jinrufuben_jianto.png");
	arrow.setPosition(0, 88);
	arrow.run(forever(sequence(moveBy(MOVE_SECONDS, {0, 20}), moveBy(MOVE_SECONDS, {0, -20}))));
}

void SerieEntry::hide()
{
	// A copy, so that the button and labels don't end up among the dots that reveal() shows one by
	// one.
	std::vector<Node *> parts = dots;
	parts.insert(parts.end(), {button, labels});
	for(Node *part : parts) {
		// The labels node draws nothing itself; its children vanish only if they take over its
		// opacity.
		part->passOpacityToChildren(true);
		part->setOpacity(0);
	}
}

// Each dot starts when the one before it has faded in, then the button and labels appear together.
// Returns the length of the whole animation in seconds: 5 dots take 1.0, plus 0.2 for the button,
// so 1.2.
double SerieEntry::reveal()
{
	constexpr double FADE_SECONDS = 0.2;
	double delay = 0;
	for(Node *dot : dots) {
		dot->run(sequence(wait(delay), fadeIn(FADE_SECONDS)));
		delay += FADE_SECONDS;
	}
	button->run(sequence(wait(delay), fadeIn(FADE_SECONDS)));
	labels->run(sequence(wait(delay), fadeIn(FADE_SECONDS)));
	return delay + FADE_SECONDS;
}
