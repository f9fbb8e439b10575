#include "features/login/HeroStage.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/ResCfg.h"
#include "config/tables/RoleTpltCfg.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Theatre.h"
#include <utility>

namespace {
constexpr float FIGURE_Y = -10, FIGURE_SCALE = 2;

constexpr struct {
	int look, figure; // res_id of the role template, id of the resource
} FIGURES[] = {{1, 1208}, {4, 1209}, {5, 1210}};

// The moves that a hero shows, over and over again.
constexpr const char *MOVES[] = {"hit1",  "hit2", "hit3",		 "hit6", "victoryPose",
								 "stand", "hit8", "victoryPose", "stand"};

int findFigure(int look)
{
	for(auto &row : FIGURES)
		if(row.look == look)
			return row.figure;
	return 0;
}
}

HeroStage::HeroStage(Node *silhouetteParent) : silhouetteParent(silhouetteParent)
{
	constexpr int GROUND_EFFECT = 1503;
	constexpr float GROUND_Y = -30, GROUND_SCALE = 1.25;
	const auto ground = SceneEffect::create(GROUND_EFFECT, {.removes = false, .movement = "effect2"});
	ground->setPosition(0, GROUND_Y);
	ground->setScale(GROUND_SCALE);
	add(ground, -1);
	restoreFigures();
}

HeroStage::~HeroStage() = default;

void HeroStage::showHero(const RoleTpltRow &role)
{
	stopVoice();
	voiceSound = the<SoundManager>().playMainRoleEffect(role.role_audio);
	hero = &role;
	createFigure();
}

void HeroStage::createFigure()
{
	updateSilhouettes();
	if(figure) {
		figure->remove();
		the<Theatre>().waitForPicturesInNextFrame(); // otherwise no hero would be visible for a moment
	}
	figure = nullptr;
	stopActions();
	const int resource = findFigure(hero->res_id);
	if(!resource)
		return;

	constexpr int FIGURE_TAG = 227;
	figure = RoleGraph::create(resource);
	figure->setPosition(0, FIGURE_Y);
	figure->setGraphScale(FIGURE_SCALE);
	figure->loadNow(); // otherwise the screen would open without a hero
	figure->onAnimationEnd = [this](const std::string &) { playNextMove(); };
	add(figure, 0, FIGURE_TAG);

	moveIndex = 0;
	playNextMove();
}

// Shows the silhouettes of all heroes except the one whose figure is visible.
void HeroStage::updateSilhouettes()
{
	constexpr int LOOKS = 6, HIDDEN = -1, SHOWN = 0;
	Armature *silhouettes = backdrop ? backdrop->getArmature() : nullptr;
	if(!silhouettes || !hero)
		return;
	for(int look = 1; look <= LOOKS; look++)
		silhouettes->showDisplay("shadow" + std::to_string(look), look == hero->res_id ? HIDDEN : SHOWN);
}

void HeroStage::playNextMove()
{
	constexpr double STAND_SECONDS = 4;
	const std::string move = MOVES[moveIndex];
	moveIndex = (moveIndex + 1) % std::size(MOVES);
	figure->runAnimation(move);
	if(move.starts_with("hit"))
		playWeaponLight(move.substr(3));
	if(move == "stand") // this animation never ends by itself
		run(sequence(wait(STAND_SECONDS), call([this] { playNextMove(); })));
}

// The light trail of the weapon, as in a fight.
void HeroStage::playWeaponLight(const std::string &moveNumber)
{
	const ResRow *body = the<ResCfg>().get(hero->res_id);
	if(!body || body->mAttackLightID <= 0)
		return;
	const auto light = SceneEffect::create(body->mAttackLightID, {.movement = "effect" + moveNumber});
	light->setGraphScale(FIGURE_SCALE);
	light->passOpacityToChildren(true);
	figure->add(light, 1); // fades and disappears with the figure
}

void HeroStage::unloadFigures()
{
	constexpr double FADE_SECONDS = 0.2; // the stage stays visible until the server has answered
	stopActions();
	for(auto *graph : {&figure, &backdrop})
		if(const auto removedGraph = std::exchange(*graph, nullptr)) {
			removedGraph->onAnimationEnd = nullptr;
			removedGraph->unloadAnimate();
			removedGraph->passOpacityToChildren(true);
			removedGraph->run(sequence(fadeOut(FADE_SECONDS), removeSelf()));
		}
}

void HeroStage::restoreFigures()
{
	constexpr int BACKDROP_EFFECT = 1212;
	constexpr float FEET_Y = 46; // the silhouettes' feet are this much above the effect's origin
	if(silhouetteParent && !backdrop) {
		backdrop = SceneEffect::create(BACKDROP_EFFECT, {.removes = false});
		backdrop->setY(-FEET_Y);
		backdrop->loadNow();
		updateSilhouettes();
		silhouetteParent->add(backdrop);
	}
	if(hero && !figure)
		createFigure();
}

void HeroStage::stopVoice()
{
	if(voiceSound)
		the<SoundManager>().stopEffect(voiceSound);
	voiceSound = 0;
}
