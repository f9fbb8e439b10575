#include "features/eatinggame/EatingGuide.h"
#include "core/SoundManager.h"
#include "engine/Clip.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "ui/NodeTools.h"

namespace {
constexpr const char *WINDOWS[] = {"sxj_panzi.png", "common_tongmingdi.png", nullptr, "commonnew_tsanniu_Normal.png"};
constexpr int STEPS = std::size(WINDOWS);
}

EatingGuide::EatingGuide() : form(Layout::load("ui/eatingGame/wanfazhiyin"))
{
	setSize(the<Theatre>().visibleSize());
	swallowTouches(*this);
	form->setHandler("menuItemNextGuideStep", [this](int, Node &) {
		the<SoundManager>().playTabClickEffect();
		showStep(step + 1);
	});
	onClick(*form, "menuItemSkipGuide", [this] {
		remove();
		ignoreSecondTap(*the<Theatre>().stage()); // a second tap would hit the button below and reopen this guide
	});
	scaleBlocksToScreen(*form->root());
	add(form->root());
	showStep(1);
}

void EatingGuide::showStep(int newStep)
{
	constexpr int DARK = 200;
	if(newStep > STEPS)
		return remove();
	step = newStep;
	for(int i = 1; i <= STEPS; i++) {
		form->node("nodeStep" + std::to_string(i)).setVisible(i == step);
		form->node<Sprite>("sprDot" + std::to_string(i)).setFrame(i == step ? "buns_dot_on.png" : "buns_dot.png");
	}
	if(shade)
		shade->remove();
	std::shared_ptr<Node> window;
	if(const char *frame = WINDOWS[step - 1]) {
		const Node &place = form->node("sprMask" + std::to_string(step));
		const Vec2 at = place.localToWorld({}), corner = place.localToWorld({1, 1});
		window = std::make_shared<Sprite>(frame);
		window->setPosition(at);
		window->setScale(corner.x - at.x, corner.y - at.y);
	}
	const auto dark = std::make_shared<Clip>(window, true);
	dark->addNew<Fill>(size(), Rgb{0, 0, 0}, DARK);
	shade = dark.get();
	add(dark, -1);
}
