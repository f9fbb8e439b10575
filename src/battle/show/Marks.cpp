/*
 * Keeps one effect per resource id and puts it into one of two holder nodes, which are created on
 * first use as children of the fighter. Hidden effects stay in the map, so playing the same id
 * again replays them instead of creating new ones. Only replacing or removing an effect takes its
 * node away.
 */
#include "battle/show/Marks.h"
#include "battle/fighter/Obj.h"
#include "battle/show/ArmCache.h"
#include "battle/show/SkillEffect.h"
#include "config/tables/ResCfg.h"
#include "core/Log.h"
#include <utility>

namespace {
// Holds effects at the height of the body while the fighter is in the air.
class OverBody : public Node {
public:
	explicit OverBody(const Obj &body) : body(body) { enableUpdates(true); }

private:
	void update(double) override { setY(body.getCurrentFloatingHeight()); }
	const Obj &body;
};
}

void Marks::playEffect(Obj &fighter, int resId, MarkLook look)
{
	const auto existing = effects.find(resId);
	if(existing != effects.end())
		return existing->second->replay(look.movement);
	const auto effect = SkillEffect::create(resId, {.movement = look.movement});
	effect->setPosition(0, look.height);
	addEffect(fighter, effect);
}

void Marks::addEffect(Obj &fighter, std::shared_ptr<SkillEffect> effect, bool onGround)
{
	// A reference to the member, so that the assignment below stores the new holder for later
	// calls.
	Node *&holder = onGround ? under : over;
	if(!holder) {
		const auto newHolder = onGround ? std::make_shared<Node>() : std::make_shared<OverBody>(fighter);
		fighter.add(newHolder, onGround ? -1 : 1);
		holder = newHolder.get();
	}
	// For a new id, the map first creates an empty entry, so `oldEffect` is null and nothing is
	// removed.
	if(const auto oldEffect = std::exchange(effects[effect->mResId], effect))
		oldEffect->remove();
	holder->add(effect);
}

void Marks::hideEffect(int resId)
{
	const auto effect = effects.find(resId);
	if(effect == effects.end())
		return;
	effect->second->pauseAnimation();
	effect->second->setVisible(false);
}

void Marks::hideAllEffects()
{
	// `hideEffect` looks up the id but doesn't change the map, so this loop over it stays valid.
	for(auto &[resId, effect] : effects)
		hideEffect(resId);
}

void Marks::removeAndUnloadEffects()
{
	for(auto &[resId, effect] : std::exchange(effects, {})) {
		if(!the<ArmCache>().isInCache(effect->mRes.mPath)) {
			cclog("no reference, call unloadAnimate, resId %d", resId);
			effect->unloadAnimate();
		}
		effect->remove();
	}
}
