#include "battle/show/BattleNumNew.h"
#include "config/tables/ResCfg.h"
#include "core/Random.h"
#include "engine/Action.h"
#include "engine/Sprite.h"

namespace {
constexpr float OVERLAP = 6;
constexpr Size ONE_PLACE{40, 20}; // numbers that are closer than this count as being at one place
constexpr double STAYS = 0.1; // seconds that a number stays after its movement
constexpr const char *PLACE = "NumPos";
}

std::shared_ptr<BattleNumNew> BattleNumNew::create(int resId, bool attackerFacesLeft)
{
	const auto made = std::make_shared<BattleNumNew>(resId, attackerFacesLeft);
	if(const ResRow *sheet = the<ResCfg>().get(made->mRes.mAttackLightID); sheet && !sheet->mPlist.empty())
		the<Frames>().addSheet(sheet->mPlist);
	made->setVisible(false);
	made->loadAnimate();
	return made;
}

BattleNumNew::BattleNumNew(int resId, bool attackerFacesLeft) : Graph(resId), mSrcFaceLeft(attackerFacesLeft)
{
	digits->passOpacityToChildren(true);
}

void BattleNumNew::setBattleNumber(int64_t number, const std::string &color, bool withSign)
{
	digits->removeChildren();
	if(!number)
		return;
	const std::string prefix = color + "/" + color + "_";
	std::vector<std::string> names;
	if(withSign)
		names.push_back(number < 0 ? "dec" : "inc");
	for(char digit : std::to_string(std::abs(number)))
		names.emplace_back(1, digit);
	float x = 0;
	for(auto &name : names) {
		auto &sprite = digits->addNew<Sprite>(prefix + name + ".png");
		sprite.setAnchor({0, 0});
		sprite.setX(x);
		x += sprite.size().width - OVERLAP;
	}
	for(Node *sprite : digits->children())
		sprite->setX(sprite->position().x - (x + OVERLAP) / 2);
}

void BattleNumNew::start()
{
	mStarted = true;
	if(isResLoaded())
		realStart();
}

void BattleNumNew::initAfterResLoaded()
{
	if(!getArmature() || !getArmature()->attachNode(PLACE, digits))
		add(digits);
	if(mStarted)
		realStart();
}

void BattleNumNew::realStart()
{
	std::vector<std::string> ways;
	for(auto &name : getArmature() ? getArmature()->movementNames() : std::vector<std::string>())
		if(name.starts_with(mSrcFaceLeft ? 'L' : 'R'))
			ways.push_back(name);
	setVisible(true);
	if(ways.empty())
		return runDefaultAnimation();
	const auto free = unusedFlightPaths(ways);
	runAnimation(free[the<ShowRandom>().fromOneTo(free.size()) - 1]);
}

// Numbers that start at one place take different paths, so that each can be read. Returns all paths if none is free.
std::vector<std::string> BattleNumNew::unusedFlightPaths(const std::vector<std::string> &paths) const
{
	std::vector<std::string> free = paths;
	for(Node *it : parent() ? parent()->children() : std::vector<Node *>()) {
		const auto *other = dynamic_cast<BattleNumNew *>(it);
		const Vec2 apart = it->position() - position();
		if(other && other != this && other->visible() && std::abs(apart.x) < ONE_PLACE.width &&
		   std::abs(apart.y) < ONE_PLACE.height)
			std::erase(free, other->currentAnimation());
	}
	return free.empty() ? paths : free;
}

void BattleNumNew::animationHandler(const std::string &)
{
	run(sequence(wait(STAYS), removeSelf()));
}
