#include "features/camp/CampFigure.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/ResCfg.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"

namespace {
constexpr float SCALE = 0.8f, SIGN = 34; // scale of a figure, and height of the sign above its head
}

std::shared_ptr<CampFigure> CampFigure::create(int resId, Vec2 at, std::function<void()> onTapped)
{
	auto made = std::make_shared<CampFigure>(resId);
	made->setScale(SCALE);
	made->loadAnimate();
	auto &shadow = made->addNew<Sprite>("hs.png");
	shadow.setDepth(-1);
	shadow.setVisible(made->isResLoaded());
	made->shadow = shadow.weak_from_this();
	const float height = made->getResourceHeight() + SIGN / SCALE;
	made->touch = std::make_shared<MenuItem>();
	made->touch->setSize({std::max(100.f, float(made->mRes.mBoundingBoxX)), height});
	made->touch->setPosition(0, height / 2);
	made->touch->onTap = [onTapped = std::move(onTapped)](int, MenuItem &) {
		the<SoundManager>().playTabClickEffect();
		onTapped();
	};
	made->add(made->touch);
	made->setPosition(at);
	return made;
}

void CampFigure::initAfterResLoaded()
{
	RoleGraph::initAfterResLoaded();
	for(const auto &its : {shadow.lock(), sign.lock()})
		if(its)
			its->setVisible(true);
}

void CampFigure::setPosition(Vec2 to)
{
	RoleGraph::setPosition(to);
	if(parent())
		setDepth(-to.y);
}

void CampFigure::showSign(const std::string &frame, bool withArrow)
{
	constexpr int ARROW = 203;
	constexpr float ABOVE = 30;
	if(const auto old = sign.lock())
		old->remove();
	auto &its = addNew<Sprite>(frame);
	its.setAnchor({0.5f, 0});
	its.setPosition(0, getResourceHeight());
	its.setScale((isFlipx() ? -1 : 1) / SCALE, 1 / SCALE);
	its.setVisible(isResLoaded());
	sign = its.weak_from_this();
	if(!withArrow)
		return;
	const auto arrow = SceneEffect::create(ARROW, {.removes = false});
	arrow->setScale(0.5f);
	arrow->setPosition(its.size().width / 2, ABOVE);
	its.add(arrow);
}

void CampFigure::walkAwayTo(Vec2 to, std::function<void()> onArrived)
{
	constexpr double STAYS = 0.2;
	touch->remove();
	if(const auto old = sign.lock())
		old->remove();
	walkTo(to, [onArrived = std::move(onArrived)](RoleGraph &self) {
		self.run(sequence(wait(STAYS), removeSelf()));
		if(onArrived)
			onArrived();
	});
}
