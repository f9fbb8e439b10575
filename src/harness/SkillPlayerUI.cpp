#include "harness/SkillPlayerUI.h"
#include "core/Log.h"
#include "core/SoundManager.h"
#include "engine/Armature.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "harness/TestController.h"
#include "scene/ObjMgr.h"
#include "scene/actors/MainRole.h"
#include <poll.h>
#include <unistd.h>

namespace {
constexpr int FIGURE = 3;
constexpr Vec2 STANDS_AT{450, 200};
constexpr double FRAMES = 60; // frames per second in the animation editor

float number(const std::vector<std::string> &words, size_t place)
{
	return place < words.size() ? std::strtof(words[place].c_str(), nullptr) : 0;
}

bool isPlainName(const std::string &name)
{
	return !name.empty() && name.find_first_of("/\\") == name.npos && !name.starts_with('.');
}
}

std::shared_ptr<Stage> SkillPlayerUI::create()
{
	auto stage = std::make_shared<Stage>();
	stage->addNew<Fill>(stage->size(), Rgb{0xF4, 0xDF, 0xB4});
	stage->addNew<SkillPlayerUI>();
	return stage;
}

SkillPlayerUI::SkillPlayerUI()
{
	setSize(the<Theatre>().visibleSize());
	createMon();
	everyFrame([this](double) { readCommands(); });
}

void SkillPlayerUI::onEnterStage()
{
	registerCommands();
}

void SkillPlayerUI::createMon()
{
	mon = the<ObjMgr>().create(ObjType::eMainRole, FIGURE);
	auto &hero = static_cast<MainRole &>(*mon);
	hero.mCareer = Career::eSword;
	hero.mGender = GenderType::Male;
	hero.mLvl = 1;
	hero.setInstID(ObjId(12345));
	hero.setPosition(STANDS_AT);
	add(mon);
	hero.stand();
}

void SkillPlayerUI::registerCommands()
{
	const auto enter = [](const char *name, std::function<void(const Words &)> run) {
		the<TestController>().registerCommand(name,
											  [run = std::move(run)](const Words &words) -> std::optional<double> {
												  run(words);
												  return {};
											  });
	};
	enter("play", whileAlive(*this, [this](const Words &words) {
			  if(Armature *its = figure(); its && !words.empty()) {
				  its->resume();
				  its->play(words[0], true);
			  }
		  }));
	enter("pause", whileAlive(*this, [this](const Words &) {
			  if(Armature *its = figure())
				  its->pause();
		  }));
	enter("progress", whileAlive(*this, [this](const Words &words) { progress(number(words, 0)); }));
	enter("draw_rect", whileAlive(*this, [this](const Words &words) { drawRectRange(words); }));
	enter("playSound", [](const Words &words) {
		if(!words.empty() && isPlainName(words[0]))
			the<SoundManager>().playEffect("sound/skill/" + words[0] + ".wav");
	});
}

void SkillPlayerUI::readCommands()
{
	pollfd input{STDIN_FILENO, POLLIN, 0};
	char some[256];
	while(poll(&input, 1, 0) > 0 && (input.revents & POLLIN)) {
		const ssize_t count = read(STDIN_FILENO, some, sizeof some);
		if(count <= 0)
			return stopEveryFrameCallback(); // the end of the input has been reached
		typed.append(some, count);
	}
	for(size_t end = typed.find('\n'); end != typed.npos; end = typed.find('\n')) {
		const auto result = the<TestController>().handleTestCmd(typed.substr(0, end));
		typed.erase(0, end + 1);
		if(result)
			the<Log>().printToConsole(std::to_string(*result));
	}
}

Armature *SkillPlayerUI::figure() const
{
	return mon->getArmature();
}

void SkillPlayerUI::progress(int frame) const
{
	if(Armature *its = figure()) {
		its->jumpToTime(frame / FRAMES);
		its->pause();
	}
}

// Replaces the previous rectangle. The origin is the figure's position at the first call.
void SkillPlayerUI::drawRectRange(const Words &words)
{
	if(!rectContainer) {
		rectContainer = &addNew<Node>();
		rectContainer->setPosition(mon->position());
	}
	if(rect)
		rect->remove();
	const Vec2 low{number(words, 2), number(words, 3)}, high{number(words, 4), number(words, 5)};
	rect = &rectContainer->addNew<Panel>("rect.png", Size{high.x - low.x, high.y - low.y}, Insets{4, 4, 4, 4});
	rect->setPosition((low + high) * 0.5f);
	rect->setOpacity(number(words, 0) == 0 ? 50 : 150);
}
