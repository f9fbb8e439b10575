#include "gameserver/Rooms.h"
#include "core/Enums.h"
#include "gameserver/Battle.h"
#include "gameserver/Company.h"
#include "gameserver/Guilds.h"
#include "gameserver/Progress.h"
#include "gameserver/Skills.h"
#include "gameserver/TeamRun.h"
#include "gameserver/Town.h"

namespace {
// Waiting times in seconds. SEAT_KEPT_FOR replaces BOT_TAKES_SEAT_AFTER while players without a room might join. After
// MATCHED_AFTER, a search for a team no longer waits for another player who searches.
constexpr double BOT_TAKES_SEAT_AFTER = 4, SEAT_KEPT_FOR = 25, BOT_READY_AFTER = 1.5, BOT_STARTS_AFTER = 3,
				 BOT_INVITES_AFTER = 10, MATCHED_AFTER = 6;
constexpr uint8_t ADDED = 1, CHANGED = 2, REMOVED = 3; // changes in the list of rooms
constexpr uint8_t JOINED = 1, READY = 2, LEFT = 3; // changes in the player's own room
enum JoinRefusal : uint8_t { GONE = 1, FULL, TOO_LOW, NO_TIMES, HAS_TEAM, IN_FIGHT };
constexpr uint8_t NO_DEPOSIT = 104;
constexpr int DEPOSIT = 10; // gold that each player pays for a golden match
enum CreateRefusal : uint8_t { IN_TEAM = 1, LOW, SPENT };
enum ReadyRefusal : uint8_t { NOT_IN_TEAM = 1, TIMES_USED = 3 };
enum LeaveRefusal : uint8_t { NOT_THERE = 1, HAS_BEGUN };
enum StartRefusal : uint8_t { NOT_LEADER = 1, NOT_READY, SOMEBODY_SPENT, SOMEBODY_FIGHTS = 5 };

struct RoomListViewer { // a player who looks at the list of rooms or waits for an invitation
	int type = 0;
	bool getsChanges = false; // whether the client is told when the list of rooms changes
	double invitationTime = 0; // when a bot will invite the player; 0 for never
};

struct Search { // a player's search for a team, which the server puts together
	int type = 0;
	std::vector<int> barriers; // barriers that the player wants to play; empty without a search
	double since = 0;
};

std::vector<std::shared_ptr<Room>> allRooms(GameServer &server, int type)
{
	std::vector<std::shared_ptr<Room>> all;
	for(auto &[account, roles] : server.rolesByAccount())
		for(auto &player : roles)
			if(const auto room = Room::of(*player); room && room->type == type && &room->leader() == player.get())
				all.push_back(room);
	return all;
}

std::shared_ptr<Room> findRoom(GameServer &server, int type, int id)
{
	for(auto &room : allRooms(server, type))
		if(room->id == id)
			return room;
	return nullptr;
}

int seatCount(const Room &room)
{
	return RoomKind::rulesFor(room.type)->seatCount;
}

// ---------------------------------------------------------------- building records for messages

DATA_TEAM_INFO_DETAIL makeRoomDetails(const Room &room)
{
	DATA_TEAM_INFO_DETAIL details{.id = room.id, .leader_id = room.leader().id, .barrier_id = room.barrier};
	for(auto &seat : room.seats)
		details.team_members.push_back(makeTeamMember(*seat.player, seat.ready));
	details.team_members.resize(seatCount(room));
	return details;
}

DATA_TEAM_INFO_BRIEF makeRoomSummary(const Room &room)
{
	return {.id = room.id,
			.leader_name = room.leader().role.ga.name,
			.max_num = uint8_t(seatCount(room)),
			.num = uint8_t(room.seats.size()),
			.barrier_id = room.barrier};
}

void sendRoomChange(GameServer &server, const Room &room, uint8_t change)
{
	for(auto &player : server.onlinePlayers())
		if(const auto &viewer = player->data<RoomListViewer>(); viewer.getsChanges && viewer.type == room.type)
			player->push(TeamRoomListChanged{uint8_t(room.type), change, makeRoomSummary(room)});
}

// ---------------------------------------------------------------- joining and leaving

void takeSeat(const std::shared_ptr<Room> &room, Player &player)
{
	room->seats.push_back({&player, false, now()});
	player.data<std::shared_ptr<Room>>() = room;
	player.data<Search>() = {}; // ends the search
}

std::shared_ptr<Room> openRoom(Player &leader, int type, int barrier)
{
	const auto room = std::make_shared<Room>();
	room->id = leader.id.lower32Bits();
	room->type = type;
	room->barrier = barrier;
	takeSeat(room, leader);
	sendRoomChange(leader.server, *room, ADDED);
	return room;
}

void joinRoom(const std::shared_ptr<Room> &room, Player &player)
{
	takeSeat(room, player);
	room->sendToMembers(
		OwnTeamRoomChanged{.sys_type = uint8_t(room->type), .flag = JOINED, .member = makeTeamMember(player, false)},
		&player);
	sendRoomChange(player.server, *room, CHANGED);
}

// If the leader leaves, the room is closed.
void leaveOrCloseRoom(Player &player)
{
	const auto room = std::exchange(player.data<std::shared_ptr<Room>>(), nullptr);
	if(&room->leader() == &player) {
		sendRoomChange(player.server, *room, REMOVED);
		room->sendToMembers(RemovedFromTeamRoom{.sys_type = uint8_t(room->type),
												.team_id = room->id,
												.leader_name = player.role.ga.name},
							&player);
		for(auto &seat : room->seats)
			seat.player->data<std::shared_ptr<Room>>() = nullptr;
		return;
	}
	std::erase_if(room->seats, [&](auto &seat) { return seat.player == &player; });
	room->seats.back().waitingSince = now(); // restarts the waiting time after which a bot takes the free seat
	room->sendToMembers(OwnTeamRoomChanged{.sys_type = uint8_t(room->type), .flag = LEFT, .member_id = player.id});
	sendRoomChange(player.server, *room, CHANGED);
}

// Removes offline players from their rooms. While their team is in a fight, they keep their seat, so that they can
// return to the fight.
void removeOfflinePlayers(GameServer &server)
{
	const auto fights = [](auto &seat) { return TeamRun::of(*seat.player) != nullptr; };
	for(auto &[account, roles] : server.rolesByAccount())
		for(auto &player : roles)
			if(const auto room = Room::of(*player);
			   room && !player->line && isHuman(*player) && std::ranges::none_of(room->seats, fights))
				leaveOrCloseRoom(*player);
}

uint8_t refusalToJoin(Player &player, const Room *room)
{
	if(!room)
		return GONE;
	const auto &rules = *RoomKind::rulesFor(room->type);
	if(Room::of(player))
		return HAS_TEAM;
	if(room->inFight)
		return IN_FIGHT;
	if(std::ssize(room->seats) >= rules.seatCount)
		return FULL;
	if(rules.requiredLevel && player.role.ga.lv < rules.requiredLevel(room->barrier))
		return TOO_LOW;
	if(*currencyAmount(player, RewardType::eGold) < room->deposit)
		return NO_DEPOSIT;
	return rules.hasNoEntries && rules.hasNoEntries(player, room->barrier) ? NO_TIMES : 0;
}

template <class Reply, class Asked> Reply answerJoinRequest(Player &player, const Asked &asked)
{
	const auto room = findRoom(player.server, asked.sys_type, asked.team_id);
	if(const uint8_t refused = refusalToJoin(player, room.get()))
		return {asked.sys_type, refused};
	joinRoom(room, player);
	return {asked.sys_type, 0, makeRoomDetails(*room)};
}

TeamRoomCreated createRoom(Player &player, const CreateTeamRoom &asked)
{
	const auto *rules = RoomKind::rulesFor(asked.sys_type);
	if(!rules || Room::of(player))
		return {asked.sys_type, IN_TEAM};
	if(rules->requiredLevel && player.role.ga.lv < rules->requiredLevel(asked.barrier_id))
		return {asked.sys_type, LOW};
	if(rules->hasNoEntries && rules->hasNoEntries(player, asked.barrier_id))
		return {asked.sys_type, SPENT};
	if(const uint8_t refused = rules->refusalForLeader ? rules->refusalForLeader(player, asked) : 0)
		return {asked.sys_type, refused};
	const int deposit = asked.need_gold ? DEPOSIT : 0;
	if(*currencyAmount(player, RewardType::eGold) < deposit)
		return {asked.sys_type, NO_DEPOSIT};
	const auto room = openRoom(player, asked.sys_type, asked.barrier_id);
	room->deposit = deposit;
	room->request = asked;
	return {asked.sys_type, 0, makeRoomDetails(*room)};
}

uint8_t startFight(Player &player, const std::shared_ptr<Room> &room)
{
	if(!room || &room->leader() != &player)
		return NOT_LEADER;
	if(room->inFight)
		return SOMEBODY_FIGHTS;
	const auto &rules = *RoomKind::rulesFor(room->type);
	for(auto &seat : room->seats) {
		if(&seat != room->seats.data() && !seat.ready)
			return NOT_READY;
		if(seat.player->line && rules.hasNoEntries && rules.hasNoEntries(*seat.player, room->barrier))
			return SOMEBODY_SPENT;
	}
	if(const uint8_t refused =
		   player.line && rules.refusalForLeader ? rules.refusalForLeader(player, room->request) : 0)
		return refused;
	room->inFight = true;
	sendRoomChange(player.server, *room, REMOVED);
	room->sendToMembers(TeamFightStarted{uint8_t(room->type)});
	rules.start(room);
	return 0;
}

// Sends the new state to all members, including this one, so that everybody sees the same.
void setReady(Room &room, Room::Seat &seat, bool ready)
{
	seat.ready = ready;
	room.sendToMembers(OwnTeamRoomChanged{
		.sys_type = uint8_t(room.type), .flag = READY, .member_id = seat.player->id, .ready_state = ready});
}

// ---------------------------------------------------------------- bots

bool isFreeBot(const std::shared_ptr<Player> &player)
{
	return !player->line && toPlayerCard(*player).online_flag && !Room::of(*player);
}

// Returns a free bot. The player's friends come last, because the player may want to invite them. Bots whom the leader
// has removed from this room don't come back.
std::shared_ptr<Player> findFreeBot(GameServer &server, const Room *room = nullptr)
{
	const auto all = bots(server);
	const auto it = std::find_if(all.rbegin(), all.rend(), [&](auto &person) {
		return isFreeBot(person) && !(room && room->removedPlayers.contains(person->id));
	});
	return it == all.rend() ? nullptr : *it;
}

// Bots open some rooms when a player looks at the list and no bot has a room yet.
void openBotRooms(GameServer &server, int type)
{
	const auto *rules = RoomKind::rulesFor(type);
	const auto isTheirs = [](auto &room) { return !room->leader().line; };
	if(!rules || !rules->barriersForBots || std::ranges::any_of(allRooms(server, type), isTheirs))
		return;
	for(const int barrier : rules->barriersForBots())
		if(const auto leader = findFreeBot(server))
			openRoom(*leader, type, barrier);
}

// Seconds until a bot takes a free seat. It takes longer while there are players without a room, who might want to
// join.
double botDelay(GameServer &server)
{
	const auto all = server.onlinePlayers();
	return std::ranges::all_of(all, [](auto &it) { return Room::of(*it) != nullptr; }) ? BOT_TAKES_SEAT_AFTER
																					   : SEAT_KEPT_FOR;
}

void updateBotsInRoom(const std::shared_ptr<Room> &room)
{
	if(room->inFight)
		return;
	for(auto &seat : room->seats)
		if(&seat != room->seats.data() && !seat.player->line && !seat.ready &&
		   now() >= seat.waitingSince + BOT_READY_AFTER)
			setReady(*room, seat, true);
	const double since = room->seats.back().waitingSince;
	if(std::ssize(room->seats) < seatCount(*room)) {
		if(const auto other = now() >= since + botDelay(room->leader().server)
								  ? findFreeBot(room->leader().server, room.get())
								  : nullptr)
			joinRoom(room, *other);
	} else if(!room->leader().line && now() >= since + BOT_STARTS_AFTER)
		startFight(room->leader(), room);
}

TeamInvitation makeInvitation(const Room &room, uint8_t inviteType)
{
	const Player &leader = room.leader();
	return {.sys_type = uint8_t(room.type),
			.invite_type = inviteType,
			.inviter_id = leader.id,
			.inviter_name = leader.role.ga.name,
			.team_id = room.id,
			.barrier_id = room.barrier,
			.gold = int16_t(room.deposit)};
}

void sendBotInvitation(Player &player)
{
	auto &viewer = player.data<RoomListViewer>();
	if(!viewer.invitationTime || now() < viewer.invitationTime)
		return;
	viewer.invitationTime = 0;
	for(auto &room : allRooms(player.server, viewer.type))
		if(!room->leader().line && !refusalToJoin(player, room.get()))
			return player.push(makeInvitation(*room, InviteType::all));
	const auto leader = Room::of(player) ? nullptr : findFreeBot(player.server);
	const auto *rules = RoomKind::rulesFor(viewer.type);
	if(leader && rules && !rules->barriersForBots)
		player.push(makeInvitation(*openRoom(*leader, viewer.type, 0), InviteType::all));
}

// ---------------------------------------------------------------- automatic search for a team

void joinMatchedRoom(Player &player, const std::shared_ptr<Room> &room)
{
	player.data<Search>() = {};
	if(Room::of(player) != room)
		joinRoom(room, player);
	player.push(TeamDungeonMatched{uint8_t(room->type), makeRoomDetails(*room)});
}

bool isSearchingFor(const Search &search, int type, int barrier)
{
	return search.type == type && std::ranges::find(search.barriers, barrier) != search.barriers.end();
}

// Puts the player into a room with another player who searches for the same barrier. If nobody does for a while, the
// player joins an open room, or a bot opens one.
void updateSearch(Player &player)
{
	const Search search = player.data<Search>();
	if(search.barriers.empty())
		return;
	for(auto &other : player.server.onlinePlayers())
		for(const int barrier : search.barriers)
			if(other.get() != &player && isSearchingFor(other->data<Search>(), search.type, barrier)) {
				const auto room = openRoom(*other, search.type, barrier);
				joinMatchedRoom(player, room);
				return joinMatchedRoom(*other, room);
			}
	if(now() < search.since + MATCHED_AFTER)
		return;
	for(auto &room : allRooms(player.server, search.type))
		if(isSearchingFor(search, room->type, room->barrier) && !refusalToJoin(player, room.get()))
			return joinMatchedRoom(player, room);
	if(const auto leader = findFreeBot(player.server))
		joinMatchedRoom(player, openRoom(*leader, search.type, search.barriers.front()));
}

TeamDungeonMatchingStarted startMatching(Player &player, const StartTeamDungeonMatching &asked)
{
	enum : uint8_t { IN_TEAM = 1, SPENT, LOW };
	const auto *rules = RoomKind::rulesFor(asked.sys_type);
	if(!rules || Room::of(player) || asked.barrier_id_list.empty())
		return {asked.sys_type, IN_TEAM};
	for(const int barrier : asked.barrier_id_list) {
		if(rules->requiredLevel && player.role.ga.lv < rules->requiredLevel(barrier))
			return {asked.sys_type, LOW};
		if(rules->hasNoEntries && rules->hasNoEntries(player, barrier))
			return {asked.sys_type, SPENT};
	}
	player.data<Search>() = {asked.sys_type, asked.barrier_id_list, now()};
	return {asked.sys_type};
}

// ---------------------------------------------------------------- answers to requests

const Feature teamRooms([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) {
		player.data<Search>() = {};
		if(!TeamRun::of(player)) // players who reconnect keep their seat only during a fight
			leaveRoom(player);
	});
	server.answer<UnsubscribeFromTeamRooms>(
		[](Player &player, const UnsubscribeFromTeamRooms &asked) { scheduleBotInvitation(player, asked.sys_type); });
	server.answer<RequestTeamRooms>([](Player &player, const RequestTeamRooms &asked) {
		openBotRooms(player.server, asked.sys_type);
		player.data<RoomListViewer>() = {.type = asked.sys_type, .getsChanges = true};
		TeamRoomList list{asked.sys_type};
		for(auto &room : allRooms(player.server, asked.sys_type))
			if(!room->inFight)
				list.team_infos.push_back(makeRoomSummary(*room));
		return list;
	});
	server.answer<CreateTeamRoom>(createRoom);
	server.answer<JoinTeamRoom>(
		[](Player &player, const JoinTeamRoom &asked) { return answerJoinRequest<TeamRoomJoined>(player, asked); });
	server.answer<AcceptTeamInvitation>([](Player &player, const AcceptTeamInvitation &asked) {
		return answerJoinRequest<TeamInvitationAccepted>(player, asked);
	});
	const auto goes = [](Player &player) -> uint8_t {
		if(!Room::of(player))
			return NOT_THERE;
		if(TeamRun::of(player)) // the leader has started the fight before the request arrived
			return HAS_BEGUN;
		leaveOrCloseRoom(player);
		return 0;
	};
	server.answer<LeaveTeamRoom>([=](Player &player, const LeaveTeamRoom &asked) {
		return TeamRoomLeft{asked.sys_type, goes(player)};
	});
	server.answer<DisbandTeamRoom>([=](Player &player, const DisbandTeamRoom &asked) {
		constexpr uint8_t IS_GONE = 4;
		const uint8_t no = goes(player);
		return TeamRoomDisbanded{asked.sys_type, no == NOT_THERE ? IS_GONE : no};
	});
	server.answer<SetTeamReadyState>([](Player &player, const SetTeamReadyState &asked) {
		const auto room = Room::of(player);
		if(!room)
			return TeamReadyStateSet{asked.sys_type, NOT_IN_TEAM};
		const auto &rules = *RoomKind::rulesFor(room->type);
		if(asked.state && rules.hasNoEntries && rules.hasNoEntries(player, room->barrier))
			// Otherwise the leader could never start, because startFight() refuses members without entries.
			return TeamReadyStateSet{asked.sys_type, TIMES_USED};
		for(auto &seat : room->seats)
			if(seat.player == &player)
				setReady(*room, seat, asked.state);
		return TeamReadyStateSet{asked.sys_type, 0, asked.state};
	});
	server.answer<KickTeamMember>([](Player &player, const KickTeamMember &asked) {
		const auto room = Room::of(player);
		const auto other = findPlayerById(player.server, asked.player_id);
		if(!room || !other || Room::of(*other) != room || &room->leader() != &player || other.get() == &player)
			return TeamMemberKicked{asked.sys_type, 1};
		other->push(RemovedFromTeamRoom{asked.sys_type, room->id, 0, player.role.ga.name});
		room->removedPlayers.insert(other->id);
		leaveOrCloseRoom(*other);
		return TeamMemberKicked{asked.sys_type};
	});
	server.answer<StartTeamFight>([](Player &player, const StartTeamFight &asked) -> std::optional<TeamFightStarted> {
		if(const uint8_t no = startFight(player, Room::of(player)))
			return TeamFightStarted{asked.sys_type, no};
		return {}; // startFight() has already told everybody
	});
	server.answer<StartTeamDungeonMatching>(startMatching);
	server.answer<StopTeamDungeonMatching>([](Player &player, const StopTeamDungeonMatching &asked) {
		player.data<Search>() = {};
		return TeamDungeonMatchingStopped{asked.sys_type};
	});
	server.answer<RequestInvitableTeammates>([](Player &player, const RequestInvitableTeammates &asked) {
		InvitableTeammates told{asked.sys_type};
		for(const ObjId id : friendIds(player))
			if(const auto other = findPlayerById(player.server, id);
			   other && toPlayerCard(*other).online_flag && !Room::of(*other))
				told.friends.push_back(toPlayerCard(*other));
		if(const auto guild = Guild::of(player))
			for(auto &member : guild->members)
				if(member.player != &player && !Room::of(*member.player) && !member.secondsOffline())
					told.guild_members.push_back(toPlayerCard(*member.player));
		return told;
	});
	server.answer<InviteTeammates>(sendInvitations);
	server.callOnPlayerTick([](Player &player) {
		removeOfflinePlayers(player.server);
		sendBotInvitation(player);
		updateSearch(player);
		if(const auto room = Room::of(player))
			updateBotsInRoom(room);
	});
});
}

