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
constexpr double AFTER = 1.5; // seconds from the announcement to the voice

// Bosses with a voice come first, and among them the one with the highest level.
bool speaksBefore(const MonsterRow *a, const MonsterRow *b)
{
	const bool voices = a->role_audio > 0 && b->role_audio > 0;
	return voices ? a->lvl > b->lvl : a->role_audio > b->role_audio;
}
}

void BossVoice::announceBoss(const Area &area, std::vector<const MonsterRow *> bosses)
{
	if(area.bossAlert.empty())
		return;
	auto parts = split(area.bossAlert, ",");
	parts.resize(3);
	showBossAlert(parts[0], parts[1], parts[2]);
	const auto voice = [this, id = area.oneForAll, bosses = std::move(bosses)] { playVoice(id, bosses); };
	the<Scheduler>().delayCall(the<SceneEntry>().whileInScene(voice), AFTER);
}

void BossVoice::playVoice(int oneForAll, std::vector<const MonsterRow *> bosses)
{
	killed = {};
	const MonsterRow *who = oneForAll ? the<MonsterCfg>().get(oneForAll) : nullptr;
	std::stable_sort(bosses.begin(), bosses.end(), speaksBefore);
	if(!who && !bosses.empty())
		who = bosses.front();
	if(!who)
		return;
	boss = who->id;
	effect = the<SoundManager>().playBossEffect(who->role_audio);
	killed = the<Event>().Register(ON_MONSTER_KILLED, [this](Monster &monster) {
		if(monster.mTpltID != boss)
			return;
		the<SoundManager>().stopEffect(effect);
		killed = {};
	});
}
