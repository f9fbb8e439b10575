#include "features/login/HeroStage.h"
#include "battle/show/SceneEffect_1.h"
#include "config/tables/RoleTpltCfg.h"
#include "core/SoundManager.h"
#include "engine/Action.h"

namespace {
constexpr int FIGURE_TAG = 227, GROUND = 1503, BACKDROP = 1212;
constexpr float FIGURE_Y = -10, GROUND_Y = -30;
constexpr float FIGURE_SCALE = 2, GROUND_SCALE = 1.25;

constexpr struct {
	int look, figure; // res_id of the template, resource
} FIGURES[] = {{1, 1208}, {4, 1209}, {5, 1210}};

// What he shows, and how long he then stands.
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
	const auto ground = SceneEffect_1::create(GROUND, {.removes = false, .movement = "effect2"});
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
	if(figure)
		figure->remove();
	figure = nullptr;
	stopActions();
	const int resource = figureOf(hero->res_id);
	if(!resource)
		return;
	figure = std::make_shared<Graph>(resource);
	figure->setPosition(0, FIGURE_Y);
	figure->setGraphScale(FIGURE_SCALE);
	figure->onAnimationEnd = [this](const std::string &) { perform(); };
	add(figure, 0, FIGURE_TAG);
	figure->loadAnimate();
	act = 0;
	perform();
}

void HeroStage::perform()
{
	const std::string next = ACTS[act++ % std::size(ACTS)];
	figure->runAnimation(next);
	if(next == "stand") // he would do so for ever
		run(sequence(wait(REST), call([this] { perform(); })));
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
		backdrop = SceneEffect_1::create(BACKDROP, {.removes = false});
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
