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
constexpr double COMES_AFTER = 4, KEPT_FOR = 25, READY_AFTER = 1.5, STARTS_AFTER = 3, CALLS_AFTER = 10,
				 MATCHED_AFTER = 6; // seconds
constexpr uint8_t ADDED = 1, CHANGED = 2, REMOVED = 3; // changes in the list of rooms
constexpr uint8_t JOINED = 1, READY = 2, LEFT = 3; // changes in the player's own room
enum JoinRefusal : uint8_t { GONE = 1, FULL, TOO_LOW, NO_TIMES, HAS_TEAM };
constexpr uint8_t NO_DEPOSIT = 104;
constexpr int DEPOSIT = 10; // gold that each player pays for a golden match
enum CreateRefusal : uint8_t { IN_TEAM = 1, LOW, SPENT };
enum ReadyRefusal : uint8_t { NOT_IN_TEAM = 1, TIMES_USED = 3 };
enum LeaveRefusal : uint8_t { NOT_THERE = 1, HAS_BEGUN };
enum StartRefusal : uint8_t { NOT_LEADER = 1, NOT_READY, SOMEBODY_SPENT, SOMEBODY_FIGHTS = 5 };

struct Lookout { // a player who looks at the list of rooms or waits for an invitation
	int type = 0;
	bool follows = false; // the client gets changes of the list of rooms
	double called = 0; // when a bot will invite the player; 0 for never
};

struct Search { // the server's automatic search for a team
	int type = 0;
	std::vector<int> barriers; // barriers that the player wants to play; empty without a search
	double since = 0;
};

std::vector<std::shared_ptr<Room>> allRooms(GameServer &server, int type)
{
	std::vector<std::shared_ptr<Room>> all;
	for(auto &[account, roles] : server.allRoles())
		for(auto &player : roles)
			if(const auto room = Room::of(*player); room && room->type == type && &room->leader() == player.get())
				all.push_back(room);
	return all;
}

std::shared_ptr<Room> find(GameServer &server, int type, int id)
{
	for(auto &room : allRooms(server, type))
		if(room->id == id)
			return room;
	return nullptr;
}

int placesOf(const Room &room)
{
	return RoomKind::of(room.type)->places;
}

// ---------------------------------------------------------------- records in messages

DATA_TEAM_INFO_DETAIL detailOf(const Room &room)
{
	DATA_TEAM_INFO_DETAIL told{.id = room.id, .leader_id = room.leader().id, .barrier_id = room.barrier};
	for(auto &seat : room.seats)
		told.team_members.push_back(asMember(*seat.player, seat.ready));
	told.team_members.resize(placesOf(room));
	return told;
}

DATA_TEAM_INFO_BRIEF briefOf(const Room &room)
{
	return {.id = room.id,
			.leader_name = room.leader().role.ga.name,
			.max_num = uint8_t(placesOf(room)),
			.num = uint8_t(room.seats.size()),
			.barrier_id = room.barrier};
}

void tellList(GameServer &server, const Room &room, uint8_t flag)
{
	for(auto &player : server.players())
		if(const auto &its = player->its<Lookout>(); its.follows && its.type == room.type)
			player->push(SCMD24002{uint8_t(room.type), flag, briefOf(room)});
}

// ---------------------------------------------------------------- joining and leaving

void sit(const std::shared_ptr<Room> &room, Player &player)
{
	room->seats.push_back({&player, false, now()});
	player.its<std::shared_ptr<Room>>() = room;
	player.its<Search>() = {}; // ends the search
}

std::shared_ptr<Room> open(Player &leader, int type, int barrier)
{
	const auto room = std::make_shared<Room>();
	room->id = leader.id.low();
	room->type = type;
	room->barrier = barrier;
	sit(room, leader);
	tellList(leader.server, *room, ADDED);
	return room;
}

void enter(const std::shared_ptr<Room> &room, Player &player)
{
	sit(room, player);
	room->tell(SCMD24003{.sys_type = uint8_t(room->type), .flag = JOINED, .member = asMember(player, false)}, &player);
	tellList(player.server, *room, CHANGED);
}

