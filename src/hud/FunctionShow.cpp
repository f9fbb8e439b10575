/*
 * Each call of present() puts a node with a banner and an icon in the middle and hides it when the
 * banner ends. The nodes stay in presentedFunctions, so endOfShow() can show them all again and
 * send them to the positions that the town's HUD reports; MainUI has to exist by then. The touch
 * blocker is held separately from these nodes, from the constructor until onRemoved().
 */
#include "hud/FunctionShow.h"
#include "battle/show/SceneEffect.h"
#include "engine/Action.h"
#include "engine/Theatre.h"
#include "hud/Huds.h"
#include "hud/MainUI.h"
#include "ui/NodeTools.h"
#include "ui/Portraits.h"
#include "ui/UnwantedTaps.h"

namespace {
constexpr double FLIGHT_SECONDS = 1;
constexpr float ICON_SCALE = 1.3f; // of a presented icon

std::shared_ptr<Sprite> createIconSprite(const NewFunction &function)
{
	if(function.isSkill())
		return getSkillIcon(function.id);
	const std::string name = std::string("mainUI_") + function.iconName;
	// A function with a button picture uses its normal state: for the icon name "x" that is
	// mainUI_x_Normal.png if this frame exists, else mainUI_x.png.
	const bool isButton = the<Frames>().find(name + "_Normal.png") != nullptr;
	return std::make_shared<Sprite>(isButton ? name + "_Normal.png" : name + ".png");
}

std::shared_ptr<Node> createShiningIcon(const NewFunction &function)
{
	constexpr int RAYS_EFFECT = 36;
	constexpr double SHRINKING_SECONDS = 0.1;
	const auto icon = std::make_shared<Node>();
	icon->add(SceneEffect::create(RAYS_EFFECT, {.removes = false}));
	if(const auto picture = createIconSprite(function))
		icon->add(picture);
	// Starts at 2.6 and shrinks to 1.3 within a tenth of a second.
	icon->setScale(2 * ICON_SCALE);
	icon->run(scaleTo(SHRINKING_SECONDS, ICON_SCALE));
	return icon;
}

std::shared_ptr<Node> createBanner(bool isSkill, std::function<void()> onEnded)
{
	constexpr int BANNER_EFFECT = 202, FUNCTION_TEXT = 0, SKILL_TEXT = 1;
	const auto showText = [isSkill](Graph &banner) {
		if(Armature *figure = banner.getArmature())
			figure->showDisplay("wenzi", isSkill ? SKILL_TEXT : FUNCTION_TEXT);
	};
	const auto banner = SceneEffect::create(BANNER_EFFECT, {.onLoaded = showText, .onEnded = std::move(onEnded)});
	banner->loadNow(); // otherwise the icon would be alone at first
	the<Theatre>().waitForPicturesInNextFrame();
	return banner;
}
}

// The touch blocker is a node of its own in front of everything else. ScreenLock can't be used, since a screen that
// finishes loading would remove its lock.
FunctionShow::FunctionShow() : touchBlocker(std::make_shared<Node>())
{
	blockTouchesBehind(*touchBlocker);
	the<Theatre>().stage()->add(touchBlocker, LayerOrder::eULLockLayer);
}

void FunctionShow::onRemoved()
{
	// The blocker is a child of the stage, not of this node, so it would stay and go on blocking
	// taps if it weren't removed here.
	touchBlocker->remove();
	Node::onRemoved();
}

void FunctionShow::present(const NewFunction &function, std::function<void()> onEnded)
{
	const auto node = std::make_shared<Node>();
	presentedFunctions.push_back({function, node});
	// Only hidden, since the node is needed again for the flight. The reference stays valid
	// because presentedFunctions keeps the node.
	const auto hideAndContinue = [&node = *node, onEnded = std::move(onEnded)] {
		node.setVisible(false);
		onEnded();
	};
	placeInMiddle(*node);
	node->add(createBanner(function.isSkill(), hideAndContinue));
	node->add(createShiningIcon(function));
	add(node);
}

void FunctionShow::endOfShow(std::function<void()> onIconsLanded)
{
	isEnding = true;
	for(auto &presented : presentedFunctions)
		flyToCorrespond(presented);
	// This waits as long as a flight takes instead of watching the icons, so the callback also
	// comes if nothing was presented.
	run(sequence(wait(FLIGHT_SECONDS), call(std::move(onIconsLanded))));
}

// Lets the icon fly to its place in town.
void FunctionShow::flyToCorrespond(const Presented &presented)
{
	constexpr float EASING = 12; // the icon starts slowly and then speeds up
	const NewFunction &function = presented.function;
	const Vec2 destination = the<Huds>().get<MainUI>()->iconPosition(function.group, function.target);
	presented.node->setVisible(true);
	// The icon inside is enlarged by 1.3, so dividing the node's scale by 1.3 cancels that: a node
	// with scale 1 ends at about 0.77, and its icon lands at 1.
	presented.node->run(scaleTo(FLIGHT_SECONDS, presented.node->scaleX() / ICON_SCALE));
	// The destination is in world coordinates, but the nodes are children of this one and move in
	// its local coordinates.
	presented.node->run(ease(Ease::in, moveTo(FLIGHT_SECONDS, worldToLocal(destination)), EASING));
}

std::vector<NewFunction> FunctionShow::getPresentedFunctions() const
{
	std::vector<NewFunction> functions;
	for(auto &presented : presentedFunctions)
		functions.push_back(presented.function);
	return functions;
}
