#include "ui/News.h"
#include "engine/Theatre.h"
#include "engine/Touch.h"
#include "features/story/StoryMgr.h"
#include "scene/BattleCourse.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"

namespace {
constexpr double READ = 1.1, SEEN = 0.4; // seconds, while others wait, and until a tap counts

bool somethingElseMatters()
{
	const auto &fight = the<BattleCourse>();
	const bool decided = !the<Game>().isTown() && (fight.isPassed() || fight.isFailed());
	return decided || !the<SceneEntry>().isEnterSceneCompleted() || the<StoryMgr>().isPlayingStory();
}
}

void News::tell(Kind of, Piece piece)
{
	waiting[of] = std::move(piece);
	if(!watch) {
		watch = std::make_shared<bool>();
		the<Theatre>().poll(watch, [this] { goOn(); });
	}
	if(kind == of)
		since = 0;
}

bool News::showing() const
{
	const auto node = shown.lock();
	return node && node->parent();
}

void News::goOn()
{
	const auto next = somethingElseMatters() ? waiting.end() : std::find_if(waiting.begin(), waiting.end(), [](auto &it) {
		return !it.second.mayBegin || it.second.mayBegin();
	});
	if(showing()) {
		if(kind == functions || next == waiting.end() || the<Theatre>().time() - since < READ)
			return;
		shown.lock()->remove();
	}
	if(waiting.empty())
		return watch.reset();
	if(next == waiting.end())
		return;
	const Piece piece = std::move(next->second);
	kind = next->first;
	waiting.erase(next);
	since = the<Theatre>().time();
	const auto node = piece.begin();
	shown = node;
	if(node && kind != functions)
		node->listen({.began = [this](const Touch &) {
			if(the<Theatre>().time() - since > SEEN)
				shown.lock()->remove();
			return false;
		}});
}
