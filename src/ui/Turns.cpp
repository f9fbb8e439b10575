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
enum Place { anywhere, inTown };
// Which screens may be open when an entry starts. `noBlockingScreen`: those without `DialogUI::blocksInterruptions`.
enum AllowedScreens { allScreens, noBlockingScreen, noScreen };
// OPENS_SCREEN: opens a screen, which may have to wait for the server.
enum Flags { NOT_IN_LESSONS = 1, OPENS_SCREEN = 2 };

// clang-format off
constexpr struct Conditions {
	Turns::Kind kind;
	Place place;
	AllowedScreens allowedScreens;
	int flags = 0;

	bool isAllowedInLessons() const { return !(flags & NOT_IN_LESSONS); }
	bool opensScreen() const { return flags & OPENS_SCREEN; }
} CONDITIONS[] = {
	{Turns::task, anywhere, allScreens},
	{Turns::success, anywhere, allScreens},
	{Turns::level, anywhere, allScreens},
	{Turns::power, anywhere, allScreens},
	{Turns::equipment, inTown, allScreens},
	{Turns::challenge, inTown, allScreens},
	{Turns::functions, inTown, noScreen},
	{Turns::lesson, inTown, noBlockingScreen, NOT_IN_LESSONS},
	{Turns::followUp, inTown, noBlockingScreen, NOT_IN_LESSONS},
	{Turns::demon, inTown, noBlockingScreen, NOT_IN_LESSONS | OPENS_SCREEN},
	{Turns::spirits, inTown, noBlockingScreen, NOT_IN_LESSONS | OPENS_SCREEN},
	{Turns::wings, inTown, noBlockingScreen, NOT_IN_LESSONS | OPENS_SCREEN},
	{Turns::greeting, inTown, noScreen, OPENS_SCREEN},
	{Turns::delivery, inTown, noBlockingScreen},
	{Turns::errand, inTown, noBlockingScreen, NOT_IN_LESSONS},
};
// clang-format on
static_assert(std::size(CONDITIONS) == Turns::errand + 1 && std::ranges::is_sorted(CONDITIONS, {}, &Conditions::kind));

bool isQueuePaused()
{
	const auto &fight = the<BattleCourse>();
	const bool isFightDecided = !the<Game>().isTown() && (fight.isPassed() || fight.isFailed());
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

// Whether an entry may start while the node of an earlier entry is still in the middle of the screen. Only these may:
// - a gain of power, if the node shows an earlier gain of power
// - success messages, challenges and the kinds after `functions`, if the node's kind comes before `equipment`
bool Turns::mayStartBesideShownNode(Kind nextKind) const
{
	constexpr double SECONDS_BETWEEN_GAINS = 0.3;
	const auto shownNode = shown.lock();
	if(!shownNode || !shownNode->parent())
		return true;
	if(nextKind == power)
		return shownKind == power && the<Theatre>().engineTime() - shownAt > SECONDS_BETWEEN_GAINS;
	return (nextKind == success || nextKind == challenge || nextKind > functions) && shownKind < equipment;
}

// Finds the first entry that may start. New functions close all screens and start lessons, so no entry overtakes them.
Turns::Waiting::iterator Turns::findNextEntry()
{
	const bool isScreenOpening = !openedEntry.empty();
	const bool mayStartTownEntries = mayStartEntriesInTown() && !isScreenOpening;
	const auto mayStart = [&](Kind kind, const Entry &entry) {
		const Conditions &conditions = CONDITIONS[kind];
		if(conditions.place == inTown && !mayStartTownEntries)
			return false;
		if(!mayStartBesideShownNode(kind) || !areConditionsMet(conditions))
			return false;
		return !entry.mayBegin || entry.mayBegin();
	};

	for(auto it = waiting.begin(); it != waiting.end(); ++it) {
		if(mayStart(it->first, it->second))
			return it;
		if(it->first == functions)
			break;
	}
	return waiting.end();
}

// Forgets the last entry that opened a screen, if the player has seen that screen. If a lesson or new functions came
// first, the screen opens again later.
void Turns::updateOpenedEntry()
{
	constexpr double SECONDS_TO_NOTICE = 1; // after this time, the player has seen the screen
	if(openedEntry.empty())
		return;

	const double now = the<Theatre>().engineTime();
	const bool hasSeenScreen = now - openedAt > SECONDS_TO_NOTICE || the<Input>().lastTouch().time > openedAt;
	if(the<ScreenLock>().isLocked()) {
		openedAt = now; // the screen still waits for the server
	} else if(hasSeenScreen) {
		openedEntry = {};
	} else if(the<UIMgr>().getShowingDlgs().empty()) { // the screen was empty or has been closed
		const bool isOvertaken = the<GuideManager>().isTeachingFeature() || the<OpenFunction>().isShowingOpenFunction();
		if(isOvertaken && !CONDITIONS[openedEntry.key()].isAllowedInLessons())
			requeueUnseenScreen();
		openedEntry = {};
	}
}

void Turns::startNextEntry()
{
	if(waiting.empty() && openedEntry.empty())
		return queueTimer.stop();
	if(isQueuePaused())
		return;
	if(mayStartEntriesInTown())
		updateOpenedEntry();
	const auto nextEntry = findNextEntry();
	if(nextEntry == waiting.end())
		return;

	const bool replacesSuccess = shownKind == success && nextEntry->first == success;
	if(replacesSuccess)
		if(const auto oldText = shown.lock())
			oldText->remove(); // otherwise the old text would be visible behind the new one

	auto startedEntry = waiting.extract(nextEntry);
	const Kind kind = startedEntry.key();
	const double now = the<Theatre>().engineTime();
	if(const auto newNode = startedEntry.mapped().begin()) {
		shown = newNode;
		shownKind = kind;
		shownAt = now;
	}
	if(CONDITIONS[kind].opensScreen()) {
		openedEntry = std::move(startedEntry);
		openedAt = now;
	}
}
