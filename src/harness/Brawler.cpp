#include "harness/Brawler.h"
#include "battle/fighter/Obj.h"
#include "core/Random.h"
#include "scene/Scene.h"
#include <algorithm>
#include <utility>

Brawler::Brawler(Obj &self, std::vector<const SkillMoveLevelRow *> moves) : Brain(self, 0.3), moves(std::move(moves))
{
	start();
}

void Brawler::think()
{
	const Obj *target = findNearestEnemy();
	if(!target)
		return;
	const Vec2 to = target->position();
	self.setOrient(to.x < self.position().x ? ObjOrientation::eLeft : ObjOrientation::eRight);
	const auto next = std::make_shared<SkillMove>(*moves[the<GameRandom>().fromOneTo(moves.size()) - 1]);
	const Rect &reach = next->bulletRect.width > 0 ? next->bulletRect : next->atkRect;
	const bool reaches = self.relativeRectToMap(reach, self.isFaceLeft()).intersects(target->calcBeAtkRect());
	if(reaches && !self.attackLock.isRunning() && self.launchSkillMove(next))
		return;
	if(!self.moveLock.isRunning())
		self.walkTo(to + Vec2{self.isFaceLeft() ? 80.f : -80.f, float(the<GameRandom>().fromOneTo(21) - 11)});
}

const Obj *Brawler::findNearestEnemy() const
{
	const auto enemies = self.scene()->enemiesOf(self);
	const auto nearer = [&](const Obj *one, const Obj *other) {
		return self.position().distance(one->position()) < self.position().distance(other->position());
	};
	const auto nearest = std::min_element(enemies.begin(), enemies.end(), nearer);
	return nearest == enemies.end() ? nullptr : *nearest;
}