TeammatesInvited sendInvitations(Player &player, const InviteTeammates &asked)
{
	enum : uint8_t { NO_TEAM = 1, IS_FULL };
	const auto room = Room::of(player);
	if(!room)
		return {asked.sys_type, NO_TEAM, asked.invite_type};
	if(std::ssize(room->seats) >= seatCount(*room))
		return {asked.sys_type, IS_FULL, asked.invite_type};
	room->seats.back().waitingSince = now(); // gives the invited players time before a bot takes the seat
	const TeamInvitation card = makeInvitation(*room, asked.invite_type);
	if(asked.invite_type == InviteType::all)
		for(auto &other : player.server.onlinePlayers())
			if(other.get() != &player)
				other->push(card);
	for(const ObjId id : asked.player_id_list) {
		const auto other = findPlayerById(player.server, id);
		if(other && other->line)
			other->push(card);
		else if(other && isFreeBot(other) && std::ssize(room->seats) < seatCount(*room))
			joinRoom(room, *other);
	}
	return {asked.sys_type, 0, asked.invite_type};
}

std::shared_ptr<Room> Room::of(Player &player)
{
	return player.data<std::shared_ptr<Room>>();
}

void leaveRoom(Player &player)
{
	if(Room::of(player))
		leaveOrCloseRoom(player);
}

