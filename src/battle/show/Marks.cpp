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
	if(const auto it = effects.find(resId); it != effects.end())
		return it->second->replay(look.movement);
	const auto mark = SkillEffect::create(resId, {.movement = look.movement});
	mark->setPosition(0, look.height);
	addEffect(fighter, mark);
}

void Marks::addEffect(Obj &fighter, std::shared_ptr<SkillEffect> effect, bool onGround)
{
	Node *&holder = onGround ? under : over;
	if(!holder) {
		const auto made = onGround ? std::make_shared<Node>() : std::make_shared<OverBody>(fighter);
		fighter.add(made, onGround ? -1 : 1);
		holder = made.get();
	}
	if(const auto last = std::exchange(effects[effect->mResId], effect))
		last->remove();
	holder->add(effect);
}

void Marks::hideEffect(int resId)
{
	if(const auto it = effects.find(resId); it != effects.end()) {
		it->second->pauseAnimation();
		it->second->setVisible(false);
	}
}

void Marks::hideAllEffects()
{
	for(auto &[resId, mark] : effects)
		hideEffect(resId);
}

void Marks::removeAndUnloadEffects()
{
	for(auto &[resId, mark] : std::exchange(effects, {})) {
		if(!the<ArmCache>().isInCache(mark->mRes.mPath)) {
			cclog("no reference, call unloadAnimate, resId %d", resId);
			mark->unloadAnimate();
		}
		mark->remove();
	}
}
