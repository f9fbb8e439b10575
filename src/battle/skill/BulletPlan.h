#pragma once
#include "battle/fighter/Attack.h"
#include "config/tables/SkillCfg.h"
#include "core/Enums.h"
#include "engine/Geometry.h"
#include <optional>

// A bullet as the effects of a move describe it. The move and the flying bullet share it, so cancelling works for both.
struct BulletPlan {
	// In the skill table, one effect begins a bullet, others describe it, and the last one launches it.
	explicit BulletPlan(const SkillEffectRow &begin);
	void addEffect(const SkillEffectRow &effect);
	void setLaunch(const SkillEffectRow &launch);
	void holdBack(const SkillEffectRow &launch); // until the tapping game launches the bullet

	BulletType::Value type;
	bool isDropped() const { return type == BulletType::DropBullet || type == BulletType::DropTargetBullet; }
	double length; // length of the flight; a dropped bullet lands at a random distance up to this
	Rect box; // the hit box, relative to the bullet
	Vec2 offset, speed, accel; // x points forward, y up
	FloatRange floats;
	// Empty while the tapping game holds the bullet back. A bullet without a launch effect starts with the move.
	std::optional<double> launchTime = 0;
	bool fliesBack = false; // opposite to the shooter's direction
	int throwAction = 0, explodeAction = 0;
	TargetFilters filters;
	std::vector<const SkillEffectRow *> effects; // effects on each target that is hit
	Rect atkRect; // area of the first attack among `effects`
	Rect getReach() const; // the area in which the bullet may hit, relative to the shooter; x points forward
	bool cancelled = false;
};

Rect effectRangeToRect(const SkillEffectRow &effect);
// Sets `rect` to the area of the effect if this is the first attack.
void keepFirstAttackRect(Rect &rect, const SkillEffectRow &effect);
