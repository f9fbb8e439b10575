/*
 * Each think() turns the fighter towards the nearest enemy and draws a random move, which it
 * launches if the target is within that move's reach. When no attack starts, the fighter walks to
 * a spot beside the target instead, so approaching is the fallback for attacking. Without an
 * enemy, nothing happens.
 */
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
	constexpr float DISTANCE = 80; // between the fighter's destination and the target
	constexpr int MAX_HEIGHT_DIFFERENCE = 10;
	const Obj *target = findNearestEnemy();
	if(!target)
		return;
	const Vec2 targetPosition = target->position();
	self.setOrient(targetPosition.x < self.position().x ? ObjOrientation::eLeft : ObjOrientation::eRight);

	// The list of moves must not be empty, since the draw from 1 to its size becomes the index.
	const auto move = std::make_shared<SkillMove>(*moves[the<GameRandom>().fromOneTo(moves.size()) - 1]);
	const Rect &reach = move->bulletRect.width > 0 ? move->bulletRect : move->atkRect;
	const bool isInReach = self.relativeRectToMap(reach, self.isFaceLeft()).intersects(target->calcBeAtkRect());
	if(isInReach && !self.attackLock.isRunning() && self.launchSkillMove(move))
		return;

	if(self.moveLock.isRunning())
		return;
	const float xOffset = self.isFaceLeft() ? DISTANCE : -DISTANCE;
	// A draw from 1 to 21 minus 11 gives -10 to 10.
	const int yOffset = the<GameRandom>().fromOneTo(2 * MAX_HEIGHT_DIFFERENCE + 1) - MAX_HEIGHT_DIFFERENCE - 1;
	self.walkTo(targetPosition + Vec2{xOffset, float(yOffset)});
}

const Obj *Brawler::findNearestEnemy() const
{
	const auto enemies = self.scene()->enemiesOf(self);
	const auto isNearer = [&](const Obj *first, const Obj *second) {
		return self.position().distance(first->position()) < self.position().distance(second->position());
	};
	const auto nearest = std::min_element(enemies.begin(), enemies.end(), isNearer);
	return nearest == enemies.end() ? nullptr : *nearest;
}
