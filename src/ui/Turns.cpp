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
enum Flags {
	SHORT_MESSAGE = 1, // only shows something in the middle of the screen for a moment
	REPLACES_LAST = 2, // removes the node of the last entry of the same kind, which would be visible behind the new one
	NOT_IN_LESSONS = 4,
	OPENS_SCREEN = 8, // opens a screen, which may have to wait for the server
	HOLDS_BACK_OTHERS = 16 // later kinds wait until this entry has started
};

// clang-format off
constexpr struct Conditions {
	Turns::Kind kind;
	Place place;
	AllowedScreens allowedScreens;
	AllowedNode allowedNode;
	int flags = 0;

	bool has(Flags flag) const { return flags & flag; }
} CONDITIONS[] = {
	{Turns::task, anywhere, allScreens, noNode, SHORT_MESSAGE},
	{Turns::success, anywhere, allScreens, shortMessage, SHORT_MESSAGE | REPLACES_LAST},
	{Turns::level, anywhere, allScreens, noNode, SHORT_MESSAGE},
	{Turns::power, anywhere, allScreens, earlierGain, SHORT_MESSAGE},
	{Turns::equipment, inTown, allScreens, noNode},
	{Turns::challenge, inTown, allScreens, shortMessage},
	{Turns::functions, inTown, noScreen, noNode, HOLDS_BACK_OTHERS}, // closes all screens and starts lessons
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
	if(conditions.has(NOT_IN_LESSONS) && the<GuideManager>().isTeachingFeature())
		return false;

	// While the screen is locked, the player has just requested a screen, which would close the new one at once.
	const bool needsUnlockedScreen = conditions.allowedScreens == noScreen || conditions.has(OPENS_SCREEN);
	if(needsUnlockedScreen && the<ScreenLock>().isLocked())
		return false;

	switch(conditions.allowedScreens) {
	case noScreen: return the<UIMgr>().getShowingDlgs().empty();
	case noBlockingScreen: return !the<Screens>().isInterruptionBlocked();
	default: return true;
	}
}
}

void Turns::enqueue(Kind kind, std::function<void()> start, Check condition)
{
	const auto startWithoutNode = [start = std::move(start)] {
		start();
		return nullptr;
	};
	enqueueAnnouncement(kind, startWithoutNode, std::move(condition));
}

void Turns::enqueueAnnouncement(Kind kind, std::function<std::shared_ptr<Node>()> start, Check condition)
{
	if(CONDITIONS[kind].place == inTown)
		waiting.erase(kind);
	waiting.emplace(kind, Entry{std::move(start), std::move(condition)});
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

// Finds the first entry that may start.
Turns::Waiting::iterator Turns::findNextEntry()
{
	for(auto it = waiting.begin(); it != waiting.end(); ++it) {
		if(mayStart(it->first, it->second))
			return it;
		if(CONDITIONS[it->first].has(HOLDS_BACK_OTHERS))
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
	return !entry.condition || entry.condition();
}

// Whether an entry may start while the node of an earlier entry is still in the middle of the screen.
bool Turns::mayStartBesideShownNode(Kind kind) const
{
	constexpr double SECONDS_BETWEEN_GAINS = 0.3;
	const auto shownNode = shown.lock();
	if(!shownNode || !shownNode->parent())
		return true;

	switch(CONDITIONS[kind].allowedNode) {
	case shortMessage: return CONDITIONS[shownKind].has(SHORT_MESSAGE);
	case earlierGain: return shownKind == power && the<Theatre>().engineTime() - shownAt > SECONDS_BETWEEN_GAINS;
	default: return false;
	}
}

void Turns::startEntry(Waiting::node_type entry)
{
	const Kind kind = entry.key();
	const auto oldNode = shown.lock();
	if(oldNode && shownKind == kind && CONDITIONS[kind].has(REPLACES_LAST))
		oldNode->remove();

	if(const auto newNode = entry.mapped().start()) {
		shown = newNode;
		shownKind = kind;
		shownAt = the<Theatre>().engineTime();
	}
	if(CONDITIONS[kind].has(OPENS_SCREEN)) {
		openedEntry = std::move(entry);
		openedScreen.onOpened();
	}
}

// ---------------------------------------------------------------- screens that the player may not have seen

void Turns::updateOpenedScreen()
{
	const bool reopensAfterLesson = CONDITIONS[openedEntry.key()].has(NOT_IN_LESSONS);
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
