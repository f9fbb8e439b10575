#include "battle/show/Marks.h"
#include "battle/fighter/Obj.h"
#include "battle/show/SkillEffect.h"

namespace {
// Rises and falls with the body.
class OverBody : public Node {
public:
	explicit OverBody(const Obj &body) : body(body) { animates(true); }

private:
	void update(double) override { setY(body.getCurrentFloatingHeight()); }
	const Obj &body;
};
}

void Marks::play(Obj &on, int resId, int movement)
{
	auto &mark = marks[resId];
	if(mark)
		return mark->replay(movement);
	mark = SkillEffect::create(resId, {.movement = movement});
	on.make<OverBody>(on).add(mark);
}

void Marks::hide(int resId)
{
	if(const auto it = marks.find(resId); it != marks.end())
		it->second->setVisible(false);
}
