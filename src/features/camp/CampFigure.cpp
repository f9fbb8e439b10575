/*
 * Builds the tappable figures in the yard: a role graphic with a shadow, a touch area and an
 * optional sign above the head. The graphic may finish loading after create() or showSign(), so
 * shadow and sign start hidden in that case and initAfterResLoaded() reveals them. walkAwayTo() is
 * the last step of a figure's life, as it takes away touch area and sign and ends with the
 * figure's removal.
 */
#include "features/camp/CampFigure.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/ResCfg.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"

namespace {
constexpr float FIGURE_SCALE = 0.8f;
}

std::shared_ptr<CampFigure> CampFigure::create(int resId, Vec2 position, std::function<void()> onTapped)
{
	constexpr float SIGN_HEIGHT = 34, MIN_TOUCH_WIDTH = 100;
	auto figure = std::make_shared<CampFigure>(resId);
	figure->setScale(FIGURE_SCALE);
	figure->loadAnimate();

	auto &shadow = figure->addNew<Sprite>("hs.png");
	shadow.setDepth(-1);
	shadow.setVisible(figure->isResLoaded());
	figure->shadow = shadow.weak_from_this();

	// Sizes are in the figure's own units, before its scale of 0.8. The minimum width of 100
	// covers 80 on screen, and the 34 for the sign become 42.5 here.
	const float touchWidth = std::max(MIN_TOUCH_WIDTH, float(figure->mRes.mBoundingBoxX));
	const float touchHeight = figure->getResourceHeight() + SIGN_HEIGHT / FIGURE_SCALE;
	figure->touch = std::make_shared<MenuItem>();
	figure->touch->setSize({touchWidth, touchHeight});
	figure->touch->setPosition(0, touchHeight / 2);
	figure->touch->onTap = [onTapped = std::move(onTapped)](int, MenuItem &) {
		the<SoundManager>().playTabClickEffect();
		onTapped();
	};
	figure->add(figure->touch);
	figure->setPosition(position);
	return figure;
}

void CampFigure::initAfterResLoaded()
{
	RoleGraph::initAfterResLoaded();
	for(const auto &hiddenNode : {shadow.lock(), sign.lock()})
		if(hiddenNode)
			hiddenNode->setVisible(true);
}

void CampFigure::setPosition(Vec2 newPosition)
{
	RoleGraph::setPosition(newPosition);
	// Figures further down are drawn in front: y = 100 gives depth -100, above -300 for y = 300.
	// Without a parent, as in create(), the depth is left alone.
	if(parent())
		setDepth(-newPosition.y);
}

void CampFigure::showSign(const std::string &frame, bool withArrow)
{
	if(const auto oldSign = sign.lock())
		oldSign->remove();

	// The sign keeps its size and direction, whatever the figure's scale and orientation.
	auto &newSign = addNew<Sprite>(frame);
	newSign.setAnchor({0.5f, 0});
	newSign.setPosition(0, getResourceHeight());
	// 1.25 cancels the figure's 0.8, and the minus sign cancels its mirroring.
	newSign.setScale((isFlipx() ? -1 : 1) / FIGURE_SCALE, 1 / FIGURE_SCALE);
	newSign.setVisible(isResLoaded());
	sign = newSign.weak_from_this();

	if(withArrow) {
		constexpr int ARROW_EFFECT = 203;
		constexpr float ARROW_Y = 30;
		const auto arrow = SceneEffect::create(ARROW_EFFECT, {.removes = false});
		arrow->setScale(0.5f);
		arrow->setPosition(newSign.size().width / 2, ARROW_Y);
		newSign.add(arrow);
	}
}

void CampFigure::walkAwayTo(Vec2 destination, std::function<void()> onArrived)
{
	constexpr double SECONDS_UNTIL_REMOVED = 0.2;
	// Removed first, so the figure can't be tapped while it walks.
	touch->remove();
	if(const auto oldSign = sign.lock())
		oldSign->remove();
	walkTo(destination, [onArrived = std::move(onArrived)](RoleGraph &self) {
		// `onArrived` runs on arrival, while the figure stays for another 0.2 s.
		self.run(sequence(wait(SECONDS_UNTIL_REMOVED), removeSelf()));
		if(onArrived)
			onArrived();
	});
}
