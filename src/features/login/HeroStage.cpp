#include "features/login/HeroStage.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/ResCfg.h"
#include "config/tables/RoleTpltCfg.h"
#include "core/SoundManager.h"
#include "engine/Action.h"

namespace {
constexpr int FIGURE_TAG = 227, LOOKS = 6, GROUND = 1503, BACKDROP = 1212;
constexpr float FIGURE_Y = -10, GROUND_Y = -30;
constexpr float FIGURE_SCALE = 2, GROUND_SCALE = 1.25;

constexpr struct {
	int look, figure; // res_id of the role template, id of the resource
} FIGURES[] = {{1, 1208}, {4, 1209}, {5, 1210}};

// The moves of a performance, and the seconds of rest at each "stand".
constexpr const char *MOVES[] = {"hit1",  "hit2", "hit3",		 "hit6", "victoryPose",
								 "stand", "hit8", "victoryPose", "stand"};
constexpr double REST = 4;

int findFigure(int look)
{
	for(auto &it : FIGURES)
		if(it.look == look)
			return it.figure;
	return 0;
}
}

HeroStage::HeroStage(Node *silhouetteParent) : silhouetteParent(silhouetteParent)
{
	const auto ground = SceneEffect::create(GROUND, {.removes = false, .movement = "effect2"});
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
	if(figure)
		figure->remove();
	figure = nullptr;
	stopActions();
	const int resource = findFigure(hero->res_id);
	if(!resource)
		return;
	figure = RoleGraph::create(resource);
	figure->setPosition(0, FIGURE_Y);
	figure->setGraphScale(FIGURE_SCALE);
	figure->onAnimationEnd = [this](const std::string &) { playNextMove(); };
	add(figure, 0, FIGURE_TAG);
	moveIndex = 0;
	playNextMove();
}

// Shows the silhouettes of all heroes except the one whose figure is visible.
void HeroStage::updateSilhouettes()
{
	Armature *company = backdrop ? backdrop->getArmature() : nullptr;
	for(int look = 1; company && hero && look <= LOOKS; look++)
		company->showDisplay("shadow" + std::to_string(look), look == hero->res_id ? -1 : 0);
}

void HeroStage::playNextMove()
{
	const std::string next = MOVES[moveIndex++ % std::size(MOVES)];
	figure->runAnimation(next);
	if(next.starts_with("hit"))
		playWeaponLight(next.substr(3));
	if(next == "stand") // this animation never ends by itself
		run(sequence(wait(REST), call([this] { playNextMove(); })));
}

// The light trail of the weapon, as in a fight.
void HeroStage::playWeaponLight(const std::string &moveNumber)
{
	const ResRow *body = the<ResCfg>().get(hero->res_id);
	if(!body || body->mAttackLightID <= 0)
		return;
	const auto light = SceneEffect::create(body->mAttackLightID, {.movement = "effect" + moveNumber});
	light->setPosition(0, FIGURE_Y);
	light->setGraphScale(FIGURE_SCALE);
	add(light, 1);
}

void HeroStage::unloadFigures()
{
	stopActions();
	for(auto *graph : {&figure, &backdrop})
		if(*graph) {
			(*graph)->unloadAnimate();
			(*graph)->remove();
			graph->reset();
		}
}

void HeroStage::restoreFigures()
{
	if(silhouetteParent && !backdrop) {
		backdrop =
			SceneEffect::create(BACKDROP, {.removes = false, .onLoaded = [this](Graph &) { updateSilhouettes(); }});
		silhouetteParent->add(backdrop);
	}
	if(hero && !figure)
		createFigure();
}

void HeroStage::stopVoice()
{
	if(const int speaking = std::exchange(voiceSound, 0))
		the<SoundManager>().stopEffect(speaking);
}