// If the leader leaves, the room is closed.
void leave(Player &player)
{
	const auto room = std::exchange(player.its<std::shared_ptr<Room>>(), nullptr);
	if(&room->leader() == &player) {
		tellList(player.server, *room, REMOVED);
		room->tell(SCMD24012{.sys_type = uint8_t(room->type), .team_id = room->id, .leader_name = player.role.ga.name},
				   &player);
		for(auto &seat : room->seats)
			seat.player->its<std::shared_ptr<Room>>() = nullptr;
		return;
	}
	std::erase_if(room->seats, [&](auto &seat) { return seat.player == &player; });
	room->seats.back().since = now(); // a bot takes the free seat only after a while
	room->tell(SCMD24003{.sys_type = uint8_t(room->type), .flag = LEFT, .member_id = player.id});
	tellList(player.server, *room, CHANGED);
}

// Removes players who have lost the connection from their rooms. They stay if their team is in a fight, to which they
// can return.
void sendHomeWhoIsAway(GameServer &server)
{
	const auto fights = [](auto &seat) { return TeamRun::of(*seat.player) != nullptr; };
	for(auto &[account, roles] : server.allRoles())
		for(auto &player : roles)
			if(const auto room = Room::of(*player);
			   room && !player->line && isPlayed(*player) && std::ranges::none_of(room->seats, fights))
				leave(*player);
}

uint8_t refusal(Player &player, const Room *room)
{
	if(!room)
		return GONE;
	const auto &rules = *RoomKind::of(room->type);
	if(Room::of(player))
		return HAS_TEAM;
	if(room->fights || std::ssize(room->seats) >= rules.places)
		return FULL;
	if(rules.levelFor && player.role.ga.lv < rules.levelFor(room->barrier))
		return TOO_LOW;
	if(*purse(player, RewardType::eGold) < room->deposit)
		return NO_DEPOSIT;
	return rules.lacksTimes && rules.lacksTimes(player, room->barrier) ? NO_TIMES : 0;
}

template <class Reply, class Asked> Reply join(Player &player, const Asked &asked)
{
	const auto room = find(player.server, asked.sys_type, asked.team_id);
	if(const uint8_t no = refusal(player, room.get()))
		return {asked.sys_type, no};
	enter(room, player);
	return {asked.sys_type, 0, detailOf(*room)};
}

SCMD24004 create(Player &player, const CCMD24004 &asked)
{
	const auto *rules = RoomKind::of(asked.sys_type);
	if(!rules || Room::of(player))
		return {asked.sys_type, IN_TEAM};
	if(rules->levelFor && player.role.ga.lv < rules->levelFor(asked.barrier_id))
		return {asked.sys_type, LOW};
	if(rules->lacksTimes && rules->lacksTimes(player, asked.barrier_id))
		return {asked.sys_type, SPENT};
	if(const uint8_t no = rules->brings ? rules->brings(player, asked) : 0)
		return {asked.sys_type, no};
	const int deposit = asked.need_gold ? DEPOSIT : 0;
	if(*purse(player, RewardType::eGold) < deposit)
		return {asked.sys_type, NO_DEPOSIT};
	const auto room = open(player, asked.sys_type, asked.barrier_id);
	room->deposit = deposit;
	room->asked = asked;
	return {asked.sys_type, 0, detailOf(*room)};
}

uint8_t start(Player &player, const std::shared_ptr<Room> &room)
{
	if(!room || &room->leader() != &player)
		return NOT_LEADER;
	if(room->fights)
		return SOMEBODY_FIGHTS;
	const auto &rules = *RoomKind::of(room->type);
	for(auto &seat : room->seats) {
		if(&seat != room->seats.data() && !seat.ready)
			return NOT_READY;
		if(seat.player->line && rules.lacksTimes && rules.lacksTimes(*seat.player, room->barrier))
			return SOMEBODY_SPENT;
	}
	if(const uint8_t no = player.line && rules.brings ? rules.brings(player, room->asked) : 0)
		return no;
	room->fights = true;
	tellList(player.server, *room, REMOVED);
	room->tell(SCMD24015{uint8_t(room->type)});
	rules.start(room);
	return 0;
}

