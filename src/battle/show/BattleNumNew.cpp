/*
 * Builds a number from one sprite for each digit and lets it fly along a movement of its figure.
 * create() hides the number and starts the load, while the digits hang on a node that exists from
 * construction, so setBattleNumber() needn't wait for the figure. The flight needs both start()
 * and the end of the load, in either order: whichever comes second calls realStart(). The end of
 * the movement then leads to the removal.
 */
#include "battle/show/BattleNumNew.h"
#include "config/tables/ResCfg.h"
#include "core/Random.h"
#include "engine/Action.h"
#include "engine/Sprite.h"

namespace {
constexpr Size SAME_PLACE{40, 20}; // numbers that are closer than this count as being at one place
}

std::shared_ptr<BattleNumNew> BattleNumNew::create(int resId, bool attackerFacesLeft)
{
	const auto number = std::make_shared<BattleNumNew>(resId, attackerFacesLeft);
	const ResRow *digitSheet = the<ResCfg>().get(number->mRes.mAttackLightID);
	if(digitSheet && !digitSheet->mPlist.empty())
		the<Frames>().addSheet(digitSheet->mPlist);
	number->setVisible(false);
	number->loadAnimate();
	return number;
}

BattleNumNew::BattleNumNew(int resId, bool attackerFacesLeft) : Graph(resId), mSrcFaceLeft(attackerFacesLeft)
{
	digits->passOpacityToChildren(true);
}

void BattleNumNew::setBattleNumber(int64_t number, const std::string &color, bool withSign)
{
	digits->removeChildren();
	// Zero leaves the node without sprites, after the digits of an earlier call are gone.
	if(!number)
		return;

	std::vector<std::string> symbols;
	if(withSign)
		symbols.push_back(number < 0 ? "dec" : "inc");
	// The minus never becomes a symbol here; only the "dec" picture can show it.
	for(char digit : std::to_string(std::abs(number)))
		symbols.emplace_back(1, digit);

	constexpr float OVERLAP = 6;
	float x = 0;
	for(auto &symbol : symbols) {
		auto &sprite = digits->addNew<Sprite>(color + "/" + color + "_" + symbol + ".png");
		sprite.setAnchor({0, 0});
		sprite.setX(x);
		x += sprite.size().width - OVERLAP;
	}

	// The last digit has no neighbour that covers it, so its overlap is added back. Three digits
	// of width 30 start at 0, 24 and 48; x ends at 72, the total is 78, and each moves left by 39.
	const float totalWidth = x + OVERLAP;
	for(Node *sprite : digits->children())
		sprite->setX(sprite->position().x - totalWidth / 2);
}

void BattleNumNew::start()
{
	mStarted = true;
	if(isResLoaded())
		realStart();
}

void BattleNumNew::initAfterResLoaded()
{
	// Without a figure or its bone "NumPos", the digits hang directly on this node.
	if(!getArmature() || !getArmature()->attachNode("NumPos", digits))
		add(digits);
	if(mStarted)
		realStart();
}

void BattleNumNew::realStart()
{
	const char direction = mSrcFaceLeft ? 'L' : 'R'; // first letter of the movements that fly in this direction
	std::vector<std::string> paths;
	if(getArmature())
		for(auto &movement : getArmature()->movementNames())
			if(movement.starts_with(direction))
				paths.push_back(movement);

	setVisible(true);
	if(paths.empty())
		return runDefaultAnimation();
	const auto freePaths = unusedFlightPaths(paths);
	runAnimation(freePaths[the<ShowRandom>().fromOneTo(freePaths.size()) - 1]);
}

// Numbers that start at one place take different paths, so that each can be read. Returns all paths if none is free.
std::vector<std::string> BattleNumNew::unusedFlightPaths(const std::vector<std::string> &paths) const
{
	if(!parent())
		return paths;
	std::vector<std::string> freePaths = paths;
	for(Node *node : parent()->children()) {
		const auto *number = dynamic_cast<BattleNumNew *>(node);
		// A hidden number hasn't chosen its path yet, so it blocks none.
		if(!number || number == this || !number->visible())
			continue;
		const Vec2 distance = number->position() - position();
		if(std::abs(distance.x) < SAME_PLACE.width && std::abs(distance.y) < SAME_PLACE.height)
			std::erase(freePaths, number->currentAnimation());
	}
	return freePaths.empty() ? paths : freePaths;
}

void BattleNumNew::animationHandler(const std::string &)
{
	constexpr double SECONDS_AFTER_FLIGHT = 0.1;
	run(sequence(wait(SECONDS_AFTER_FLIGHT), removeSelf()));
}
