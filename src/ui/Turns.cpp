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
constexpr double BETWEEN_GAINS = 0.3; // minimum seconds between two announced gains of power

enum Where { anywhere, inTown };
// Which screens may be open when an entry starts. `noBlockingScreen`: those without `DialogUI::blocksInterruptions`.
enum Beside { allScreens, noBlockingScreen, noScreen };
// UNLED: not during a lesson. OPENS: opens a screen, which may have to wait for the server.
enum Also { UNLED = 1, OPENS = 2 };

// clang-format off
constexpr struct Conditions {
	Turns::Kind kind;
	Where where;
	Beside beside;
	int also = 0;
} CONDITIONS[] = {
	{Turns::task, anywhere, allScreens},
	{Turns::success, anywhere, allScreens},
	{Turns::level, anywhere, allScreens},
	{Turns::power, anywhere, allScreens},
	{Turns::equipment, inTown, allScreens},
	{Turns::challenge, inTown, allScreens},
	{Turns::functions, inTown, noScreen},
	{Turns::lesson, inTown, noBlockingScreen, UNLED},
	{Turns::followUp, inTown, noBlockingScreen, UNLED},
	{Turns::demon, inTown, noBlockingScreen, UNLED | OPENS},
	{Turns::spirits, inTown, noBlockingScreen, UNLED | OPENS},
	{Turns::wings, inTown, noBlockingScreen, UNLED | OPENS},
	{Turns::greeting, inTown, noScreen, OPENS},
	{Turns::delivery, inTown, noBlockingScreen},
	{Turns::errand, inTown, noBlockingScreen, UNLED},
};
// clang-format on
static_assert(std::size(CONDITIONS) == Turns::errand + 1 && std::ranges::is_sorted(CONDITIONS, {}, &Conditions::kind));

bool isQueuePaused()
{
	const auto &fight = the<BattleCourse>();
	const bool decided = !the<Game>().isTown() && (fight.isPassed() || fight.isFailed());
	return decided || !the<SceneEntry>().isEnterSceneCompleted() || the<StoryMgr>().isPlayingStory();
}

bool areConditionsMet(const Conditions &needs)
{
	if(needs.also & UNLED && the<GuideManager>().isTeachingFeature())
		return false;
	if((needs.beside == noScreen || needs.also & OPENS) && the<ScreenLock>().isLocked())
		return false; // the player has just requested a screen, which would close the new one at once
	if(needs.beside == noScreen)
		return the<UIMgr>().getShowingDlgs().empty();
	return needs.beside == allScreens || !the<Screens>().isInterruptionBlocked();
}
}

void Turns::enqueue(Kind kind, std::function<void()> begin, Check mayBegin)
{
	const auto nothingShows = [begin = std::move(begin)] {
		begin();
		return nullptr;
	};
	enqueueAnnouncement(kind, nothingShows, std::move(mayBegin));
}

void Turns::enqueueAnnouncement(Kind kind, std::function<std::shared_ptr<Node>()> begin, Check mayBegin)
{
	if(CONDITIONS[kind].where == inTown)
		waiting.erase(kind);
	waiting.emplace(kind, Entry{std::move(begin), std::move(mayBegin)});
	if(!queueTimer.isRunning())
		queueTimer = the<Timers>().every(0, [this](double) { startNextEntry(); });
}

// If the player left the town before seeing a screen that had just opened, that screen opens again now.
void Turns::onArrivedInTown()
{
	arrivedAt = the<Theatre>().engineTime();
	connectionNumber = the<GameSocket>().connectionNumber();
	requeueUnseenScreen();
}

void Turns::requeueUnseenScreen()
{
	if(!openedEntry.empty() && !waiting.contains(openedEntry.key()))
		waiting.insert(std::move(openedEntry));
	openedEntry = {};
}

bool Turns::isArrivingInTown() const
{
	constexpr double A_MOMENT = 0.3;
	return the<Theatre>().engineTime() <= arrivedAt + A_MOMENT;
}

// After a lost connection, the server doesn't answer screens until the player has logged in again. And while the reply
// to entering a scene (SCMD12002) is awaited, the player may be about to leave the town.
bool Turns::mayStartEntriesInTown() const
{
	const auto &socket = the<GameSocket>();
	return the<Game>().isTown() && !isArrivingInTown() && socket.get_socket_state() == Connection::connected &&
		   socket.connectionNumber() == connectionNumber && !socket.isReplyPending(SCMD12002::command);
}

// Whether an entry may start while the node of an earlier entry is still in the middle of the screen. Only these may:
// - a gain of power, if the node shows an earlier gain of power
// - success messages, challenges and the kinds after `functions`, if the node's kind comes before `equipment`
bool Turns::mayStartBesideShownNode(Kind nextKind) const
{
	const auto earlier = shown.lock();
	if(!earlier || !earlier->parent())
		return true;
	if(nextKind == power)
		return shownKind == power && the<Theatre>().engineTime() - shownAt > BETWEEN_GAINS;
	return (nextKind == success || nextKind == challenge || nextKind > functions) && shownKind < equipment;
}

// Finds the first entry that may start. New functions close all screens and start lessons, so no entry overtakes them.
Turns::Waiting::iterator Turns::findNextEntry()
{
	const bool free = mayStartEntriesInTown() && !isScreenOpening();
	for(auto it = waiting.begin(); it != waiting.end(); ++it) {
		const Conditions &needs = CONDITIONS[it->first];
		if((free || needs.where == anywhere) && mayStartBesideShownNode(it->first) && areConditionsMet(needs) &&
		   (!it->second.mayBegin || it->second.mayBegin()))
			return it;
		if(it->first == functions)
			break;
	}
	return waiting.end();
}

bool Turns::isScreenOpening()
{
	constexpr double A_LOOK = 1;
	if(openedEntry.empty())
		return false;
	const double now = the<Theatre>().engineTime();
	const bool hasSeen = now - openedAt > A_LOOK || the<Input>().lastTouch().time > openedAt;
	if(the<ScreenLock>().isLocked())
		openedAt = now;
	else if(hasSeen)
		openedEntry = {};
	else if(the<UIMgr>().getShowingDlgs().empty()) { // the screen was empty or has been closed
		const bool isOvertaken = the<GuideManager>().isTeachingFeature() || the<OpenFunction>().isShowingOpenFunction();
		if(isOvertaken && CONDITIONS[openedEntry.key()].also & UNLED)
			requeueUnseenScreen();
		openedEntry = {};
	}
	return !openedEntry.empty();
}

void Turns::startNextEntry()
{
	if(waiting.empty() && openedEntry.empty())
		return queueTimer.stop();
	const auto turn = isQueuePaused() ? waiting.end() : findNextEntry();
	if(turn == waiting.end())
		return;
	if(const auto earlier = shown.lock(); earlier && shownKind == success && turn->first == success)
		earlier->remove(); // otherwise the old text would be visible behind the new one
	auto begun = waiting.extract(turn);
	const double now = the<Theatre>().engineTime();
	if(const auto piece = begun.mapped().begin()) {
		shown = piece;
		shownKind = begun.key();
		shownAt = now;
	}
	if(CONDITIONS[begun.key()].also & OPENS) {
		openedEntry = std::move(begun);
		openedAt = now;
	}
}
