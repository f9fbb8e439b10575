/*
 * Queues announcements by kind and shows them when nothing more important is going on. tell starts
 * a poll that calls goOn until the queue is empty; goOn begins at most one piece per call.
 */
#include "ui/News.h"
#include "engine/Theatre.h"
#include "features/story/StoryMgr.h"
#include "scene/BattleCourse.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"

namespace {
constexpr double BETWEEN_GAINS = 0.3; // seconds

bool somethingElseMatters()
{
	const auto &fight = the<BattleCourse>();
	const bool decided = !the<Game>().isTown() && (fight.isPassed() || fight.isFailed());
	return decided || !the<SceneEntry>().isEnterSceneCompleted() || the<StoryMgr>().isPlayingStory();
}
}

void News::tell(Kind of, Piece piece)
{
	waiting.emplace(of, std::move(piece));
	if(watch)
		return;
	// Marks that polling is under way. goOn resets it once the queue is empty, so the next tell
	// starts a new poll.
	watch = std::make_shared<bool>();
	the<Theatre>().poll(watch, [this] { goOn(); });
}

// Gains of power cover each other, and what the player has just done is answered at once.
bool News::mayJoin(Kind next) const
{
	if(next == power)
		return kind == power && the<Theatre>().time() - since > BETWEEN_GAINS;
	return next == success && kind != functions;
}

void News::goOn()
{
	if(waiting.empty())
		return watch.reset();
	const auto next =
		somethingElseMatters() ? waiting.end() : std::find_if(waiting.begin(), waiting.end(), [](auto &it) {
			// Takes the first piece in the order of Kind that may begin; one that has to wait
			// doesn't hold up those behind it.
			return !it.second.mayBegin || it.second.mayBegin();
		});
	if(next == waiting.end())
		return;
	if(const auto earlier = shown.lock(); earlier && earlier->parent()) {
		if(!mayJoin(next->first))
			return;
		if(kind == success) // else its words stand behind these
			earlier->remove();
	}
	const Piece piece = std::move(next->second);
	kind = next->first;
	// Removed before it begins, so a piece that turns out to be outdated isn't tried again.
	waiting.erase(next);
	since = the<Theatre>().time();
	shown = piece.begin();
}
