#include "ui/Turns.h"
#include "engine/Theatre.h"
#include "features/guide/GuideManager.h"
#include "features/story/StoryMgr.h"
#include "net/GameSocket.h"
#include "net/messages/pt_12.h"
#include "scene/BattleOutcome.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "ui/ScreenLock.h"
#include "ui/Screens.h"
#include "ui/UIMgr.h"

namespace {
enum Place { anywhere, inTown };
// Which screens may be open when an entry starts. `noBlockingScreen`: those without `DialogUI::blocksInterruptions`.
enum AllowedScreens { allScreens, noBlockingScreen, noScreen };
// What an earlier entry may still show in the middle of the screen. `earlierGain`: only an earlier gain of power.
enum AllowedNode { noNode, earlierGain, shortMessage };
// OPENS_SCREEN: opens a screen, which may have to wait for the server.
enum Flags { NOT_IN_LESSONS = 1, OPENS_SCREEN = 2 };

// clang-format off
constexpr struct Conditions {
	Turns::Kind kind;
	Place place;
	AllowedScreens allowedScreens;
	AllowedNode allowedNode;
	int flags = 0;

	bool isShortMessage() const { return place == anywhere; } // only short messages may appear during a fight
	bool isAllowedInLessons() const { return !(flags & NOT_IN_LESSONS); }
	bool opensScreen() const { return flags & OPENS_SCREEN; }
} CONDITIONS[] = {
	{Turns::task, anywhere, allScreens, noNode},
	{Turns::success, anywhere, allScreens, shortMessage},
	{Turns::level, anywhere, allScreens, noNode},
	{Turns::power, anywhere, allScreens, earlierGain},
	{Turns::equipment, inTown, allScreens, noNode},
	{Turns::challenge, inTown, allScreens, shortMessage},
	{Turns::functions, inTown, noScreen, noNode},
	{Turns::lesson, inTown, noBlockingScreen, shortMessage, NOT_IN_LESSONS},
	{Turns::followUp, inTown, noBlockingScreen, shortMessage, NOT_IN_LESSONS},
	{Turns::demon, inTown, noBlockingScreen, shortMessage, NOT_IN_LESSONS | OPENS_SCREEN},
	{Turns::spirits, inTown, noBlockingScreen, shortMessage, NOT_IN_LESSONS | OPENS_SCREEN},
	{Turns::wings, inTown, noBlockingScreen, shortMessage, NOT_IN_LESSONS | OPENS_SCREEN},
	{Turns::greeting, inTown, noScreen, shortMessage, OPENS_SCREEN},
	{Turns::delivery, inTown, noBlockingScreen, shortMessage},
	{Turns::errand, inTown, noBlockingScreen, shortMessage, NOT_IN_LESSONS},
};
// clang-format on
static_assert(std::size(CONDITIONS) == Turns::errand + 1 && std::ranges::is_sorted(CONDITIONS, {}, &Conditions::kind));

bool isQueuePaused()
{
	const auto &outcome = the<BattleOutcome>();
	const bool isFightDecided = !the<Game>().isTown() && (outcome.isPassed() || outcome.isFailed());
	return isFightDecided || !the<SceneEntry>().isEnterSceneCompleted() || the<StoryMgr>().isPlayingStory();
}

bool areConditionsMet(const Conditions &conditions)
{
	if(!conditions.isAllowedInLessons() && the<GuideManager>().isTeachingFeature())
		return false;

	// While the screen is locked, the player has just requested a screen, which would close the new one at once.
	const bool needsUnlockedScreen = conditions.allowedScreens == noScreen || conditions.opensScreen();
	if(needsUnlockedScreen && the<ScreenLock>().isLocked())
		return false;

	switch(conditions.allowedScreens) {
	case noScreen: return the<UIMgr>().getShowingDlgs().empty();
	case noBlockingScreen: return !the<Screens>().isInterruptionBlocked();
	default: return true;
	}
}
}

void Turns::enqueue(Kind kind, std::function<void()> begin, Check mayBegin)
{
	const auto beginWithoutNode = [begin = std::move(begin)] {
		begin();
		return nullptr;
	};
	enqueueAnnouncement(kind, beginWithoutNode, std::move(mayBegin));
}

