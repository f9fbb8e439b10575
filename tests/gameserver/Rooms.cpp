#include "gameserver/Rooms.h"
#include "core/Enums.h"
#include "gameserver/Battle.h"
#include "gameserver/Company.h"
#include "gameserver/Friends.h"
#include "gameserver/Guilds.h"
#include "gameserver/Progress.h"
#include "gameserver/Skills.h"
#include "gameserver/TeamRun.h"
#include "gameserver/Town.h"

namespace {
// Waiting times in seconds.
constexpr double BOT_TAKES_SEAT_AFTER = 4;
constexpr double BOT_TAKES_KEPT_SEAT_AFTER = 25; // while other players might still join
constexpr double BOT_READY_AFTER = 1.5, BOT_STARTS_AFTER = 3, BOT_INVITES_AFTER = 10;
constexpr double SEARCH_TAKES_BOTS_AFTER = 6; // until then, only players who search are put together
// Clients ignore invitations that come less than a minute after another one by the same player.
constexpr double SECONDS_BETWEEN_INVITATIONS = 61;

constexpr int DEPOSIT = 10; // gold that each player pays for a golden match
constexpr uint8_t TOO_LITTLE_GOLD = 104; // refusal to open or to join a golden match

enum RoomListChange : uint8_t { ROOM_ADDED = 1, ROOM_CHANGED, ROOM_REMOVED };
enum OwnRoomChange : uint8_t { MEMBER_JOINED = 1, MEMBER_READY, MEMBER_LEFT };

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

struct ReceivedInvitations {
	std::map<std::pair<int, ObjId>, double> latest; // times on the wall clock, by type of room and inviter
};

std::vector<std::shared_ptr<Room>> allRooms(GameServer &server, int type)
{
	std::vector<std::shared_ptr<Room>> rooms;
	for(auto &[account, roles] : server.rolesByAccount())
		for(auto &player : roles) {
			const auto room = Room::of(*player);
			if(room && room->type == type && &room->leader() == player.get())
				rooms.push_back(room);
		}
	return rooms;
}

std::shared_ptr<Room> findRoom(GameServer &server, int type, int id)
{
	for(auto &room : allRooms(server, type))
		if(room->id == id)
			return room;
	return nullptr;
}

// ---------------------------------------------------------------- rules of the modes

const RoomKind::Rules &rulesOf(const Room &room)
{
	return *RoomKind::rulesFor(room.type);
}

bool hasFreeSeat(const Room &room)
{
	return std::ssize(room.seats) < rulesOf(room).seatCount;
}

bool isLevelTooLow(const RoomKind::Rules &rules, const Player &player, int barrier)
{
	return rules.requiredLevel && player.role.ga.lv < rules.requiredLevel(barrier);
}

bool hasNoEntries(const RoomKind::Rules &rules, Player &player, int barrier)
{
	return rules.hasNoEntries && rules.hasNoEntries(player, barrier);
}

uint8_t refusalForLeader(const RoomKind::Rules &rules, Player &leader, const CreateTeamRoom &request)
{
	return rules.refusalForLeader ? rules.refusalForLeader(leader, request) : 0;
}

// ---------------------------------------------------------------- building records for messages

DATA_TEAM_INFO_DETAIL makeRoomDetails(const Room &room)
{
	DATA_TEAM_INFO_DETAIL details{.id = room.id, .leader_id = room.leader().id, .barrier_id = room.barrier};
	for(auto &seat : room.seats)
		details.team_members.push_back(makeTeamMember(*seat.player, seat.ready));
	details.team_members.resize(rulesOf(room).seatCount);
	return details;
}

DATA_TEAM_INFO_BRIEF makeRoomSummary(const Room &room)
{
	return {.id = room.id,
			.leader_name = room.leader().role.ga.name,
			.max_num = uint8_t(rulesOf(room).seatCount),
			.num = uint8_t(room.seats.size()),
			.barrier_id = room.barrier};
}

void sendRoomChange(GameServer &server, const Room &room, RoomListChange change)
{
	for(auto &player : server.onlinePlayers()) {
		const auto &viewer = player->data<RoomListViewer>();
		if(viewer.getsChanges && viewer.type == room.type)
			player->push(TeamRoomListChanged{uint8_t(room.type), change, makeRoomSummary(room)});
	}
}

// ---------------------------------------------------------------- joining and leaving

void takeSeat(const std::shared_ptr<Room> &room, Player &player)
{
	room->seats.push_back({.player = &player, .waitingSince = now()});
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
	sendRoomChange(leader.server, *room, ROOM_ADDED);
	return room;
}

void joinRoom(const std::shared_ptr<Room> &room, Player &player)
{
	takeSeat(room, player);
	room->sendToMembers(OwnTeamRoomChanged{.sys_type = uint8_t(room->type),
										   .flag = MEMBER_JOINED,
										   .member = makeTeamMember(player, false)},
						&player);
	sendRoomChange(player.server, *room, ROOM_CHANGED);
}

void closeRoom(Room &room)
{
	Player &leader = room.leader();
	sendRoomChange(leader.server, room, ROOM_REMOVED);
	room.sendToMembers(
		RemovedFromTeamRoom{.sys_type = uint8_t(room.type), .team_id = room.id, .leader_name = leader.role.ga.name},
		&leader);
	for(auto &seat : room.seats)
		seat.player->data<std::shared_ptr<Room>>() = nullptr;
}

// If the leader leaves, the room is closed. If only bots are left, too, so that they are free for other rooms.
void leaveOrCloseRoom(Player &player)
{
	const auto room = std::exchange(player.data<std::shared_ptr<Room>>(), nullptr);
	if(&room->leader() == &player) {
		closeRoom(*room);
		return;
	}

	std::erase_if(room->seats, [&](auto &seat) { return seat.player == &player; });
	if(std::ranges::none_of(room->seats, [](auto &seat) { return isHuman(*seat.player); })) {
		closeRoom(*room);
		return;
	}

	room->seats.back().waitingSince = now(); // restarts the waiting time after which a bot takes the free seat
	room->sendToMembers(
		OwnTeamRoomChanged{.sys_type = uint8_t(room->type), .flag = MEMBER_LEFT, .member_id = player.id});
	sendRoomChange(player.server, *room, ROOM_CHANGED);
}

bool isTeamFighting(const Room &room)
{
	return std::ranges::any_of(room.seats, [](auto &seat) { return TeamRun::of(*seat.player) != nullptr; });
}

// Removes offline players from their rooms. While their team is in a fight, they keep their seat, so that they can
// return to the fight.
void removeOfflinePlayers(GameServer &server)
{
	for(auto &[account, roles] : server.rolesByAccount())
		for(auto &player : roles) {
			const auto room = Room::of(*player);
			if(room && !player->line && isHuman(*player) && !isTeamFighting(*room))
				leaveOrCloseRoom(*player);
		}
}

uint8_t refusalToJoin(Player &player, const Room *room)
{
	enum Refusal : uint8_t {
		ROOM_CLOSED = 1,
		ROOM_FULL,
		LEVEL_TOO_LOW,
		NO_ENTRIES_LEFT,
		ALREADY_IN_TEAM,
		FIGHT_STARTED
	};
	if(!room)
		return ROOM_CLOSED;
	if(Room::of(player))
		return ALREADY_IN_TEAM;
	if(room->inFight)
		return FIGHT_STARTED;
	if(!hasFreeSeat(*room))
		return ROOM_FULL;
	if(isLevelTooLow(rulesOf(*room), player, room->barrier))
		return LEVEL_TOO_LOW;
	if(*currencyAmount(player, RewardType::eGold) < room->deposit)
		return TOO_LITTLE_GOLD;
	if(hasNoEntries(rulesOf(*room), player, room->barrier))
		return NO_ENTRIES_LEFT;
	return 0;
}

// ---------------------------------------------------------------- getting ready and starting the fight

// Returns 0, or the reason why the fight can't start.
uint8_t startFight(Player &player, const std::shared_ptr<Room> &room)
{
	enum Refusal : uint8_t { NOT_LEADER = 1, MEMBER_NOT_READY, MEMBER_WITHOUT_ENTRIES, ALREADY_STARTED = 5 };
	if(!room || &room->leader() != &player)
		return NOT_LEADER;
	if(room->inFight)
		return ALREADY_STARTED;

	const auto &rules = rulesOf(*room);
	for(auto &seat : room->seats) {
		if(seat.player != &player && !seat.ready)
			return MEMBER_NOT_READY;
		if(seat.player->line && hasNoEntries(rules, *seat.player, room->barrier))
			return MEMBER_WITHOUT_ENTRIES;
	}
	const bool isBot = !player.line;
	const uint8_t refusal = isBot ? 0 : refusalForLeader(rules, player, room->request);
	if(refusal)
		return refusal;

	room->inFight = true;
	sendRoomChange(player.server, *room, ROOM_REMOVED);
	room->sendToMembers(TeamFightStarted{uint8_t(room->type)});
	rules.start(room);
	return 0;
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
	const auto candidates = bots(server);
	const auto found = std::find_if(candidates.rbegin(), candidates.rend(), [&](auto &bot) {
		return isFreeBot(bot) && !(room && room->removedPlayers.contains(bot->id));
	});
	return found == candidates.rend() ? nullptr : *found;
}

// Bots open some rooms when a player looks at the list and no bot has a room yet.
void openBotRooms(GameServer &server, int type)
{
	const auto *rules = RoomKind::rulesFor(type);
	if(!rules || !rules->barriersForBots)
		return;
	for(auto &room : allRooms(server, type))
		if(!room->leader().line)
			return;

	for(const int barrier : rules->barriersForBots())
		if(const auto leader = findFreeBot(server))
			openRoom(*leader, type, barrier);
}

// Seconds until a bot takes a free seat. It takes longer while there are players without a room, who might want to
// join.
double botDelay(GameServer &server)
{
	for(auto &player : server.onlinePlayers())
		if(!Room::of(*player))
			return BOT_TAKES_KEPT_SEAT_AFTER;
	return BOT_TAKES_SEAT_AFTER;
}

void updateBotsInRoom(const std::shared_ptr<Room> &room)
{
	if(room->inFight)
		return;

	Player &leader = room->leader();
	for(auto &seat : room->seats) {
		const bool isUnreadyBot = seat.player != &leader && !seat.player->line && !seat.ready;
		if(isUnreadyBot && now() >= seat.waitingSince + BOT_READY_AFTER)
			room->setReady(*seat.player, true);
	}

	const double waitingSince = room->seats.back().waitingSince;
	if(hasFreeSeat(*room)) {
		if(now() < waitingSince + botDelay(leader.server))
			return;
		if(const auto bot = findFreeBot(leader.server, room.get()))
			joinRoom(room, *bot);
	} else if(!leader.line && now() >= waitingSince + BOT_STARTS_AFTER)
		startFight(leader, room);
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

// Invites the player to a bot's room. In modes without such rooms, a bot opens one for this purpose.
void sendBotInvitation(Player &player)
{
	auto &viewer = player.data<RoomListViewer>();
	if(!viewer.invitationTime || now() < viewer.invitationTime)
		return;
	viewer.invitationTime = 0;

	for(auto &room : allRooms(player.server, viewer.type))
		if(!room->leader().line && !refusalToJoin(player, room.get())) {
			player.push(makeInvitation(*room, InviteType::all));
			return;
		}

	const auto *rules = RoomKind::rulesFor(viewer.type);
	if(Room::of(player) || !rules || rules->barriersForBots)
		return;
	if(const auto leader = findFreeBot(player.server))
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

// Puts the player into a room with another player who searches for the same barrier. Returns false if nobody does.
bool joinOtherSearcher(Player &player, const Search &search)
{
	for(auto &candidate : player.server.onlinePlayers())
		for(const int barrier : search.barriers)
			if(candidate.get() != &player && isSearchingFor(candidate->data<Search>(), search.type, barrier)) {
				const auto room = openRoom(*candidate, search.type, barrier);
				joinMatchedRoom(player, room);
				joinMatchedRoom(*candidate, room);
				return true;
			}
	return false;
}

// If no other player searches for the same barrier for a while, the player joins an open room, or a bot opens one.
void updateSearch(Player &player)
{
	const Search search = player.data<Search>();
	if(search.barriers.empty())
		return;
	const bool hasJoined = joinOtherSearcher(player, search);
	if(hasJoined || now() < search.since + SEARCH_TAKES_BOTS_AFTER)
		return;

	for(auto &room : allRooms(player.server, search.type))
		if(isSearchingFor(search, room->type, room->barrier) && !refusalToJoin(player, room.get())) {
			joinMatchedRoom(player, room);
			return;
		}
	if(const auto leader = findFreeBot(player.server))
		joinMatchedRoom(player, openRoom(*leader, search.type, search.barriers.front()));
}

TeamDungeonMatchingStarted startMatching(Player &player, const StartTeamDungeonMatching &request)
{
	enum Refusal : uint8_t { ALREADY_IN_TEAM = 1, NO_ENTRIES_LEFT, LEVEL_TOO_LOW };
	const auto *rules = RoomKind::rulesFor(request.sys_type);
	if(!rules || Room::of(player) || request.barrier_id_list.empty())
		return {request.sys_type, ALREADY_IN_TEAM};
	for(const int barrier : request.barrier_id_list) {
		if(isLevelTooLow(*rules, player, barrier))
			return {request.sys_type, LEVEL_TOO_LOW};
		if(hasNoEntries(*rules, player, barrier))
			return {request.sys_type, NO_ENTRIES_LEFT};
	}

	player.data<Search>() = {request.sys_type, request.barrier_id_list, now()};
	return {request.sys_type};
}

TeamDungeonMatchingStopped stopMatching(Player &player, const StopTeamDungeonMatching &request)
{
	player.data<Search>() = {};
	return {request.sys_type};
}

// ---------------------------------------------------------------- answers to requests

TeamRoomList makeRoomList(Player &player, const RequestTeamRooms &request)
{
	openBotRooms(player.server, request.sys_type);
	player.data<RoomListViewer>() = {.type = request.sys_type, .getsChanges = true};

	TeamRoomList reply{request.sys_type};
	for(auto &room : allRooms(player.server, request.sys_type))
		if(!room->inFight)
			reply.team_infos.push_back(makeRoomSummary(*room));
	return reply;
}

void unsubscribeFromRooms(Player &player, const UnsubscribeFromTeamRooms &request)
{
	scheduleBotInvitation(player, request.sys_type);
}

TeamRoomCreated createRoom(Player &player, const CreateTeamRoom &request)
{
	enum Refusal : uint8_t { ALREADY_IN_TEAM = 1, LEVEL_TOO_LOW, NO_ENTRIES_LEFT };
	const auto *rules = RoomKind::rulesFor(request.sys_type);
	if(!rules || Room::of(player))
		return {request.sys_type, ALREADY_IN_TEAM};
	if(isLevelTooLow(*rules, player, request.barrier_id))
		return {request.sys_type, LEVEL_TOO_LOW};
	if(hasNoEntries(*rules, player, request.barrier_id))
		return {request.sys_type, NO_ENTRIES_LEFT};
	if(const uint8_t refusal = refusalForLeader(*rules, player, request))
		return {request.sys_type, refusal};
	const int deposit = request.need_gold ? DEPOSIT : 0;
	if(*currencyAmount(player, RewardType::eGold) < deposit)
		return {request.sys_type, TOO_LITTLE_GOLD};

	const auto room = openRoom(player, request.sys_type, request.barrier_id);
	room->deposit = deposit;
	room->request = request;
	return {.sys_type = request.sys_type, .team_info = makeRoomDetails(*room)};
}

// Answers JoinTeamRoom and AcceptTeamInvitation.
template <class Reply, class Request> Reply joinRequestedRoom(Player &player, const Request &request)
{
	const auto room = findRoom(player.server, request.sys_type, request.team_id);
	if(const uint8_t refusal = refusalToJoin(player, room.get()))
		return {request.sys_type, refusal};

	joinRoom(room, player);
	return {.sys_type = request.sys_type, .team_info = makeRoomDetails(*room)};
}

TeamRoomLeft leaveRoomBeforeFight(Player &player, const LeaveTeamRoom &request)
{
	enum Refusal : uint8_t { NOT_IN_TEAM = 1, FIGHT_STARTED };
	if(!Room::of(player))
		return {request.sys_type, NOT_IN_TEAM};
	if(TeamRun::of(player)) // the leader has started the fight before the request arrived
		return {request.sys_type, FIGHT_STARTED};

	leaveOrCloseRoom(player);
	return {request.sys_type};
}

TeamRoomDisbanded disbandRoom(Player &player, const DisbandTeamRoom &request)
{
	enum Refusal : uint8_t { FIGHT_STARTED = 2, ALREADY_DISBANDED = 4 };
	if(!Room::of(player))
		return {request.sys_type, ALREADY_DISBANDED};
	if(TeamRun::of(player))
		return {request.sys_type, FIGHT_STARTED};

	leaveOrCloseRoom(player);
	return {request.sys_type};
}

TeamReadyStateSet setReadyState(Player &player, const SetTeamReadyState &request)
{
	enum Refusal : uint8_t { NOT_IN_TEAM = 1, NO_ENTRIES_LEFT = 3 };
	const auto room = Room::of(player);
	if(!room)
		return {request.sys_type, NOT_IN_TEAM};
	// If members without entries could get ready, the leader could never start: startFight() refuses such members.
	if(request.state && hasNoEntries(rulesOf(*room), player, room->barrier))
		return {request.sys_type, NO_ENTRIES_LEFT};

	room->setReady(player, request.state);
	return {.sys_type = request.sys_type, .ready_state = request.state};
}

TeamMemberKicked kickMember(Player &player, const KickTeamMember &request)
{
	enum Refusal : uint8_t { NOT_POSSIBLE = 1 };
	const auto room = Room::of(player);
	const auto member = findPlayerById(player.server, request.player_id);
	const bool isLeader = room && &room->leader() == &player;
	if(!isLeader || !member || Room::of(*member) != room || member.get() == &player)
		return {request.sys_type, NOT_POSSIBLE};

	member->push(
		RemovedFromTeamRoom{.sys_type = request.sys_type, .team_id = room->id, .leader_name = player.role.ga.name});
	room->removedPlayers.insert(member->id);
	leaveOrCloseRoom(*member);
	return {request.sys_type};
}

std::optional<TeamFightStarted> startRequestedFight(Player &player, const StartTeamFight &request)
{
	if(const uint8_t refusal = startFight(player, Room::of(player)))
		return TeamFightStarted{request.sys_type, refusal};
	return {}; // startFight() has already told everybody
}

InvitableTeammates listInvitableTeammates(Player &player, const RequestInvitableTeammates &request)
{
	InvitableTeammates reply{request.sys_type};
	for(const ObjId id : friendIds(player)) {
		const auto candidate = findPlayerById(player.server, id);
		if(candidate && toPlayerCard(*candidate).online_flag && !Room::of(*candidate))
			reply.friends.push_back(toPlayerCard(*candidate));
	}

	if(const auto guild = Guild::of(player))
		for(auto &member : guild->members)
			if(member.player != &player && !Room::of(*member.player) && !member.secondsOffline())
				reply.guild_members.push_back(toPlayerCard(*member.player));
	return reply;
}

void onPlayerEntered(Player &player)
{
	player.data<Search>() = {};
	if(!TeamRun::of(player)) // players who reconnect keep their seat only during a fight
		leaveRoom(player);
}

void updateRooms(Player &player)
{
	removeOfflinePlayers(player.server);
	sendBotInvitation(player);
	updateSearch(player);
	if(const auto room = Room::of(player))
		updateBotsInRoom(room);
}

const Feature teamRooms([](GameServer &server) {
	server.callOnPlayerEntered(onPlayerEntered);
	server.callOnPlayerTick(updateRooms);
	server.answer<RequestTeamRooms>(makeRoomList);
	server.answer<UnsubscribeFromTeamRooms>(unsubscribeFromRooms);
	server.answer<CreateTeamRoom>(createRoom);
	server.answer<JoinTeamRoom>(joinRequestedRoom<TeamRoomJoined, JoinTeamRoom>);
	server.answer<AcceptTeamInvitation>(joinRequestedRoom<TeamInvitationAccepted, AcceptTeamInvitation>);
	server.answer<LeaveTeamRoom>(leaveRoomBeforeFight);
	server.answer<DisbandTeamRoom>(disbandRoom);
	server.answer<SetTeamReadyState>(setReadyState);
	server.answer<KickTeamMember>(kickMember);
	server.answer<StartTeamFight>(startRequestedFight);
	server.answer<StartTeamDungeonMatching>(startMatching);
	server.answer<StopTeamDungeonMatching>(stopMatching);
	server.answer<RequestInvitableTeammates>(listInvitableTeammates);
	server.answer<InviteTeammates>(sendInvitations);
});
}

namespace {
enum InvitationRefusal : uint8_t { NOT_IN_TEAM = 1, ROOM_FULL, INVITED_RECENTLY, INVITEE_BUSY = 7 };

// Returns 0, or the reason why the invitee's client wouldn't show the invitation.
uint8_t sendInvitation(Player &invitee, const TeamInvitation &invitation)
{
	const bool isShownInRooms = invitation.sys_type == TeamSysType::team_abyss;
	if(!isTown(invitee.scene) || (Room::of(invitee) && !isShownInRooms))
		return INVITEE_BUSY;
	double &latest = invitee.data<ReceivedInvitations>().latest[{invitation.sys_type, invitation.inviter_id}];
	if(latest && now() < latest + SECONDS_BETWEEN_INVITATIONS)
		return INVITED_RECENTLY;
	latest = now();
	invitee.push(invitation);
	return 0;
}
}

TeammatesInvited sendInvitations(Player &player, const InviteTeammates &request)
{
	const auto room = Room::of(player);
	if(!room)
		return {request.sys_type, NOT_IN_TEAM, request.invite_type};
	if(!hasFreeSeat(*room))
		return {request.sys_type, ROOM_FULL, request.invite_type};

	room->seats.back().waitingSince = now(); // gives the invited players time before a bot takes the seat
	const TeamInvitation invitation = makeInvitation(*room, request.invite_type);
	if(request.invite_type == InviteType::all)
		for(auto &invitee : player.server.onlinePlayers())
			if(invitee.get() != &player)
				sendInvitation(*invitee, invitation);

	uint8_t refusal = 0;
	bool wasAnybodyInvited = false;
	for(const ObjId id : request.player_id_list) {
		const auto invitee = findPlayerById(player.server, id);
		if(invitee && invitee->line) {
			refusal = sendInvitation(*invitee, invitation);
			wasAnybodyInvited |= refusal == 0;
		} else if(invitee && isFreeBot(invitee) && hasFreeSeat(*room)) {
			joinRoom(room, *invitee);
			wasAnybodyInvited = true;
		}
	}
	return {request.sys_type, wasAnybodyInvited ? uint8_t(0) : refusal, request.invite_type};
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
	const auto alive = shared_from_this(); // the members own the room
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
	sendRoomChange(leader().server, *this, ROOM_ADDED);
}

void Room::onPlayerLeftFight(Player &player)
{
	const auto alive = shared_from_this(); // the members own the room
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

void Room::setReady(Player &member, bool ready)
{
	for(auto &seat : seats)
		if(seat.player == &member)
			seat.ready = ready;
	sendToMembers(OwnTeamRoomChanged{
		.sys_type = uint8_t(type), .flag = MEMBER_READY, .member_id = member.id, .ready_state = ready});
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
