// Obj: position, direction and reach.
#include "battle/BattleAuthority.h"
#include "battle/fighter/Obj.h"
#include "battle/skill/SkillMove.h"
#include "config/tables/ResCfg.h"
#include "core/Random.h"
#include "scene/Scene.h"
#include "scene/actors/Mount.h"

void Obj::keepInArea()
{
	if(currentScene && !currentScene->playsStory && currentScene->areas.keepInside(*this))
		wasStoppedByEdge = true;
}

// Another player's hero may still be in the previous area, so the current one must not hold him yet.
void Obj::keepInArea(Vec2 previousPosition)
{
	const bool mate = currentScene && getType() == ObjType::eRole && authority().isBattleShared();
	const auto area = mate ? currentScene->areas.current : std::nullopt;
	if(!area || (area->x <= previousPosition.x && previousPosition.x <= area->right()))
		keepInArea();
}

void Obj::assignSubArea(const std::vector<Rect> &subAreas)
{
	if(subAreas.empty())
		return subArea.reset();
	const auto reaches = [&](const Rect &area) { return area.right() >= position().x; };
	const auto it = std::find_if(subAreas.begin(), subAreas.end(), reaches);
	subArea = it == subAreas.end() ? subAreas.back() : *it;
	if(position().x < subArea->x)
		setX(subArea->x);
}

// While riding, the mount's body has to be moved. It carries the rider's body.
void Obj::setCurrentFloatingHeight(double to)
{
	height = to;
	if(Armature *body = riding.mount() ? riding.mount()->getArmature() : getArmature())
		body->setY(to);
}

double Obj::getCurSpeed() const
{
	return riding.mount() ? riding.mount()->mSpeed : mSpeed;
}

bool Obj::isGraphFaceLeft() const
{
	const Obj &drawn = riding.mount() ? *riding.mount() : *this;
	return drawn.artFacesRight == isFlipx();
}

bool Obj::isFaceLeft() const
{
	using namespace ObjOrientation;
	return atkFacing ? *atkFacing == eLeft || *atkFacing == eLeftUp || *atkFacing == eLeftDown : isGraphFaceLeft();
}

void Obj::setFixOrient(std::optional<ObjOrientation::Value> facing)
{
	fixedFacing = facing;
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
	const Vec2 at = position();
	return {facesLeft ? at.x - relativeRect.right() : at.x + relativeRect.x, at.y + relativeRect.y, relativeRect.width,
			relativeRect.height};
}

Rect Obj::getActualAffectRect(const SkillMove &move, bool behind) const
{
	const bool shoots = move.bulletRect.width != 0 && move.bulletRect.height != 0;
	const bool left = isFaceLeft() != behind;
	return shoots ? relativeRectToMap(move.bulletRect, left != move.bulletsFlyBack)
				  : relativeRectToMap(move.atkRect, left);
}

float Obj::getBodyWidthHalf() const
{
	return 0.6f * mRes.mBoundingBoxX;
}

Vec2 Obj::getRandomDest(int rangeX, int rangeY) const
{
	constexpr int USUAL = 100, AT_LEAST = 25;
	auto &chance = the<GameRandom>();
	const auto off = [&](int range) {
		const float far = chance.fromOneTo(range > 0 ? range : USUAL) + AT_LEAST;
		return chance.fromOneTo(100) < 50 ? -far : far;
	};
	const float x = off(rangeX), y = off(rangeY);
	return position() + Vec2{x, y};
}

Obj *Obj::getNearestObj(const std::vector<Obj *> &candidates) const
{
	const auto nearer = [this](const Obj *one, const Obj *other) {
		return position().distance(one->position()) < position().distance(other->position());
	};
	const auto it = std::min_element(candidates.begin(), candidates.end(), nearer);
	return it == candidates.end() ? nullptr : *it;
}