void Turns::enqueueAnnouncement(Kind kind, std::function<std::shared_ptr<Node>()> begin, Check mayBegin)
{
	if(CONDITIONS[kind].place == inTown)
		waiting.erase(kind);
	waiting.emplace(kind, Entry{std::move(begin), std::move(mayBegin)});
	if(!queueTimer.isRunning())
		queueTimer = the<Timers>().every(0, [this](double) { startNextEntry(); });
}

void Turns::onArrivedInTown()
{
	arrivedAt = the<Theatre>().engineTime();
	connectionNumber = the<GameSocket>().connectionNumber();
	if(!openedEntry.empty())
		reopenLater(); // the player left the last town before seeing the screen
}

bool Turns::isArrivingInTown() const
{
	constexpr double ARRIVAL_SECONDS = 0.3;
	return the<Theatre>().engineTime() <= arrivedAt + ARRIVAL_SECONDS;
}

// After a lost connection, the server doesn't answer screens until the player has logged in again. And while the reply
// to entering a scene (SceneEntered) is awaited, the player may be about to leave the town.
bool Turns::mayStartEntriesInTown() const
{
	const auto &socket = the<GameSocket>();
	if(!the<Game>().isTown() || isArrivingInTown())
		return false;
	if(socket.get_socket_state() != Connection::connected || socket.connectionNumber() != connectionNumber)
		return false;
	return !socket.isReplyPending(SceneEntered::command);
}

// ---------------------------------------------------------------- starting entries

void Turns::startNextEntry()
{
	if(waiting.empty() && openedEntry.empty())
		return queueTimer.stop();
	if(isQueuePaused())
		return;
	if(!openedEntry.empty() && mayStartEntriesInTown())
		updateOpenedScreen();

	const auto nextEntry = findNextEntry();
	if(nextEntry != waiting.end())
		startEntry(waiting.extract(nextEntry));
}

// Finds the first entry that may start. New functions close all screens and start lessons, so no entry overtakes them.
Turns::Waiting::iterator Turns::findNextEntry()
{
	for(auto it = waiting.begin(); it != waiting.end(); ++it) {
		if(mayStart(it->first, it->second))
			return it;
		if(it->first == functions)
			break;
	}
	return waiting.end();
}

bool Turns::mayStart(Kind kind, const Entry &entry) const
{
	const Conditions &conditions = CONDITIONS[kind];
	const bool isScreenOpening = !openedEntry.empty();
	if(conditions.place == inTown && (isScreenOpening || !mayStartEntriesInTown()))
		return false;
	if(!mayStartBesideShownNode(kind) || !areConditionsMet(conditions))
		return false;
	return !entry.mayBegin || entry.mayBegin();
}

// Whether an entry may start while the node of an earlier entry is still in the middle of the screen.
bool Turns::mayStartBesideShownNode(Kind kind) const
{
	constexpr double SECONDS_BETWEEN_GAINS = 0.3;
	const auto shownNode = shown.lock();
	if(!shownNode || !shownNode->parent())
		return true;

	switch(CONDITIONS[kind].allowedNode) {
	case shortMessage: return CONDITIONS[shownKind].isShortMessage();
	case earlierGain: return shownKind == power && the<Theatre>().engineTime() - shownAt > SECONDS_BETWEEN_GAINS;
	default: return false;
	}
}

void Turns::startEntry(Waiting::node_type entry)
{
	const Kind kind = entry.key();
	const auto oldNode = shown.lock();
	if(oldNode && shownKind == success && kind == success)
		oldNode->remove(); // otherwise the old text would be visible behind the new one

	if(const auto newNode = entry.mapped().begin()) {
		shown = newNode;
		shownKind = kind;
		shownAt = the<Theatre>().engineTime();
	}
	if(CONDITIONS[kind].opensScreen()) {
		openedEntry = std::move(entry);
		openedScreen.onOpened();
	}
}

// ---------------------------------------------------------------- screens that the player may not have seen

void Turns::updateOpenedScreen()
{
	const bool reopensAfterLesson = !CONDITIONS[openedEntry.key()].isAllowedInLessons();
	const auto state = openedScreen.update();
	if(state == OpenedScreen::State::closedByLesson && reopensAfterLesson)
		reopenLater();
	else if(state != OpenedScreen::State::unseen)
		openedEntry = {};
}

// Puts the entry back into the queue, unless there is a newer one of its kind.
void Turns::reopenLater()
{
	if(!waiting.contains(openedEntry.key()))
		waiting.insert(std::move(openedEntry));
	openedEntry = {};
}
