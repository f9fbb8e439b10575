#include "gameserver/Company.h"
#include "gameserver/Duels.h"
#include "gameserver/Guilds.h"
#include "gameserver/Town.h"
#include "net/messages/pt_23.h"

// Friendly duels. Bots always accept an invitation after a moment.
namespace {
constexpr double HESITATES = 1.5, PATIENCE = 15; // seconds until a bot accepts; until an invitation expires
constexpr int SECONDS = 180;
enum Refusal : uint8_t { none, AWAY, FIGHTS, ASKED = 4, TOO_SOON };

struct Invitation { // the invitation that a player has sent
	ObjId to;
	double since = 0;
};

constexpr DuelKind SPARRING{
	.scene = ObjId(5000013),
	.seconds = SECONDS,
	.begins =
		[](Player &player, Player &against, bool facesRight) {
			player.push(SCMD23703{.defender = defenderOf<DATA_QIECUO_DEFENDER>(against, player, facesRight),
								  .remain_time = SECONDS,
								  .dir = facesRight});
		},
	.counts = [](Player &player, int seconds) { player.push(SCMD23705{int16_t(seconds)}); },
	.ends = [](Player &player, Player &, bool won) { player.push(SCMD23704{won}); }};

bool isFree(Player &who)
{
	return !Battle::of(who) && (who.line ? isTown(who.scene) : !isPlayed(who));
}

// Whether this player has sent or received an invitation that is still open.
bool waits(Player &who)
{
	return who.its<Invitation>().to || std::ranges::any_of(who.server.players(), [&](auto &it) {
			   return it->template its<Invitation>().to == who.id;
		   });
}

SCMD11071 invite(Player &player, ObjId whom)
{
	const auto other = playerOf(player.server, whom);
	if(!other || other.get() == &player || !toPlayerCard(*other).online_flag)
		return {AWAY};
	if(!isFree(*other))
		return {FIGHTS};
	if(waits(player))
		return {TOO_SOON};
	if(waits(*other))
		return {ASKED};
	player.its<Invitation>() = {whom, now()};
	other->push(SCMD11072{player.role.ga.name, player.id});
	return {none, other->role.ga.name};
}

void answer(Player &invitee, ObjId inviter, bool accepts)
{
	const auto by = playerOf(invitee.server, inviter);
	if(!by || by->its<Invitation>().to != invitee.id)
		return;
	by->its<Invitation>() = {};
	accepts = accepts && isFree(*by);
	by->push(SCMD11074{invitee.id, accepts, invitee.role.ga.name});
	if(accepts)
		startDuel(*by, invitee, SPARRING);
}

void waitForAnswer(Player &inviter)
{
	const Invitation asked = inviter.its<Invitation>();
	const auto other = asked.to ? playerOf(inviter.server, asked.to) : nullptr;
	if(!other)
		return;
	if(!isPlayed(*other) && now() >= asked.since + HESITATES)
		answer(*other, inviter.id, true);
	if(now() < asked.since + PATIENCE)
		return;
	inviter.its<Invitation>() = {};
	inviter.push(SCMD11075{1, other->role.ga.name});
	other->push(SCMD11075{0, inviter.role.ga.name});
}

const Feature sparring([](GameServer &server) {
	server.answer<CCMD11071>([](Player &player, const CCMD11071 &asked) { return invite(player, asked.invitee_id); });
	server.answer<CCMD11073>([](Player &player, const CCMD11073 &asked) {
		answer(player, asked.inviter_id, asked.response);
		return SCMD11073{asked.inviter_id};
	});
	server.go([](Player &player) {
		for(auto &inviter : whoPlay(player.server)) // includes players who are offline
			waitForAnswer(*inviter);
	});
});
}