void scheduleBotInvitation(Player &player, int roomType)
{
	player.data<RoomListViewer>() = {.type = roomType,
									 .invitationTime = Room::of(player) ? 0 : now() + BOT_INVITES_AFTER};
}

void Room::removeAllMembers()
{
	const auto alive = shared_from_this();
	for(auto &seat : seats)
		seat.player->data<std::shared_ptr<Room>>() = nullptr;
}

void Room::onFightEnded()
{
	if(of(leader()).get() != this)
		return; // the leader has closed the room meanwhile
	inFight = false;
	for(auto &seat : seats)
		seat.waitingSince = now();
	for(auto &seat : seats)
		sendMemberList(*seat.player);
	sendRoomChange(leader().server, *this, ADDED);
}

void Room::onPlayerLeftFight(Player &player)
{
	const auto alive = shared_from_this();
	player.data<std::shared_ptr<Room>>() = nullptr;
	player.push(TeamRoomLeft{uint8_t(type)});
	std::erase_if(seats, [&](auto &seat) { return seat.player == &player; });
	// Players come before bots, so that a player becomes the leader.
	std::ranges::stable_partition(seats, [](auto &seat) { return seat.player->line != nullptr; });
	// A room has its leader's id. The old leader may open a new room, so this one needs the id of its new leader.
	id = leader().id.lower32Bits();
	for(auto &seat : seats)
		sendMemberList(*seat.player);
}

void Room::sendMemberList(Player &player)
{
	if(type == TeamSysType::team_abyss)
		player.push(AbyssRoomState{uint8_t(type), makeRoomDetails(*this)});
	else
		player.push(TeamDungeonRoomState{uint8_t(type), makeRoomDetails(*this)});
}

DATA_TEAM_MEMBER makeTeamMember(Player &player, bool ready)
{
	const auto &role = player.role.ga;
	return {.player_id = player.id,
			.name = role.name,
			.career = role.career,
			.gender = role.gender,
			.lv = int16_t(role.lv),
			.wing_id = role.wing_id,
			.title_id = role.title_id,
			.jade_stone_suite_id = role.jade_stone_suite_id,
			.shining_weapon = role.shining_weapon,
			.power = player.role.ba.power,
			.ready = ready,
			.battle_attr = player.role.ba,
			.skill_infos = skillsOf(player)};
}
