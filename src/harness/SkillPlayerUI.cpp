/*
 * Lets another program control the hero's figure by text lines on standard input. Every frame,
 * readCommands() collects the available input and passes each complete line to the TestController,
 * which finds the command by its first word. The commands registered here then play, pause or
 * position the animation, draw a range or play a sound. Results, if there are any, are printed to
 * the console.
 */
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
// Returns 0 if there is no such word.
float readNumber(const std::vector<std::string> &words, size_t index)
{
	// A word that isn't a number also gives 0.
	return index < words.size() ? std::strtof(words[index].c_str(), nullptr) : 0;
}

bool isPlainName(const std::string &name)
{
	// The name becomes part of a path: "hit1" leads to "sound/skill/hit1.wav". Separators and a
	// leading dot are refused, so that a name can't point to another folder.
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
	constexpr int FIGURE_ID = 3;
	constexpr Vec2 POSITION{450, 200};
	mon = the<ObjMgr>().create(ObjType::eMainRole, FIGURE_ID);
	auto &hero = static_cast<MainRole &>(*mon);
	hero.mCareer = Career::eSword;
	hero.mGender = GenderType::Male;
	hero.mLvl = 1;
	hero.setInstID(ObjId(12345));
	hero.setPosition(POSITION);
	add(mon);
	hero.stand();
}

void SkillPlayerUI::registerCommands()
{
	// Registers a command without a result.
	const auto registerAction = [](const char *name, std::function<void(const Words &)> action) {
		const auto command = [action = std::move(action)](const Words &words) -> std::optional<double> {
			action(words);
			return {};
		};
		the<TestController>().registerCommand(name, command);
	};

	const auto play = [this](const Words &words) {
		constexpr bool FORCE_LOOP = true;
		Armature *armature = figure();
		if(!armature || words.empty())
			return;
		// The commands "pause" and "progress" leave the figure paused, so it has to be resumed
		// before it plays.
		armature->resume();
		armature->play(words[0], FORCE_LOOP);
	};
	const auto pause = [this](const Words &) {
		if(Armature *armature = figure())
			armature->pause();
	};
	// The TestController keeps the commands beyond the life of this node. Those that use the node
	// are therefore wrapped, while "playSound" needs nothing from it.
	registerAction("play", whileAlive(*this, play));
	registerAction("pause", whileAlive(*this, pause));
	registerAction("progress", whileAlive(*this, [this](const Words &words) { progress(readNumber(words, 0)); }));
	registerAction("draw_rect", whileAlive(*this, [this](const Words &words) { drawRectRange(words); }));
	registerAction("playSound", [](const Words &words) {
		if(!words.empty() && isPlainName(words[0]))
			the<SoundManager>().playEffect("sound/skill/" + words[0] + ".wav");
	});
}

void SkillPlayerUI::readCommands()
{
	// Nothing is read until then, so early commands wait in the input instead of being lost.
	if(!figure()) // Commands for the figure do nothing while it loads.
		return;

	pollfd input{STDIN_FILENO, POLLIN, 0};
	char buffer[256];
	// The timeout of 0 makes poll() return at once. Calling read() without this check would halt
	// the game until input arrives.
	while(poll(&input, 1, 0) > 0 && (input.revents & POLLIN)) {
		const ssize_t count = read(STDIN_FILENO, buffer, sizeof buffer);
		if(count <= 0) { // the end of the input has been reached
			// Reading stops for good, but complete lines that have already been collected are
			// still executed below.
			stopEveryFrameCallback();
			break;
		}
		unreadInput.append(buffer, count);
	}

	size_t lineEnd = unreadInput.find('\n');
	// One read may bring several lines or a part of one. From "pause\nprog", "pause" is executed
	// and "prog" stays until the rest arrives.
	while(lineEnd != unreadInput.npos) {
		const auto result = the<TestController>().handleTestCmd(unreadInput.substr(0, lineEnd));
		unreadInput.erase(0, lineEnd + 1);
		if(result)
			the<Log>().printToConsole(std::to_string(*result));
		lineEnd = unreadInput.find('\n');
	}
}

Armature *SkillPlayerUI::figure() const
{
	return mon->getArmature();
}

void SkillPlayerUI::progress(int frame) const
{
	constexpr double FRAMES_PER_SECOND = 60; // in the animation editor
	if(Armature *armature = figure()) {
		// Frame 12 is at 0.2 seconds. The figure is paused there, otherwise it would play on from
		// that point.
		armature->jumpToTime(frame / FRAMES_PER_SECOND);
		armature->pause();
	}
}

// Replaces the previous rectangle. The origin is the figure's position at the first call.
void SkillPlayerUI::drawRectRange(const Words &words)
{
	constexpr int FAINT_OPACITY = 50, OPACITY = 150;
	if(!rectContainer) {
		// The container keeps its place afterwards, so later rectangles don't follow the figure if
		// it moves.
		rectContainer = &addNew<Node>();
		rectContainer->setPosition(mon->position());
	}
	if(rect)
		rect->remove();

	const bool isFaint = readNumber(words, 0) == 0;
	// For "1,0,0,-30,200,60" the corners are (0, -30) and (200, 60). The size is 200 by 90, and
	// the position is the middle, (100, 15).
	const Vec2 lowerLeft{readNumber(words, 2), readNumber(words, 3)};
	const Vec2 upperRight{readNumber(words, 4), readNumber(words, 5)};
	const Size rectSize{upperRight.x - lowerLeft.x, upperRight.y - lowerLeft.y};
	rect = &rectContainer->addNew<Panel>("rect.png", rectSize, Insets{4, 4, 4, 4});
	rect->setPosition((lowerLeft + upperRight) * 0.5f);
	rect->setOpacity(isFaint ? FAINT_OPACITY : OPACITY);
}
