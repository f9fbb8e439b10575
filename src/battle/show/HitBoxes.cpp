#include "battle/show/HitBoxes.h"
#include "battle/skill/Bullet.h"
#include "engine/Action.h"
#include "engine/Shapes.h"

namespace {
constexpr double FADES_AFTER = 1; // seconds that a range is shown
constexpr double IN_FRONT = 100;

class HitBox : public Drawing {
public:
	void show(const Rect &rect, const RectColors &colors)
	{
		const auto ink = [](Rgb color, double opacity) { return Ink{color, int(255 * opacity)}; };
		const auto corners = rect.corners();
		clear();
		addPolygon({corners.begin(), corners.end()}, ink(colors.fill, colors.fillOpacity), 1,
				   ink(colors.border, colors.borderOpacity));
	}
};

// Updated every frame, since a mount changes the box.
class BodyBox : public HitBox {
public:
	explicit BodyBox(const Obj &of) : of(of) { enableUpdates(true); }

private:
	void update(double) override
	{
		const Rect body = of.calcBeAtkRect();
		setScale(of.isFlipx() ? -1 : 1, 1); // undoes the mirroring of the fighter
		show({body.x - of.position().x, body.y - of.position().y, body.width, body.height}, RectColorDef::BeAtkRect);
	}
	const Obj &of;
};
}

void showHitBox(Obj &obj)
{
	if(const auto *bullet = dynamic_cast<Bullet *>(&obj)) {
		const auto box = std::make_shared<HitBox>();
		box->show(bullet->bulletPlan().box, RectColorDef::BulletAtkRect);
		obj.add(box, IN_FRONT);
	} else if(obj.isFightingObj())
		obj.add(std::make_shared<BodyBox>(obj), IN_FRONT);
}

void showAtkRect(Node &effectLayer, const Obj &obj)
{
	const Rect reach = obj.relativeRectToMap(obj.skillMove->atkRect, obj.isFaceLeft());
	if(reach.width == 0 || reach.height == 0)
		return;
	const bool hero = obj.getType() == ObjType::eMainRole;
	auto &box = effectLayer.addNew<HitBox>();
	box.show(reach, hero ? RectColorDef::MainRoleAtkRect : RectColorDef::MonsterAtkRect);
	box.run(sequence(wait(FADES_AFTER), removeSelf()));
}
