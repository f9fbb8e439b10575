#include "gameserver/Company.h"
#include "gameserver/Duels.h"
#include "gameserver/Guilds.h"
#include "gameserver/Town.h"
#include "net/messages/pt_23.h"

// Friendly duels. Bots always accept an invitation after a moment.
namespace {
// Seconds until a bot accepts an invitation; seconds until an invitation expires.
constexpr double BOT_ANSWER_SECONDS = 1.5, INVITATION_SECONDS = 15;
constexpr int SECONDS = 180;
enum Refusal : uint8_t { none, AWAY, FIGHTS, ASKED = 4, TOO_SOON };

struct Invitation { // the invitation that a player has sent
	ObjId to;
	double since = 0;
};

constexpr DuelKind SPARRING{
	.scene = ObjId(5000013),
	.maxSeconds = SECONDS,
	.introduceOpponent =
		[](Player &player, Player &against, bool facesRight) {
			player.push(
				FriendlyDuelStarted{.defender = makeOpponentInfo<DATA_QIECUO_DEFENDER>(against, player, facesRight),
									.remain_time = SECONDS,
									.dir = facesRight});
		},
	.onFightStarted = [](Player &player, int seconds) { player.push(FriendlyDuelTimeLeft{int16_t(seconds)}); },
	.onFightEnded = [](Player &player, Player &, bool won) { player.push(FriendlyDuelResult{won}); }};

bool canDuel(Player &player)
{
	return !Battle::of(player) && (player.line ? isTown(player.scene) : !isHuman(player));
}

// Whether this player has sent or received an invitation that is still open.
bool hasOpenInvitation(Player &player)
{
	return player.data<Invitation>().to || std::ranges::any_of(player.server.onlinePlayers(), [&](auto &it) {
			   return it->template data<Invitation>().to == player.id;
		   });
}

DuelOpponentInvited sendDuelInvitation(Player &player, ObjId inviteeId)
{
	const auto invitee = findPlayerById(player.server, inviteeId);
	if(!invitee || invitee.get() == &player || !toPlayerCard(*invitee).online_flag)
		return {AWAY};
	if(!canDuel(*invitee))
		return {FIGHTS};
	if(hasOpenInvitation(player))
		return {TOO_SOON};
	if(hasOpenInvitation(*invitee))
		return {ASKED};
	player.data<Invitation>() = {inviteeId, now()};
	invitee->push(DuelInvitationReceived{player.role.ga.name, player.id});
	return {none, invitee->role.ga.name};
}

void answerInvitation(Player &invitee, ObjId inviterId, bool accepts)
{
	const auto inviter = findPlayerById(invitee.server, inviterId);
	if(!inviter || inviter->data<Invitation>().to != invitee.id)
		return;
	inviter->data<Invitation>() = {};
	accepts = accepts && canDuel(*inviter);
	inviter->push(InviteeAnsweredDuelInvitation{invitee.id, accepts, invitee.role.ga.name});
	if(accepts)
		startDuel(*inviter, invitee, SPARRING);
}

void updateInvitation(Player &inviter)
{
	const Invitation invitation = inviter.data<Invitation>();
	const auto invitee = invitation.to ? findPlayerById(inviter.server, invitation.to) : nullptr;
	if(!invitee)
		return;
	if(!isHuman(*invitee) && now() >= invitation.since + BOT_ANSWER_SECONDS)
		answerInvitation(*invitee, inviter.id, true);
	if(now() < invitation.since + INVITATION_SECONDS)
		return;
	inviter.data<Invitation>() = {};
	inviter.push(DuelInvitationExpired{1, invitee->role.ga.name});
	invitee->push(DuelInvitationExpired{0, inviter.role.ga.name});
}

const Feature sparring([](GameServer &server) {
	server.answer<InviteDuelOpponent>(
		[](Player &player, const InviteDuelOpponent &asked) { return sendDuelInvitation(player, asked.invitee_id); });
	server.answer<AnswerDuelInvitation>([](Player &player, const AnswerDuelInvitation &asked) {
		answerInvitation(player, asked.inviter_id, asked.response);
		return DuelInvitationAnswered{asked.inviter_id};
	});
	server.callOnPlayerTick([](Player &player) {
		// Not only for online players, since the invitations of players who went offline have to expire, too.
		for(auto &inviter : humanPlayers(player.server))
			updateInvitation(*inviter);
	});
});
}
