#include "battle/show/LifeBar.h"
#include "battle/fighter/Obj.h"
#include "engine/Gauge.h"

namespace {
struct LifeBar { // attached to fighters with a life bar
	std::weak_ptr<Gauge> bar;
};
}

// Fighters are mirrored when they turn. The bar must not be, so its scale is corrected every frame.
void attachLifeBar(Obj &fighter, Vec2 at, Size scale)
{
	the<Frames>().addSheet("ui/commonnew");
	auto &place = fighter.addNew<Node>();
	place.setPosition(at);
	const auto keepUpright = [&fighter, &place, scale](double) {
		place.setScale(fighter.isFlipx() ? -scale.width : scale.width, scale.height);
	};
	keepUpright(0);
	place.everyFrame(keepUpright);
	place.addNew<Sprite>("commonnew_lutiaodi.png");
	const auto bar = std::make_shared<Gauge>("commonnew_lutiao.png");
	place.add(bar);
	fighter.attachedData<LifeBar>().bar = bar;
	updateLifeBar(fighter);
}

void updateLifeBar(Obj &fighter)
{
	const auto bar = fighter.attachedData<LifeBar>().bar.lock();
	if(!bar || fighter.attr.hpLim <= 0)
		return;
	bar->setPercent(100 * fighter.attr.hp / fighter.attr.hpLim);
	bar->parent()->setVisible(fighter.attr.hp > 0); // hidden at death, since the bar wouldn't fall with the fighter
}
