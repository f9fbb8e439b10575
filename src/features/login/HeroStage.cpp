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
constexpr const char *ACTS[] = {"hit1", "hit2", "hit3", "hit6", "victoryPose", "stand", "hit8", "victoryPose", "stand"};
constexpr double REST = 4;

int figureOf(int look)
{
	for(auto &it : FIGURES)
		if(it.look == look)
			return it.figure;
	return 0;
}
}

HeroStage::HeroStage(Node *behind) : behind(behind)
{
	const auto ground = SceneEffect::create(GROUND, {.removes = false, .movement = "effect2"});
	ground->setPosition(0, GROUND_Y);
	ground->setScale(GROUND_SCALE);
	add(ground, -1);
	comeBack();
}

HeroStage::~HeroStage() = default;

void HeroStage::present(const RoleTpltRow &who)
{
	silence();
	voice = the<SoundManager>().playMainRoleEffect(who.role_audio);
	hero = &who;
	show();
}

void HeroStage::show()
{
	arrangeShadows();
	if(figure)
		figure->remove();
	figure = nullptr;
	stopActions();
	const int resource = figureOf(hero->res_id);
	if(!resource)
		return;
	figure = RoleGraph::create(resource);
	figure->setPosition(0, FIGURE_Y);
	figure->setGraphScale(FIGURE_SCALE);
	figure->onAnimationEnd = [this](const std::string &) { perform(); };
	add(figure, 0, FIGURE_TAG);
	act = 0;
	perform();
}

// Shows the silhouettes of all heroes except the one whose figure is visible.
void HeroStage::arrangeShadows()
{
	Armature *company = backdrop ? backdrop->getArmature() : nullptr;
	for(int look = 1; company && hero && look <= LOOKS; look++)
		company->showDisplay("shadow" + std::to_string(look), look == hero->res_id ? -1 : 0);
}

void HeroStage::perform()
{
	const std::string next = ACTS[act++ % std::size(ACTS)];
	figure->runAnimation(next);
	if(next.starts_with("hit"))
		showLight(next.substr(3));
	if(next == "stand") // this animation never ends by itself
		run(sequence(wait(REST), call([this] { perform(); })));
}

// The light trail of the weapon, as in a fight.
void HeroStage::showLight(const std::string &number)
{
	const ResRow *body = the<ResCfg>().get(hero->res_id);
	if(!body || body->mAttackLightID <= 0)
		return;
	const auto light = SceneEffect::create(body->mAttackLightID, {.movement = "effect" + number});
	light->setPosition(0, FIGURE_Y);
	light->setGraphScale(FIGURE_SCALE);
	add(light, 1);
}

void HeroStage::release()
{
	stopActions();
	for(auto *graph : {&figure, &backdrop})
		if(*graph) {
			(*graph)->unloadAnimate();
			(*graph)->remove();
			graph->reset();
		}
}

void HeroStage::comeBack()
{
	if(behind && !backdrop) {
		backdrop = SceneEffect::create(BACKDROP, {.removes = false, .onLoaded = [this](Graph &) { arrangeShadows(); }});
		behind->add(backdrop);
	}
	if(hero && !figure)
		show();
}

void HeroStage::silence()
{
	if(const int speaking = std::exchange(voice, 0))
		the<SoundManager>().stopEffect(speaking);
}
