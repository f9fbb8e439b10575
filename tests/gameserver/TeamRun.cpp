#include "gameserver/TeamRun.h"
#include "core/Enums.h"
#include "gameserver/Skills.h"
#include "gameserver/Town.h"

namespace {
constexpr double MAX_LOADING_SECONDS = 15; // the most seconds that a team waits until everybody has loaded the map

void updateTeamRun(Player &player)
{
	if(const auto run = TeamRun::of(player))
		run->update();
}

const Feature teamRuns([](GameServer &server) { server.callOnPlayerTick(updateTeamRun); });
}

std::shared_ptr<TeamRun> TeamRun::of(Player &player)
{
	return player.data<std::shared_ptr<TeamRun>>();
}

Battle::FoeFactors foeFactors(int difficulty)
{
	constexpr Battle::FoeFactors BY_DIFFICULTY[] = {{1, 1}, {1.7, 1.25}, {2.6, 1.5}};
	const int knownDifficulty = std::clamp<int>(difficulty, 1, std::size(BY_DIFFICULTY));
	return BY_DIFFICULTY[knownDifficulty - 1];
}

void TeamRun::enterMap(ObjId scene, Battle::FoeFactors foes)
{
	mapCount++;
	enteredAt = now();
	fightStart = 0;
	fightStarted = false;

	const auto oldBattle = std::exchange(battle, std::make_shared<Battle>(room->leader().server, scene, foes));
	if(oldBattle)
		oldBattle->onPlayerLeft = {};
	subscribeToBattle();
	onMapCreated();
	battle->sendToHost(SetMonstersActive{}); // the monsters stand still until the fight begins

	for(auto &seat : room->seats) {
		const bool isBot = !seat.player->line;
		seat.ready = isBot; // for the next fight players have to get ready again, but not bots
		if(isBot) {
			fightersOut.erase(seat.player->id); // bots recover between maps
			addBot(*seat.player);
		} else if(!oldBattle || Battle::of(*seat.player) == oldBattle.get()) // otherwise the player has left the run
			addPlayer(*seat.player, oldBattle.get());
	}
}

void TeamRun::subscribeToBattle()
{
	battle->on<FighterDied>([this](const FighterDied &death) {
		if(death.instance_type == ObjType::eRole)
			onFighterOut(death.instance_id);
	});
	battle->on<HostedDungeonWon>([this](const HostedDungeonWon &) { onMapCleared(); });
	battle->onPlayerLeft = [this](Player &player) {
		const auto alive = shared_from_this(); // the players own the run
		onPlayerLeft(player);
	};
}

Battle::Entry TeamRun::entryPosition(const Player &player) const
{
	constexpr int16_t FIRST_X = 200, DISTANCE_X = 70, Y = 70;
	const auto seat = std::ranges::find(room->seats, &player, &Room::Seat::player);
	const int seatIndex = seat - room->seats.begin();
	return {.x = int16_t(FIRST_X + DISTANCE_X * seatIndex), .y = Y};
}

// Life isn't restored between maps, and a defeated player stays a ghost. `oldBattle` is null on the first map.
void TeamRun::addPlayer(Player &player, Battle *oldBattle)
{
	Battle::Entry entry = entryPosition(player);
	if(oldBattle)
		entry.remainingLife = oldBattle->currentLife(player.id);
	battle->join(player, entry);
	player.data<std::shared_ptr<TeamRun>>() = shared_from_this();
}

// Adds a bot, as strong as one of the players in the team.
void TeamRun::addBot(Player &bot)
{
	DATA_SCENE_USER fighter = makeSceneUser(bot);
	const auto entry = entryPosition(bot);
	fighter.x = entry.x;
	fighter.y = entry.y;
	fighter.mount_id = 0;
	fighter.battle_attr = bot.role.ba;
	for(auto &seat : room->seats)
		if(seat.player->line)
			fighter.battle_attr = seat.player->role.ba;
	battle->join(fighter);
}

void TeamRun::update()
{
	const double currentTime = now();
	const bool canStart = battle->haveAllLoaded() || currentTime >= enteredAt + MAX_LOADING_SECONDS;
	if(!fightStart && canStart)
		fightStart = currentTime + (showsStartSign() ? START_SIGN_SECONDS : 0);
	if(!fightStart || fightStarted || currentTime < fightStart)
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
	if(decided)
		return;
	for(auto &seat : room->seats)
		if(!fightersOut.contains(seat.player->id))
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
