/*
 * Runs a step-by-step guide on a node that covers the screen, with one page and one lit dot per
 * step. The constructor connects the buttons and shows step 1; each later step comes from a tap
 * that calls showStep. That stores the step before it rebuilds the shade, because the shade's
 * shape depends on it. A step past the last one removes the node.
 */
#include "features/eatinggame/EatingGuide.h"
#include "core/SoundManager.h"
#include "engine/Clip.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "ui/NodeTools.h"
#include "ui/UnwantedTaps.h"

namespace {
// The shape of the part that each step leaves bright; null for none.
constexpr const char *BRIGHT_SHAPES[] = {"sxj_panzi.png", "common_tongmingdi.png", nullptr,
										 "commonnew_tsanniu_Normal.png"};
constexpr int STEPS = std::size(BRIGHT_SHAPES);
}

EatingGuide::EatingGuide() : form(Layout::load("ui/eatingGame/wanfazhiyin"))
{
	setSize(the<Theatre>().visibleSize());
	blockTouchesBehind(*this);
	form->setHandler("menuItemNextGuideStep", [this](int, Node &) {
		the<SoundManager>().playTabClickEffect();
		showStep(step + 1);
	});
	onClick(*form, "menuItemSkipGuide", [this] {
		remove();
		ignoreDoubleTap(*the<Theatre>().stage()); // a second tap would hit the button below and reopen this guide
	});
	scaleBlocksToScreen(*form->root());
	add(form->root());
	showStep(1);
}

void EatingGuide::showStep(int newStep)
{
	if(newStep > STEPS)
		return remove();

	step = newStep;
	for(int i = 1; i <= STEPS; i++) {
		form->node("nodeStep" + std::to_string(i)).setVisible(i == step);
		form->node<Sprite>("sprDot" + std::to_string(i)).setFrame(i == step ? "buns_dot_on.png" : "buns_dot.png");
	}
	darkenOtherParts();
}

void EatingGuide::darkenOtherParts()
{
	constexpr int OPACITY = 200;
	if(shade)
		shade->remove();

	std::shared_ptr<Node> brightPart;
	// Steps count from 1 but the array from 0, so step 3 finds null and the clip gets no shape.
	if(const char *shape = BRIGHT_SHAPES[step - 1]) {
		const Node &mask = form->node("sprMask" + std::to_string(step));
		// The distance between the mapped points is the mask's scale on screen, including that of
		// its parents. Points at (100, 50) and (102, 53) give scales of 2 and 3.
		const Vec2 position = mask.localToWorld({}), corner = mask.localToWorld({1, 1});
		brightPart = std::make_shared<Sprite>(shape);
		brightPart->setPosition(position);
		brightPart->setScale(corner.x - position.x, corner.y - position.y);
	}
	const auto newShade = std::make_shared<Clip>(brightPart, true);
	newShade->addNew<Fill>(size(), Rgb{0, 0, 0}, OPACITY);
	shade = newShade.get();
	add(newShade, -1);
}
