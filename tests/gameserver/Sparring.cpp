/*
 * Lets a player invite another to a duel, and starts it if the answer is yes. An invitation is
 * stored only with its inviter, so those a player has received are found by searching the others.
 * Humans answer with a request and bots in the tick; both ways lead to answerInvitation, which
 * clears the invitation before it starts the duel. The tick also ends invitations that got no
 * answer in time.
 */
#include "gameserver/Company.h"
#include "gameserver/Duels.h"
#include "gameserver/Guilds.h"
#include "gameserver/Town.h"
#include "net/messages/pt_23.h"

// Friendly duels. Bots always accept an invitation after a moment.
namespace {
constexpr double BOT_ANSWERS_AFTER = 1.5, INVITATION_EXPIRES_AFTER = 15; // in seconds
constexpr int DUEL_SECONDS = 180;

// There is one per player, so a player can't invite two others at once.
struct Invitation { // the invitation that a player has sent
	ObjId inviteeId; // 0 without an invitation
	double since = 0;
};

// ---------------------------------------------------------------- the fight

void introduceOpponent(Player &player, Player &opponent, bool facesRight)
{
	player.push(FriendlyDuelStarted{.defender = makeOpponentInfo<DATA_QIECUO_DEFENDER>(opponent, player, facesRight),
									.remain_time = DUEL_SECONDS,
									.dir = facesRight});
}

void sendTimeLeft(Player &player, int seconds)
{
	player.push(FriendlyDuelTimeLeft{int16_t(seconds)});
}

void sendResult(Player &player, Player &, bool won)
{
	player.push(FriendlyDuelResult{won});
}

constexpr DuelKind FRIENDLY_DUEL{.scene = ObjId(5000013),
								 .maxSeconds = DUEL_SECONDS,
								 .introduceOpponent = introduceOpponent,
								 .onFightStarted = sendTimeLeft,
								 .onFightEnded = sendResult};

// ---------------------------------------------------------------- invitations

// Players can duel while they are in town. Bots always can.
bool canDuel(Player &player)
{
	if(Battle::of(player))
		return false;
	// Without a line only bots can duel, and their scene doesn't matter.
	return player.line ? isTown(player.scene) : !isHuman(player);
}

// Whether this player has sent or received an invitation that is still open.
bool hasOpenInvitation(Player &player)
{
	if(player.data<Invitation>().inviteeId)
		return true;
	// Searches the inviters, because nothing is stored with the player who was invited.
	for(auto &inviter : player.server.onlinePlayers())
		if(inviter->data<Invitation>().inviteeId == player.id)
			return true;
	return false;
}

DuelOpponentInvited sendDuelInvitation(Player &player, const InviteDuelOpponent &request)
{
	enum Refusal : uint8_t { NOT_ONLINE = 1, IN_FIGHT, HAS_INVITATION = 4, TOO_SOON };
	const auto invitee = findPlayerById(player.server, request.invitee_id);
	// Players who invite themselves get NOT_ONLINE, too.
	if(!invitee || invitee.get() == &player || !toPlayerCard(*invitee).online_flag)
		return {NOT_ONLINE};
	if(!canDuel(*invitee))
		return {IN_FIGHT};
	// TOO_SOON is about the sender's own open invitation, HAS_INVITATION about one of the invitee.
	if(hasOpenInvitation(player))
		return {TOO_SOON};
	if(hasOpenInvitation(*invitee))
		return {HAS_INVITATION};

	player.data<Invitation>() = {invitee->id, now()};
	invitee->push(DuelInvitationReceived{player.role.ga.name, player.id});
	return {.invitee_name = invitee->role.ga.name};
}

void answerInvitation(Player &invitee, ObjId inviterId, bool accepts)
{
	const auto inviter = findPlayerById(invitee.server, inviterId);
	// Ignores an answer that comes too late, comes twice, or comes from somebody who wasn't
	// invited by this player.
	if(!inviter || inviter->data<Invitation>().inviteeId != invitee.id)
		return;

	inviter->data<Invitation>() = {};
	// The inviter may have left town or begun a fight since sending the invitation. A yes then
	// counts as a no, and the inviter is told canStart instead of the original answer.
	const bool canStart = accepts && canDuel(*inviter);
	inviter->push(InviteeAnsweredDuelInvitation{invitee.id, canStart, invitee.role.ga.name});
	if(canStart)
		startDuel(*inviter, invitee, FRIENDLY_DUEL);
}

DuelInvitationAnswered answerDuelInvitation(Player &player, const AnswerDuelInvitation &request)
{
	answerInvitation(player, request.inviter_id, request.response);
	return {request.inviter_id};
}

void updateInvitation(Player &inviter)
{
	// A copy, because answerInvitation() clears the stored invitation while `since` is still
	// needed below.
	const Invitation invitation = inviter.data<Invitation>();
	if(!invitation.inviteeId)
		return;
	const auto invitee = findPlayerById(inviter.server, invitation.inviteeId);
	if(!invitee)
		return;

	// A bot says yes in the first tick that is at least 1.5 seconds after the invitation.
	if(!isHuman(*invitee) && now() >= invitation.since + BOT_ANSWERS_AFTER)
		answerInvitation(*invitee, inviter.id, true);
	if(now() >= invitation.since + INVITATION_EXPIRES_AFTER) {
		// Cleared so that the next tick doesn't report the end again. Both sides are told: ab_flag
		// is 1 for the inviter and 0 for the invitee.
		inviter.data<Invitation>() = {};
		inviter.push(DuelInvitationExpired{.ab_flag = 1, .peer_name = invitee->role.ga.name});
		invitee->push(DuelInvitationExpired{.ab_flag = 0, .peer_name = inviter.role.ga.name});
	}
}

// Also updates the invitations of players who are offline, because these have to expire, too.
void updateAllInvitations(Player &player)
{
	// Runs in the tick of each player and goes through all humans each time. The repetition does
	// no harm, since an invitation that is answered or expired is already cleared.
	for(auto &inviter : humanPlayers(player.server))
		updateInvitation(*inviter);
}

const Feature sparring([](GameServer &server) {
	server.answer<InviteDuelOpponent>(sendDuelInvitation);
	server.answer<AnswerDuelInvitation>(answerDuelInvitation);
	server.callOnPlayerTick(updateAllInvitations);
});
}
