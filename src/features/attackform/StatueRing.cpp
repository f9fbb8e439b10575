/*
 * Keeps the statues of one formation on a ring of fixed places and moves the statues from place to
 * place. showState sets poses, places and lights at once from the progress, while the other
 * methods animate single changes. A figure has just one end callback, so a new animation replaces
 * the callback of the one before.
 */
#include "features/attackform/StatueRing.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/AttFormCfg.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "ui/CombatPower.h"

namespace {
constexpr int LIGHT_TAG = 94;

// Keeps its pose after an animation, so that a fallen statue stays on the ground.
class StatueFigure : public Graph {
public:
	static constexpr int RESOURCE = 95;
	StatueFigure() : Graph(RESOURCE) { runAnimation("stand"); }
};

// Returns a label with the attribute that this step has raised.
std::shared_ptr<Node> createAttributeLabel(int form, int level, int step)
{
	const AttFormRow *formRow = the<AttFormCfg>().getForm(form);
	const AttFormStepRow *stepRow = the<AttFormCfg>().getFormStep(form, level, step);
	std::string words;
	if(formRow && stepRow)
		words = getBaTypeStr(formRow->attr_type) + "\n+" + std::to_string(stepRow->attr_add);
	auto label = std::make_shared<Label>(words, 16);
	label->setColor({0, 0, 0});
	label->setAnchor({0.5f, 0.5f});
	label->setAlign(Align::middle);
	return label;
}
}

StatueRing::StatueRing(Layout &page, int form) : form(form)
{
	for(int index = 0; index < STATUES; index++) {
		Node &anchor = page.node("nodeStatue" + std::to_string(index + 1));
		// The layout's positions are read once, here. The anchors move later, so `places` is the
		// only record of the ring's shape.
		places[index] = {anchor.position(), anchor.scaleX()};
		statues[index] = {&anchor, &anchor.addNew<StatueFigure>()};
		statues[index].figure->loadAnimate();
		placeStatue(statues[index], index);
	}
}

// Statues lower on the screen are drawn in front.
void StatueRing::placeStatue(Statue &statue, int placeIndex)
{
	const Place &place = places[placeIndex];
	statue.placeIndex = placeIndex;
	statue.anchor->setPosition(place.position);
	statue.anchor->setScale(place.scale);
	statue.anchor->setDepth(-place.position.y);
}

void StatueRing::showState(const FormInfo *info)
{
	const bool isComplete = info && info->isComplete();
	int frontStatue = 1;
	// With all statues down there is no next one, so the last stays in front.
	if(isComplete)
		frontStatue = STATUES;
	else if(info)
		frontStatue = std::clamp<int>(info->step, 1, STATUES);

	removeLights();
	for(int number = 1; number <= STATUES; number++) {
		const bool isBroken = isComplete || number < frontStatue;
		// Also stops a turn that is still running, together with the callback waiting for its end.
		statue(number).anchor->stopActions();
		// With 8 statues and number 3 in front, statue 3 gets place 0, statue 4 place 1, and
		// statue 2 place (2 - 3 + 8) % 8 = 7. Adding STATUES keeps the remainder from being
		// negative.
		placeStatue(statue(number), (number - frontStatue + STATUES) % STATUES);
		statue(number).figure->onAnimationEnd = nullptr;
		statue(number).figure->runAnimation(isBroken ? "lay" : "stand");
		// `info` can't be null in the second case: without it statue 1 is in front, and no statue
		// counts as broken.
		if(isBroken)
			addLight(number, isComplete ? AttackFormController::LEVELS : info->lv);
	}
}

void StatueRing::playAnimation(int number, const char *movement, std::function<void()> onDone)
{
	Graph &figure = *statue(number).figure;
	figure.onAnimationEnd = [&figure, onDone = std::move(onDone)](const std::string &) {
		const auto callback = onDone; // the next line destroys this function and `onDone`
		// Cleared before the call, so that a callback which starts another animation on this
		// figure doesn't lose its own handler.
		figure.onAnimationEnd = nullptr;
		callback();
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
	constexpr double TURN_SECONDS = 1;
	for(auto &statue : statues) {
		// Each statue moves one place towards the front: with 8 statues, place 1 becomes 0, and
		// the front one goes to (0 + 7) % 8 = 7. The depth changes at once, while position and
		// scale glide.
		statue.placeIndex = (statue.placeIndex + STATUES - 1) % STATUES;
		const Place &newPlace = places[statue.placeIndex];
		statue.anchor->setDepth(-newPlace.position.y);
		statue.anchor->run(moveTo(TURN_SECONDS, newPlace.position));
		statue.anchor->run(scaleTo(TURN_SECONDS, newPlace.scale));
	}
	// A single timer on one anchor, so that onDone runs once for the turn and not once for each
	// statue.
	statues[0].anchor->run(sequence(wait(TURN_SECONDS), call(std::move(onDone))));
}

void StatueRing::addLight(int number, int level)
{
	constexpr int LIGHT_EFFECT = 94;
	constexpr float HEIGHT = 100;
	const auto attachLabel = [=, this](Graph &light) {
		// Without an armature the light stays, but has no label.
		if(Armature *armature = light.getArmature())
			armature->attachNode("boneLabel", createAttributeLabel(form, level, number));
	};
	const auto light = SceneEffect::create(LIGHT_EFFECT, {.removes = false, .onLoaded = attachLabel});
	light->setPosition(0, HEIGHT);
	statue(number).anchor->add(light, 1, LIGHT_TAG);
}

void StatueRing::removeLights()
{
	// addLight doesn't look for an existing light, so a statue may carry several, and the search
	// repeats until none is left.
	for(auto &statue : statues)
		while(Node *light = statue.anchor->findChild(LIGHT_TAG))
			light->remove();
}

void StatueRing::raiseStatues()
{
	for(int number = 1; number <= STATUES; number++)
		playAnimation(number, "run1", [&figure = *statue(number).figure] { figure.runAnimation("stand"); });
}
