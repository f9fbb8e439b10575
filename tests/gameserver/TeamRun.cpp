#include "gameserver/TeamRun.h"
#include "core/Enums.h"
#include "core/WallClock.h"
#include "gameserver/Skills.h"
#include "gameserver/Town.h"

namespace {
constexpr double MAX_LOADING_SECONDS = 15; // the most seconds that a team waits until everybody has loaded the map

const Feature teamRuns([](GameServer &server) {
	server.callOnPlayerTick([](Player &player) {
		if(const auto run = TeamRun::of(player))
			run->update();
	});
});
}

std::shared_ptr<TeamRun> TeamRun::of(Player &player)
{
	return player.data<std::shared_ptr<TeamRun>>();
}

Battle::FoeFactors foeFactors(int difficulty)
{
	constexpr Battle::FoeFactors TIMES[] = {{1, 1}, {1.7, 1.25}, {2.6, 1.5}};
	return TIMES[std::clamp<int>(difficulty, 1, std::size(TIMES)) - 1];
}

void TeamRun::enterMap(ObjId scene, Battle::FoeFactors foes)
{
	mapCount++;
	enteredAt = the<WallClock>().now();
	fightStart = 0;
	fightStarted = false;
	const auto oldBattle = std::exchange(battle, std::make_shared<Battle>(room->leader().server, scene, foes));
	if(oldBattle)
		oldBattle->onPlayerLeft = {};
	battle->on<FighterDied>([this](const FighterDied &death) {
		if(death.instance_type == ObjType::eRole)
			onFighterOut(death.instance_id);
	});
	battle->on<HostedDungeonWon>([this](const HostedDungeonWon &) { onMapCleared(); });
	battle->onPlayerLeft = [this](Player &who) {
		const auto alive = shared_from_this();
		onPlayerLeft(who);
	};
	onMapCreated();
	battle->sendToHost(SetMonstersActive{}); // the monsters stand still until the fight begins
	for(auto &seat : room->seats) {
		seat.ready = !seat.player->line; // for the next fight players have to get ready again, but not bots
		if(!seat.player->line) {
			fightersOut.erase(seat.player->id); // bots recover between maps
			addBot(*seat.player);
			continue;
		}
		if(oldBattle && Battle::of(*seat.player) != oldBattle.get())
			continue; // this player has left the run
		Battle::Entry at = entryPosition(*seat.player);
		if(oldBattle)
			// Life isn't restored between maps, and a defeated player stays a ghost.
			at.remainingLife = oldBattle->currentLife(seat.player->id);
		battle->join(*seat.player, at);
		seat.player->data<std::shared_ptr<TeamRun>>() = shared_from_this();
	}
}

Battle::Entry TeamRun::entryPosition(const Player &player) const
{
	constexpr int16_t FIRST_X = 200, APART = 70, Y = 70;
	const auto seat = std::ranges::find(room->seats, &player, [](auto &it) { return it.player; });
	return {.x = int16_t(FIRST_X + APART * (seat - room->seats.begin())), .y = Y};
}

// Adds a bot, as strong as one of the players in the team.
void TeamRun::addBot(Player &bot)
{
	DATA_SCENE_USER fighter = makeSceneUser(bot);
	const auto at = entryPosition(bot);
	fighter.x = at.x;
	fighter.y = at.y;
	fighter.mount_id = 0;
	fighter.battle_attr = bot.role.ba;
	for(auto &seat : room->seats)
		if(seat.player->line)
			fighter.battle_attr = seat.player->role.ba;
	battle->join(fighter);
}

void TeamRun::update()
{
	const double now = the<WallClock>().now();
	if(!fightStart && (battle->haveAllLoaded() || now >= enteredAt + MAX_LOADING_SECONDS))
		fightStart = now + (showsStartSign() ? START_SIGN_SECONDS : 0);
	if(!fightStart || fightStarted || now < fightStart)
		return;
	fightStarted = true;
	battle->sendToHost(SetMonstersActive{.flag = 1});
	for(auto &seat : room->seats)
		if(!seat.player->line)
			battle->activateBot(seat.player->id, skillsOf(*seat.player));
}

void TeamRun::onFighterOut(ObjId fighterId)
{
	fightersOut.insert(fighterId);
	if(decided ||
	   !std::ranges::all_of(room->seats, [this](auto &seat) { return fightersOut.contains(seat.player->id); }))
		return;
	decided = true;
	onTeamDefeated();
}

bool TeamRun::hasPlayers() const
{
	return std::ranges::any_of(room->seats, [this](auto &seat) { return of(*seat.player).get() == this; });
}

void TeamRun::onPlayerLeft(Player &player)
{
	player.data<std::shared_ptr<TeamRun>>() = nullptr;
	if(Room::of(player) == room)
		room->sendMemberList(player);
	onFighterOut(player.id);
	if(!hasPlayers())
		room->onFightEnded();
}
