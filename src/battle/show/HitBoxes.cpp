/*
 * Draws rectangles as nodes in the scene. Boxes of bullets and fighters are children of their
 * object and move with it; a bullet's is drawn once, a fighter's anew each frame. The range of a
 * move goes to the effect layer instead and removes itself.
 */
#include "battle/show/HitBoxes.h"
#include "battle/skill/Bullet.h"
#include "engine/Action.h"
#include "engine/Shapes.h"

namespace {
constexpr double BOX_DEPTH = 100; // in front of the fighter

class HitBox : public Drawing {
public:
	void show(const Rect &rect, const RectColors &colors)
	{
		// Opacities are fractions here, but the ink takes 0 to 255: 0.5 becomes 127.
		const Ink fill{colors.fill, int(255 * colors.fillOpacity)};
		const Ink border{colors.border, int(255 * colors.borderOpacity)};
		const auto corners = rect.corners();
		clear();
		addPolygon({corners.begin(), corners.end()}, fill, 1, border);
	}
};

// Updated every frame, since a mount changes the box.
class BodyBox : public HitBox {
public:
	explicit BodyBox(const Obj &fighter) : fighter(fighter) { enableUpdates(true); }

private:
	void update(double) override
	{
		const Rect body = fighter.calcBeAtkRect();
		const Vec2 position = fighter.position();
		setScale(fighter.isFlipx() ? -1 : 1, 1); // undoes the mirroring of the fighter
		// The box is a child of the fighter, so the fighter's position is subtracted. A body that
		// begins at x = 300 on a fighter at 340 is drawn from -40.
		show({body.x - position.x, body.y - position.y, body.width, body.height}, RectColorDef::BeAtkRect);
	}
	const Obj &fighter;
};
}

void showHitBox(Obj &obj)
{
	// Bullets are tested first, because they are a kind of `Obj` too. An object that is neither a
	// bullet nor a fighting one gets no box.
	if(const auto *bullet = dynamic_cast<Bullet *>(&obj)) {
		const auto box = std::make_shared<HitBox>();
		box->show(bullet->bulletPlan()->box, RectColorDef::BulletAtkRect);
		obj.add(box, BOX_DEPTH);
	} else if(obj.isFightingObj())
		obj.add(std::make_shared<BodyBox>(obj), BOX_DEPTH);
}

void showAtkRect(Node &effectLayer, const Obj &obj)
{
	constexpr double DISPLAY_SECONDS = 1;
	// Reads the current move, so `obj` must have one when this is called.
	const Rect reach = obj.relativeRectToMap(obj.skillMove->atkRect, obj.isFaceLeft());
	if(reach.width == 0 || reach.height == 0)
		return;
	const bool isHero = obj.getType() == ObjType::eMainRole;
	auto &box = effectLayer.addNew<HitBox>();
	box.show(reach, isHero ? RectColorDef::MainRoleAtkRect : RectColorDef::MonsterAtkRect);
	box.run(sequence(wait(DISPLAY_SECONDS), removeSelf()));
}