// The message also goes to the member who changed, so that everybody sees the same.
void setReady(Room &room, Room::Seat &seat, bool ready)
{
	seat.ready = ready;
	room.tell(
		SCMD24003{.sys_type = uint8_t(room.type), .flag = READY, .member_id = seat.player->id, .ready_state = ready});
}

// ---------------------------------------------------------------- bots

bool isFree(const std::shared_ptr<Player> &person)
{
	return !person->line && toPlayerCard(*person).online_flag && !Room::of(*person);
}

// Returns a free bot. The player's friends come last, because the player may want to invite them. Bots whom the leader
// has removed from this room don't come back.
std::shared_ptr<Player> somebody(GameServer &server, const Room *room = nullptr)
{
	const auto all = company(server);
	const auto it = std::find_if(all.rbegin(), all.rend(), [&](auto &person) {
		return isFree(person) && !(room && room->sentAway.contains(person->id));
	});
	return it == all.rend() ? nullptr : *it;
}

// Bots open some rooms when a player looks at the list and no bot has a room yet.
void lightLanterns(GameServer &server, int type)
{
	const auto *rules = RoomKind::of(type);
	const auto isTheirs = [](auto &room) { return !room->leader().line; };
	if(!rules || !rules->barriers || std::ranges::any_of(allRooms(server, type), isTheirs))
		return;
	for(const int barrier : rules->barriers())
		if(const auto leader = somebody(server))
			open(*leader, type, barrier);
}

// Seconds until a bot takes a free seat. It takes longer while there are players without a room, who might want to
// join.
double patience(GameServer &server)
{
	const auto all = server.players();
	return std::ranges::all_of(all, [](auto &it) { return Room::of(*it) != nullptr; }) ? COMES_AFTER : KEPT_FOR;
}

void live(const std::shared_ptr<Room> &room)
{
	if(room->fights)
		return;
	for(auto &seat : room->seats)
		if(&seat != room->seats.data() && !seat.player->line && !seat.ready && now() >= seat.since + READY_AFTER)
			setReady(*room, seat, true);
	const double since = room->seats.back().since;
	if(std::ssize(room->seats) < placesOf(*room)) {
		if(const auto other =
			   now() >= since + patience(room->leader().server) ? somebody(room->leader().server, room.get()) : nullptr)
			enter(room, *other);
	} else if(!room->leader().line && now() >= since + STARTS_AFTER)
		start(room->leader(), room);
}

SCMD24023 invitationTo(const Room &room, uint8_t how)
{
	const Player &leader = room.leader();
	return {.sys_type = uint8_t(room.type),
			.invite_type = how,
			.inviter_id = leader.id,
			.inviter_name = leader.role.ga.name,
			.team_id = room.id,
			.barrier_id = room.barrier,
			.gold = int16_t(room.deposit)};
}

void call(Player &player)
{
	auto &lookout = player.its<Lookout>();
	if(!lookout.called || now() < lookout.called)
		return;
	lookout.called = 0;
	for(auto &room : allRooms(player.server, lookout.type))
		if(!room->leader().line && !refusal(player, room.get()))
			return player.push(invitationTo(*room, InviteType::all));
	const auto leader = Room::of(player) ? nullptr : somebody(player.server);
	const auto *rules = RoomKind::of(lookout.type);
	if(leader && rules && !rules->barriers)
		player.push(invitationTo(*open(*leader, lookout.type, 0), InviteType::all));
}

// ---------------------------------------------------------------- automatic search for a team

void bringTogether(Player &player, const std::shared_ptr<Room> &room)
{
	player.its<Search>() = {};
	if(Room::of(player) != room)
		enter(room, player);
	player.push(SCMD24019{uint8_t(room->type), detailOf(*room)});
}

bool wants(const Search &search, int type, int barrier)
{
	return search.type == type && std::ranges::find(search.barriers, barrier) != search.barriers.end();
}

// Puts the player into a room with another player who searches for the same barrier. If nobody does for a while, the
// player joins an open room, or a bot opens one.
void match(Player &player)
{
	const Search his = player.its<Search>();
	if(his.barriers.empty())
		return;
	for(auto &other : player.server.players())
		for(const int barrier : his.barriers)
			if(other.get() != &player && wants(other->its<Search>(), his.type, barrier)) {
				const auto room = open(*other, his.type, barrier);
				bringTogether(player, room);
				return bringTogether(*other, room);
			}
	if(now() < his.since + MATCHED_AFTER)
		return;
	for(auto &room : allRooms(player.server, his.type))
		if(wants(his, room->type, room->barrier) && !refusal(player, room.get()))
			return bringTogether(player, room);
	if(const auto leader = somebody(player.server))
		bringTogether(player, open(*leader, his.type, his.barriers.front()));
}

