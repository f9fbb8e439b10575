#include "features/attackform/StatueRing.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/AttFormCfg.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "features/attackform/AttackFormController.h"
#include "ui/CombatPower.h"

namespace {
constexpr int STATUE = 95, LIGHT = 94, LIGHT_TAG = 94;
constexpr float OVER_ANCHOR = 100;
constexpr double TURN = 1; // seconds
constexpr const char *LABEL_BONE = "boneLabel";

// Keeps its pose after an animation, so that a fallen statue stays on the ground.
class Guard : public Graph {
public:
	Guard() : Graph(STATUE) { runAnimation("stand"); }
};

std::shared_ptr<Node> makeLabel(int form, int level, int step)
{
	const AttFormRow *row = the<AttFormCfg>().getForm(form);
	const AttFormStepRow *its = the<AttFormCfg>().getFormStep(form, level, step);
	auto label = std::make_shared<Label>(
		row && its ? getBaTypeStr(row->attr_type) + "\n+" + std::to_string(its->attr_add) : "", 16);
	label->setColor({0, 0, 0});
	label->setAnchor({0.5f, 0.5f});
	label->setAlign(Align::middle);
	return label;
}
}

StatueRing::StatueRing(Layout &page, int form) : form(form)
{
	for(int i = 0; i < STATUES; i++) {
		Node &anchor = page.node("nodeStatue" + std::to_string(i + 1));
		places[i] = {anchor.position(), anchor.scaleX()};
		statues[i] = {&anchor, &anchor.addNew<Guard>()};
		statues[i].figure->loadAnimate();
		placeStatue(statues[i], i);
	}
}

// Statues lower on the screen are drawn in front.
void StatueRing::placeStatue(Statue &statue, int place)
{
	statue.place = place;
	statue.anchor->setPosition(places[place].at);
	statue.anchor->setScale(places[place].scale);
	statue.anchor->setDepth(-places[place].at.y);
}

void StatueRing::showState(const FormInfo *info)
{
	const bool complete = info && info->lv > AttackFormController::LEVELS;
	const int front = complete ? STATUES : info ? std::clamp<int>(info->step, 1, STATUES) : 1;
	removeLights();
	for(int i = 1; i <= STATUES; i++) {
		const bool lies = complete || i < front;
		statue(i).anchor->stopActions();
		placeStatue(statue(i), (i - front + STATUES) % STATUES);
		statue(i).figure->onAnimationEnd = nullptr;
		statue(i).figure->runAnimation(lies ? "lay" : "stand");
		if(lies)
			addLight(i, complete ? AttackFormController::LEVELS : info->lv, i);
	}
}

void StatueRing::playAnimation(int number, const char *movement, std::function<void()> onDone)
{
	Graph &figure = *statue(number).figure;
	figure.onAnimationEnd = [&figure, onDone = std::move(onDone)](const std::string &) {
		const auto tell = onDone;
		figure.onAnimationEnd = nullptr;
		tell();
	};
	figure.restartAnimation(movement);
}

void StatueRing::playStrike(int statue, std::function<void()> onDone)
{
	playAnimation(statue, "hurt", std::move(onDone));
}

void StatueRing::playFall(int statue, std::function<void()> onDone)
{
	playAnimation(statue, "collapse", std::move(onDone));
}

void StatueRing::turnToNextStatue(std::function<void()> onDone)
{
	for(auto &it : statues) {
		it.place = (it.place + STATUES - 1) % STATUES;
		const Place &to = places[it.place];
		it.anchor->setDepth(-to.at.y);
		it.anchor->run(moveTo(TURN, to.at));
		it.anchor->run(scaleTo(TURN, to.scale));
	}
	statues[0].anchor->run(sequence(wait(TURN), call(std::move(onDone))));
}

void StatueRing::addLight(int number, int level, int step)
{
	const auto light = SceneEffect::create(LIGHT, {.removes = false, .onLoaded = [=, this](Graph &carrier) {
													   if(Armature *bones = carrier.getArmature())
														   bones->attachNode(LABEL_BONE, makeLabel(form, level, step));
												   }});
	light->setPosition(0, OVER_ANCHOR);
	statue(number).anchor->add(light, 1, LIGHT_TAG);
}

void StatueRing::removeLights()
{
	for(auto &it : statues)
		while(Node *light = it.anchor->findChild(LIGHT_TAG))
			light->remove();
}

void StatueRing::raiseStatues()
{
	for(int i = 1; i <= STATUES; i++)
		playAnimation(i, "run1", [&figure = *statue(i).figure] { figure.runAnimation("stand"); });
}
