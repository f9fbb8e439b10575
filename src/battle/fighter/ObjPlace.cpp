// Obj: position, direction and reach.
#include "battle/BattleAuthority.h"
#include "battle/fighter/Obj.h"
#include "battle/skill/SkillMove.h"
#include "config/tables/ResCfg.h"
#include "core/Random.h"
#include "scene/Scene.h"
#include "scene/actors/Mount.h"

// Tells where an object is, which way it faces and what its attacks reach, and holds it inside its
// area unless the scene plays a story. While the object rides, its speed, its visible direction
// and the rectangle where it can be hit are those of the mount. `getActualAffectRect` combines
// these parts: `isFaceLeft` gives the direction, in which `atkFacing` takes precedence over the
// body, and `relativeRectToMap` mirrors the rectangle accordingly.
void Obj::keepInArea()
{
	if(currentScene && !currentScene->playsStory && currentScene->areas.keepInside(*this))
		wasStoppedByEdge = true;
}

// Another player's hero may still be in the previous area, so the current one must not hold him yet.
void Obj::keepInArea(Vec2 previousPosition)
{
	const bool isHeroOfOtherPlayer = currentScene && getType() == ObjType::eRole && authority().isBattleShared();
	if(isHeroOfOtherPlayer && currentScene->areas.current) {
		const Rect &area = *currentScene->areas.current;
		// Tests the position before the move. In an area from 1000 to 2000, a step from 990 to
		// 1010 isn't held yet, but the next one is.
		const bool hasEntered = area.x <= previousPosition.x && previousPosition.x <= area.right();
		if(!hasEntered)
			return;
	}
	keepInArea();
}

void Obj::assignSubArea(const std::vector<Rect> &subAreas)
{
	if(subAreas.empty())
		return subArea.reset();

	// Fallback for a position to the right of all sub-areas.
	subArea = subAreas.back();
	for(auto &area : subAreas)
		if(area.right() >= position().x) {
			// The first one that doesn't end before the object. With 0 to 100 and 200 to 300, an
			// object at 150 gets the second and is moved to 200 below.
			subArea = area;
			break;
		}
	if(position().x < subArea->x)
		setX(subArea->x);
}

// While riding, the mount's body has to be moved. It carries the rider's body.
void Obj::setCurrentFloatingHeight(double to)
{
	height = to;
	Armature *body = riding.mount() ? riding.mount()->getArmature() : getArmature();
	if(body)
		body->setY(to);
}

double Obj::getCurSpeed() const
{
	return riding.mount() ? riding.mount()->mSpeed : mSpeed;
}

bool Obj::isGraphFaceLeft() const
{
	const Obj &visibleBody = riding.mount() ? *riding.mount() : *this;
	// Art drawn facing right looks left when flipped, and art drawn facing left does so when not
	// flipped.
	return visibleBody.artFacesRight == isFlipx();
}

bool Obj::isFaceLeft() const
{
	using namespace ObjOrientation;
	if(!atkFacing)
		return isGraphFaceLeft();
	return *atkFacing == eLeft || *atkFacing == eLeftUp || *atkFacing == eLeftDown;
}

void Obj::setFixOrient(std::optional<ObjOrientation::Value> facing)
{
	fixedFacing = facing;
	// Without a direction, the object is released but keeps facing as it does now.
	if(facing)
		setOrient(*facing);
}

Rect Obj::calcBeAtkRect() const
{
	const Rect &body = riding.mount() ? riding.mount()->beAtkRect : beAtkRect;
	return {position().x + body.x, position().y + body.y, body.width, body.height};
}

Rect Obj::relativeRectToMap(const Rect &relativeRect, bool facesLeft) const
{
	// At x = 500, a rectangle from 10 to 110 covers 510 to 610 facing right, and 390 to 490 facing
	// left.
	const float x = facesLeft ? position().x - relativeRect.right() : position().x + relativeRect.x;
	return {x, position().y + relativeRect.y, relativeRect.width, relativeRect.height};
}

Rect Obj::getActualAffectRect(const SkillMove &move, bool behind) const
{
	const bool facesLeft = isFaceLeft() != behind;
	const bool hasBullets = move.bulletRect.width != 0 && move.bulletRect.height != 0;
	// Bullets that fly back reverse the side once more, so together with `behind` they reach the
	// front again.
	if(hasBullets)
		return relativeRectToMap(move.bulletRect, facesLeft != move.bulletsFlyBack);
	return relativeRectToMap(move.atkRect, facesLeft);
}

float Obj::getBodyWidthHalf() const
{
	return 0.6f * mRes.mBoundingBoxX;
}

Vec2 Obj::getRandomDest(int rangeX, int rangeY) const
{
	constexpr int DEFAULT_RANGE = 100, MIN_DISTANCE = 25;
	auto &random = the<GameRandom>();
	const auto drawOffset = [&](int range) {
		// The minimum is added on both axes, so the result can't be the object's own position. A
		// range of 0 or less means 100.
		const float distance = random.fromOneTo(range > 0 ? range : DEFAULT_RANGE) + MIN_DISTANCE;
		return random.fromOneTo(100) < 50 ? -distance : distance;
	};
	// The order and number of these draws affect the outcome of a fight, since they use
	// GameRandom.
	const float x = drawOffset(rangeX), y = drawOffset(rangeY);
	return position() + Vec2{x, y};
}

Obj *Obj::getNearestObj(const std::vector<Obj *> &candidates) const
{
	const auto isNearer = [this](const Obj *a, const Obj *b) {
		return position().distance(a->position()) < position().distance(b->position());
	};
	// At equal distance the earlier candidate wins, so the order of the list matters.
	const auto nearest = std::min_element(candidates.begin(), candidates.end(), isNearer);
	return nearest == candidates.end() ? nullptr : *nearest;
}
