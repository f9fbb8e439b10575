#include "battle/show/Marks.h"
#include "battle/fighter/Obj.h"
#include "battle/show/ArmCache.h"
#include "battle/show/SkillEffect.h"
#include "config/tables/ResCfg.h"
#include "core/Log.h"
#include <utility>

namespace {
// Rises and falls with the body.
class OverBody : public Node {
public:
	explicit OverBody(const Obj &body) : body(body) { enableUpdates(true); }

private:
	void update(double) override { setY(body.getCurrentFloatingHeight()); }
	const Obj &body;
};
}

void Marks::play(Obj &on, int resId, MarkLook look)
{
	if(const auto it = marks.find(resId); it != marks.end())
		return it->second->replay(look.movement);
	const auto mark = SkillEffect::create(resId, {.movement = look.movement});
	mark->setPosition(0, look.height);
	add(on, mark);
}

void Marks::add(Obj &on, std::shared_ptr<SkillEffect> mark, bool low)
{
	Node *&holder = low ? under : over;
	if(!holder) {
		const auto made = low ? std::make_shared<Node>() : std::make_shared<OverBody>(on);
		on.add(made, low ? -1 : 1);
		holder = made.get();
	}
	if(const auto last = std::exchange(marks[mark->mResId], mark))
		last->remove();
	holder->add(mark);
}

void Marks::hide(int resId)
{
	if(const auto it = marks.find(resId); it != marks.end()) {
		it->second->pauseAnimation();
		it->second->setVisible(false);
	}
}

void Marks::hideAll()
{
	for(auto &[resId, mark] : marks)
		hide(resId);
}

void Marks::clear()
{
	for(auto &[resId, mark] : std::exchange(marks, {})) {
		if(!the<ArmCache>().isInCache(mark->mRes.mPath)) {
			cclog("no reference, call unloadAnimate, resId %d", resId);
			mark->unloadAnimate();
		}
		mark->remove();
	}
}
