#include "ui/Turns.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include "features/guide/GuideManager.h"
#include "features/story/StoryMgr.h"
#include "hud/OpenFunction.h"
#include "net/GameSocket.h"
#include "net/messages/pt_12.h"
#include "scene/BattleCourse.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "ui/ScreenLock.h"
#include "ui/Screens.h"
#include "ui/UIMgr.h"

namespace {
constexpr double BETWEEN_GAINS = 0.3; // in seconds

enum Where { anywhere, inTown };
enum Beside { allScreens, noneThatHolds, noScreen }; // screens that may be open meanwhile; see `DialogUI::holdsPlayer`
// UNLED: not during a lesson. OPENS: opens a screen, which may have to wait for the server.
enum Also { UNLED = 1, OPENS = 2 };

// clang-format off
constexpr struct Needs {
	Turns::Kind kind;
	Where where;
	Beside beside;
	int also = 0;
} NEEDS[] = {
	{Turns::task, anywhere, allScreens},
	{Turns::success, anywhere, allScreens},
	{Turns::level, anywhere, allScreens},
	{Turns::power, anywhere, allScreens},
	{Turns::equipment, inTown, allScreens},
	{Turns::challenge, inTown, allScreens},
	{Turns::functions, inTown, noScreen},
	{Turns::lesson, inTown, noneThatHolds, UNLED},
	{Turns::followUp, inTown, noneThatHolds, UNLED},
	{Turns::demon, inTown, noneThatHolds, UNLED | OPENS},
	{Turns::spirits, inTown, noneThatHolds, UNLED | OPENS},
	{Turns::wings, inTown, noneThatHolds, UNLED | OPENS},
	{Turns::greeting, inTown, noScreen, OPENS},
	{Turns::delivery, inTown, noneThatHolds},
	{Turns::errand, inTown, noneThatHolds, UNLED},
};
// clang-format on
static_assert(std::size(NEEDS) == Turns::errand + 1 && std::ranges::is_sorted(NEEDS, {}, &Needs::kind));

bool somethingElseMatters()
{
	const auto &fight = the<BattleCourse>();
	const bool decided = !the<Game>().isTown() && (fight.isPassed() || fight.isFailed());
	return decided || !the<SceneEntry>().isEnterSceneCompleted() || the<StoryMgr>().isPlayingStory();
}

bool mayCome(const Needs &needs)
{
	if(needs.also & UNLED && the<GuideManager>().leadsAway())
		return false;
	if((needs.beside == noScreen || needs.also & OPENS) && the<ScreenLock>().locked())
		return false; // the player has just requested a screen, which would close the new one at once
	if(needs.beside == noScreen)
		return the<UIMgr>().getShowingDlgs().empty();
	return needs.beside == allScreens || !the<Screens>().holdPlayer();
}
}

void Turns::wait(Kind kind, std::function<void()> begin, Check mayBegin)
{
	const auto nothingShows = [begin = std::move(begin)] {
		begin();
		return nullptr;
	};
	tell(kind, nothingShows, std::move(mayBegin));
}

void Turns::tell(Kind kind, std::function<std::shared_ptr<Node>()> begin, Check mayBegin)
{
	if(NEEDS[kind].where == inTown)
		waiting.erase(kind);
	waiting.emplace(kind, Turn{std::move(begin), std::move(mayBegin)});
	if(!watch.isRunning())
		watch = the<Timers>().every(0, [this](double) { goOn(); });
}

// If the player left the town before seeing a screen that had just opened, that screen opens again now.
void Turns::arriveInTown()
{
	arrived = the<Theatre>().time();
	line = the<GameSocket>().connectionNumber();
	waitAgain();
}

void Turns::waitAgain()
{
	if(!opened.empty() && !waiting.contains(opened.key()))
		waiting.insert(std::move(opened));
	opened = {};
}

bool Turns::isArriving() const
{
	constexpr double A_MOMENT = 0.3;
	return the<Theatre>().time() <= arrived + A_MOMENT;
}

// After a lost connection, the server doesn't answer screens until the player has logged in again. And while the reply
// to entering a scene (SCMD12002) is awaited, the player may be about to leave the town.
bool Turns::isInTown() const
{
	const auto &socket = the<GameSocket>();
	return the<Game>().isTown() && !isArriving() && socket.get_socket_state() == Connection::connected &&
		   socket.connectionNumber() == line && !socket.isReplyPending(SCMD12002::command);
}

// Whether an entry may start while a node is still shown in the middle of the screen. A gain of power covers the
// previous gain. Success messages, challenges and the kinds after `functions` don't wait for the kinds before
// `equipment`.
bool Turns::mayJoin(Kind next) const
{
	const auto earlier = shown.lock();
	if(!earlier || !earlier->parent())
		return true;
	if(next == power)
		return kind == power && the<Theatre>().time() - since > BETWEEN_GAINS;
	return (next == success || next == challenge || next > functions) && kind < equipment;
}

// Finds the first entry that may start. New functions close all screens and start lessons, so no entry overtakes them.
Turns::Waiting::iterator Turns::next()
{
	const bool free = isInTown() && !isOpening();
	for(auto it = waiting.begin(); it != waiting.end(); ++it) {
		const Needs &needs = NEEDS[it->first];
		if((free || needs.where == anywhere) && mayJoin(it->first) && mayCome(needs) &&
		   (!it->second.mayBegin || it->second.mayBegin()))
			return it;
		if(it->first == functions)
			break;
	}
	return waiting.end();
}

bool Turns::isOpening()
{
	constexpr double A_LOOK = 1;
	if(opened.empty())
		return false;
	const double now = the<Theatre>().time();
	const bool hasSeen = now - openedAt > A_LOOK || the<Input>().lastTouch().time > openedAt;
	if(the<ScreenLock>().locked())
		openedAt = now;
	else if(hasSeen)
		opened = {};
	else if(the<UIMgr>().getShowingDlgs().empty()) { // the screen was empty or has been closed
		const bool isOvertaken = the<GuideManager>().leadsAway() || the<OpenFunction>().isShowingOpenFunction();
		if(isOvertaken && NEEDS[opened.key()].also & UNLED)
			waitAgain();
		opened = {};
	}
	return !opened.empty();
}

void Turns::goOn()
{
	if(waiting.empty() && opened.empty())
		return watch.stop();
	const auto turn = somethingElseMatters() ? waiting.end() : next();
	if(turn == waiting.end())
		return;
	if(const auto earlier = shown.lock(); earlier && kind == success && turn->first == success)
		earlier->remove(); // otherwise the old text would be visible behind the new one
	auto begun = waiting.extract(turn);
	const double now = the<Theatre>().time();
	if(const auto piece = begun.mapped().begin()) {
		shown = piece;
		kind = begun.key();
		since = now;
	}
	if(NEEDS[begun.key()].also & OPENS) {
		opened = std::move(begun);
		openedAt = now;
	}
}