SCMD24017 startMatching(Player &player, const CCMD24017 &asked)
{
	enum : uint8_t { IN_TEAM = 1, SPENT, LOW };
	const auto *rules = RoomKind::of(asked.sys_type);
	if(!rules || Room::of(player) || asked.barrier_id_list.empty())
		return {asked.sys_type, IN_TEAM};
	for(const int barrier : asked.barrier_id_list) {
		if(rules->levelFor && player.role.ga.lv < rules->levelFor(barrier))
			return {asked.sys_type, LOW};
		if(rules->lacksTimes && rules->lacksTimes(player, barrier))
			return {asked.sys_type, SPENT};
	}
	player.its<Search>() = {asked.sys_type, asked.barrier_id_list, now()};
	return {asked.sys_type};
}

// ---------------------------------------------------------------- answers

const Feature teamRooms([](GameServer &server) {
	server.greet([](Player &player) {
		player.its<Search>() = {};
		if(!TeamRun::of(player)) // players who reconnect keep their seat only during a fight
			leaveRoom(player);
	});
	server.answer<CCMD24000>([](Player &player, const CCMD24000 &asked) { callSoon(player, asked.sys_type); });
	server.answer<CCMD24001>([](Player &player, const CCMD24001 &asked) {
		lightLanterns(player.server, asked.sys_type);
		player.its<Lookout>() = {.type = asked.sys_type, .follows = true};
		SCMD24001 list{asked.sys_type};
		for(auto &room : allRooms(player.server, asked.sys_type))
			if(!room->fights)
				list.team_infos.push_back(briefOf(*room));
		return list;
	});
	server.answer<CCMD24004>(create);
	server.answer<CCMD24006>([](Player &player, const CCMD24006 &asked) { return join<SCMD24006>(player, asked); });
	server.answer<CCMD24024>([](Player &player, const CCMD24024 &asked) { return join<SCMD24024>(player, asked); });
	const auto goes = [](Player &player) -> uint8_t {
		if(!Room::of(player))
			return NOT_THERE;
		if(TeamRun::of(player)) // the leader has started the fight at the same moment
			return HAS_BEGUN;
		leave(player);
		return 0;
	};
	server.answer<CCMD24008>([=](Player &player, const CCMD24008 &asked) {
		return SCMD24008{asked.sys_type, goes(player)};
	});
	server.answer<CCMD24009>([=](Player &player, const CCMD24009 &asked) {
		constexpr uint8_t IS_GONE = 4;
		const uint8_t no = goes(player);
		return SCMD24009{asked.sys_type, no == NOT_THERE ? IS_GONE : no};
	});
	server.answer<CCMD24010>([](Player &player, const CCMD24010 &asked) {
		const auto room = Room::of(player);
		if(!room)
			return SCMD24010{asked.sys_type, NOT_IN_TEAM};
		const auto &rules = *RoomKind::of(room->type);
		if(asked.state && rules.lacksTimes && rules.lacksTimes(player, room->barrier))
			// Otherwise the leader could never start, because start() refuses members without entries.
			return SCMD24010{asked.sys_type, TIMES_USED};
		for(auto &seat : room->seats)
			if(seat.player == &player)
				setReady(*room, seat, asked.state);
		return SCMD24010{asked.sys_type, 0, asked.state};
	});
	server.answer<CCMD24011>([](Player &player, const CCMD24011 &asked) {
		const auto room = Room::of(player);
		const auto other = playerOf(player.server, asked.player_id);
		if(!room || !other || Room::of(*other) != room || &room->leader() != &player || other.get() == &player)
			return SCMD24011{asked.sys_type, 1};
		other->push(SCMD24012{asked.sys_type, room->id, 0, player.role.ga.name});
		room->sentAway.insert(other->id);
		leave(*other);
		return SCMD24011{asked.sys_type};
	});
	server.answer<CCMD24015>([](Player &player, const CCMD24015 &asked) -> std::optional<SCMD24015> {
		if(const uint8_t no = start(player, Room::of(player)))
			return SCMD24015{asked.sys_type, no};
		return {}; // start() has already told everybody
	});
	server.answer<CCMD24017>(startMatching);
	server.answer<CCMD24018>([](Player &player, const CCMD24018 &asked) {
		player.its<Search>() = {};
		return SCMD24018{asked.sys_type};
	});
	server.answer<CCMD24021>([](Player &player, const CCMD24021 &asked) {
		SCMD24021 told{asked.sys_type};
		for(const ObjId id : friendsOf(player))
			if(const auto other = playerOf(player.server, id);
			   other && toPlayerCard(*other).online_flag && !Room::of(*other))
				told.friends.push_back(toPlayerCard(*other));
		if(const auto guild = Guild::of(player))
			for(auto &member : guild->members)
				if(member.player != &player && !Room::of(*member.player) && !member.secondsAway())
					told.guild_members.push_back(toPlayerCard(*member.player));
		return told;
	});
	server.answer<CCMD24022>(invite);
	server.go([](Player &player) {
		sendHomeWhoIsAway(player.server);
		call(player);
		match(player);
		if(const auto room = Room::of(player))
			live(room);
	});
});
}

