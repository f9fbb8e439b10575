/*
 * Shows the alert for a boss and later plays the voice of one boss, until a monster with the same
 * table id is killed. announceBoss() schedules playVoice(), which picks the boss and subscribes to
 * kills.
 */
#include "scene/map/BossVoice.h"
#include "battle/fighter/Obj.h"
#include "config/tables/MonsterCfg.h"
#include "core/Scheduler.h"
#include "core/SoundManager.h"
#include "core/Texts.h"
#include "hud/BattleCues.h"
#include "scene/SceneEntry.h"
#include "scene/SceneEvents.h"
#include "scene/actors/Monster.h"
#include "scene/map/Areas.h"
#include <algorithm>

namespace {
// Bosses with a voice come first, and among them the one with the highest level.
bool speaksBefore(const MonsterRow *a, const MonsterRow *b)
{
	const bool haveBothVoices = a->role_audio > 0 && b->role_audio > 0;
	// If one of them has no voice, the larger role_audio decides: a boss with audio 7 comes before
	// one with audio 0, whatever their levels.
	return haveBothVoices ? a->lvl > b->lvl : a->role_audio > b->role_audio;
}
}

void BossVoice::announceBoss(const Area &area, std::vector<const MonsterRow *> bosses)
{
	if(area.bossAlert.empty())
		return;
	auto parts = split(area.bossAlert, ",");
	// Fills up missing parts with empty strings, so that all three indexes exist.
	parts.resize(3);
	showBossAlert(parts[0], parts[1], parts[2]);

	constexpr double DELAY_SECONDS = 1.5;
	const auto playLater = [this, id = area.oneForAll, bosses = std::move(bosses)] { playVoice(id, bosses); };
	the<Scheduler>().delayCall(the<SceneEntry>().whileInScene(playLater), DELAY_SECONDS);
}

void BossVoice::playVoice(int oneForAll, std::vector<const MonsterRow *> bosses)
{
	// Ends the wait for an earlier boss, even if no new one is found.
	killed = {};
	const MonsterRow *boss = oneForAll ? the<MonsterCfg>().get(oneForAll) : nullptr;
	std::stable_sort(bosses.begin(), bosses.end(), speaksBefore);
	if(!boss && !bosses.empty())
		boss = bosses.front();
	if(!boss)
		return;

	bossId = boss->id;
	soundEffect = the<SoundManager>().playBossEffect(boss->role_audio);
	killed = the<Event>().Register(ON_MONSTER_KILLED, [this](Monster &monster) {
		if(monster.mTpltID != bossId)
			return;
		the<SoundManager>().stopEffect(soundEffect);
		killed = {};
	});
}
