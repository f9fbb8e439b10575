#include "core/Enums.h"
#include "gameserver/Company.h"
#include "gameserver/FlagBattle.h"
#include "gameserver/Guilds.h"
#include "gameserver/Progress.h"
#include "gameserver/Rooms.h"

// Matchmaking for the flag battle. Players search alone or as a team, and are matched with others who search. Bots take
// the places that stay empty.
namespace {
constexpr double SEARCH_SECONDS = 5; // after this time, bots take the places that are still free

struct FlagBattleSearch { // the search of a single player, or of a team, stored with its leader
	double since = 0; // on the wall clock; 0 for no search
};

// ---------------------------------------------------------------- forming the two sides

FlagSide searchGroup(Player &leader)
{
	const auto room = Room::of(leader);
	if(!room)
		return {&leader};

	FlagSide group;
	for(auto &seat : room->seats)
		group.push_back(seat.player);
	return group;
}

int searchDeposit(Player &leader)
{
	const auto room = Room::of(leader);
	return room ? room->deposit : 0;
}

bool containsPlayer(const FlagSides &sides, const Player &player)
{
	return std::ranges::any_of(sides, [&](auto &side) { return std::ranges::count(side, &player) > 0; });
}

// Adds a group of players to one side, if possible to the second one, where they fight against the leader.
void addSearchGroup(FlagSides &sides, const FlagSide &group)
{
	for(int side : {1, 0})
		if(sides[side].size() + group.size() <= FLAG_TEAM_SIZE) {
			sides[side].insert(sides[side].end(), group.begin(), group.end());
			return;
		}
}

// Teams stay together, on opposite sides if possible. Single players and then bots take any free place.
FlagSides formSides(Player &leader)
{
	FlagSides sides{searchGroup(leader), FlagSide()};
	for(auto &player : leader.server.onlinePlayers()) {
		const bool isSearching = player->data<FlagBattleSearch>().since > 0;
		if(isSearching && !containsPlayer(sides, *player) && searchDeposit(*player) == searchDeposit(leader))
			addSearchGroup(sides, searchGroup(*player));
	}

	for(auto &bot : bots(leader.server))
		for(auto &side : sides)
			if(side.size() < FLAG_TEAM_SIZE && !bot->line && !containsPlayer(sides, *bot) && !Room::of(*bot))
				side.push_back(bot.get());
	return sides;
}

void endSearchWithFight(Player &leader)
{
	FlagMatch match{.sides = formSides(leader), .isGolden = searchDeposit(leader) > 0};
	for(auto &side : match.sides)
		for(Player *fighter : side) {
			fighter->data<FlagBattleSearch>() = {};
			if(const auto room = Room::of(*fighter))
				room->removeAllMembers();
			if(match.isGolden && fighter->line && pay(*fighter, RewardType::eGold, FLAG_DEPOSIT))
				match.depositPayers.insert(fighter->id);
		}
	startFlagBattle(leader.server, match);
}

void updateSearch(Player &player)
{
	const auto room = Room::of(player);
	if(room && !room->inFight) // The leader's last team may have broken up during its search.
		return;
	Player &leader = room ? room->leader() : player;
	const double searchStart = leader.data<FlagBattleSearch>().since;
	if(searchStart && now() >= searchStart + SEARCH_SECONDS)
		endSearchWithFight(leader);
}

// ---------------------------------------------------------------- requests

void startTeamSearch(const std::shared_ptr<Room> &room)
{
	room->leader().data<FlagBattleSearch>() = {now()};
	room->inFight = true; // nobody can join the room any more
	room->sendToMembers(TeamFlagMatchingStarted{});
}

SoloFlagMatchingStarted searchAlone(Player &player, const StartSoloFlagMatching &)
{
	enum Refusal : uint8_t { ALREADY_IN_TEAM = 1, CLOSED };
	if(Room::of(player))
		return {ALREADY_IN_TEAM};
	if(!isFlagBattleOpen())
		return {CLOSED};

	player.data<FlagBattleSearch>() = {now()};
	return {};
}

SoloFlagMatchingStopped stopSearchAlone(Player &player, const StopSoloFlagMatching &)
{
	player.data<FlagBattleSearch>() = {};
	return {};
}

std::optional<TeamFlagMatchingStarted> searchWithTeam(Player &player, const StartTeamFlagMatching &)
{
	enum Refusal : uint8_t { NOT_LEADER = 1, TOO_FEW_MEMBERS, MEMBER_NOT_READY, CLOSED };
	const auto room = Room::of(player);
	if(!room || &room->leader() != &player)
		return TeamFlagMatchingStarted{NOT_LEADER};
	if(room->seats.size() < FLAG_TEAM_SIZE)
		return TeamFlagMatchingStarted{TOO_FEW_MEMBERS};
	for(auto &seat : room->seats)
		if(seat.player != &player && !seat.ready)
			return TeamFlagMatchingStarted{MEMBER_NOT_READY};
	if(!isFlagBattleOpen())
		return TeamFlagMatchingStarted{CLOSED};

	startTeamSearch(room);
	return {}; // the reply was already sent to the whole team
}

std::optional<TeamFlagMatchingStopped> stopSearchWithTeam(Player &player, const StopTeamFlagMatching &)
{
	const auto room = Room::of(player);
	if(!room) { // a leader closes the room first when called to another scene
		player.data<FlagBattleSearch>() = {};
		return TeamFlagMatchingStopped{};
	}

	room->leader().data<FlagBattleSearch>() = {};
	room->inFight = false;
	room->sendToMembers(TeamFlagMatchingStopped{});
	if(!isHuman(room->leader()))
		room->setReady(player, false); // otherwise the bot would search again at once
	return {}; // the reply was already sent to the whole team
}

GuildInvitedToFlagBattle inviteGuild(Player &player, const InviteGuildToFlagBattle &)
{
	enum Refusal : uint8_t { NO_GUILD = 6 };
	const auto guild = Guild::of(player);
	if(!guild)
		return {NO_GUILD};

	InviteTeammates invitation{.sys_type = TeamSysType::team_3v3, .invite_type = InviteType::friends};
	for(auto &member : guild->members)
		if(member.player != &player)
			invitation.player_id_list.push_back(member.player->id);
	return {sendInvitations(player, invitation).ret};
}

const RoomKind teams(TeamSysType::team_3v3, {.seatCount = int(FLAG_TEAM_SIZE), .start = startTeamSearch});

const Feature flagSearch([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) { player.data<FlagBattleSearch>() = {}; });
	server.callOnPlayerTick(updateSearch);
	server.answer<StartSoloFlagMatching>(searchAlone);
	server.answer<StopSoloFlagMatching>(stopSearchAlone);
	server.answer<StartTeamFlagMatching>(searchWithTeam);
	server.answer<StopTeamFlagMatching>(stopSearchWithTeam);
	server.answer<InviteGuildToFlagBattle>(inviteGuild);
});
}