SCMD24022 invite(Player &player, const CCMD24022 &asked)
{
	enum : uint8_t { NO_TEAM = 1, IS_FULL };
	const auto room = Room::of(player);
	if(!room)
		return {asked.sys_type, NO_TEAM, asked.invite_type};
	if(std::ssize(room->seats) >= placesOf(*room))
		return {asked.sys_type, IS_FULL, asked.invite_type};
	room->seats.back().since = now(); // gives the invited players time before a bot takes the seat
	const SCMD24023 card = invitationTo(*room, asked.invite_type);
	if(asked.invite_type == InviteType::all)
		for(auto &other : player.server.players())
			if(other.get() != &player)
				other->push(card);
	for(const ObjId id : asked.player_id_list) {
		const auto other = playerOf(player.server, id);
		if(other && other->line)
			other->push(card);
		else if(other && isFree(other) && std::ssize(room->seats) < placesOf(*room))
			enter(room, *other);
	}
	return {asked.sys_type, 0, asked.invite_type};
}

std::shared_ptr<Room> Room::of(Player &player)
{
	return player.its<std::shared_ptr<Room>>();
}

void leaveRoom(Player &player)
{
	if(Room::of(player))
		leave(player);
}

void callSoon(Player &player, int type)
{
	player.its<Lookout>() = {.type = type, .called = Room::of(player) ? 0 : now() + CALLS_AFTER};
}

void Room::scatter()
{
	const auto alive = shared_from_this();
	for(auto &seat : seats)
		seat.player->its<std::shared_ptr<Room>>() = nullptr;
}

void Room::fightIsOver()
{
	if(of(leader()).get() != this)
		return; // the leader has closed the room meanwhile
	fights = false;
	for(auto &seat : seats)
		seat.since = now();
	for(auto &seat : seats)
		tellTeam(*seat.player);
	tellList(leader().server, *this, ADDED);
}

void Room::goOnWithout(Player &who)
{
	const auto alive = shared_from_this();
	who.its<std::shared_ptr<Room>>() = nullptr;
	who.push(SCMD24008{uint8_t(type)});
	std::erase_if(seats, [&](auto &seat) { return seat.player == &who; });
	// Players come before bots, so that a player becomes the leader.
	std::ranges::stable_partition(seats, [](auto &seat) { return seat.player->line != nullptr; });
	// A room has its leader's id. The old leader may open a new room, so this one needs the id of its new leader.
	id = leader().id.low();
	for(auto &seat : seats)
		tellTeam(*seat.player);
}

void Room::tellTeam(Player &player)
{
	if(type == TeamSysType::team_abyss)
		player.push(SCMD24026{uint8_t(type), detailOf(*this)});
	else
		player.push(SCMD24025{uint8_t(type), detailOf(*this)});
}

DATA_TEAM_MEMBER asMember(Player &player, bool ready)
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
