#include "features/qiecuo/QiecuoController.h"
#include "config/Registry.h"
#include "core/MultiLang.h"
#include "features/duel/Duel.h"
#include "features/qiecuo/QiecuoUI.h"
#include "net/GameSocket.h"
#include "net/messages/pt_11.h"
#include "scene/Game.h"
#include "ui/AlertManager.h"
#include "ui/Replies.h"
#include "ui/ScreenLock.h"
#include "ui/Turns.h"

namespace {
class QiecuoDuel : public HostedDuel {
public:
	QiecuoDuel(const FriendlyDuelStarted &duel, DuelTime time)
		: HostedDuel(createRival(duel.defender), duel.dir == 1, time, "qiecuo.exit_confirm")
	{
		maxRefloats = the<Registry>().get("battleConf.totalRefloatLimQiecuo", 0);
	}
};
}

void QiecuoController::start()
{
	subscribeToInvitations();
	the<SceneFeatures>().registerMode(
		{SceneType::stQiecuo}, [this] { return lastDuel ? std::make_shared<QiecuoDuel>(*lastDuel, time) : nullptr; });

	auto &socket = the<GameSocket>();

	socket.on<FriendlyDuelStarted>([this](const FriendlyDuelStarted &duel) {
		lastDuel = duel;
		time = {duel.remain_time};
	});

	socket.on<FriendlyDuelResult>([](const FriendlyDuelResult &result) {
		const bool isWon = result.fight_result == 1;
		if(auto *duel = the<SceneFeatures>().getCurrentBout<QiecuoDuel>())
			duel->finish(isWon, [isWon] { QiecuoResultUI::showDlg(isWon); });
	});

	socket.on<FriendlyDuelTimeLeft>([this](const FriendlyDuelTimeLeft &message) {
		time = {message.remain_time, true};
		if(auto *duel = the<SceneFeatures>().getCurrentBout<QiecuoDuel>())
			duel->setTimeLeft(time);
	});
}

void QiecuoController::requestQiecuo(ObjId playerId)
{
	the<GameSocket>().sendUnlessReplyPending(InviteDuelOpponent{playerId});
}

void QiecuoController::response_qiecuo(bool accepts, ObjId inviterId)
{
	the<GameSocket>().send(AnswerDuelInvitation{inviterId, accepts});
}

void QiecuoController::subscribeToInvitations()
{
	auto &socket = the<GameSocket>();

	socket.on<DuelOpponentInvited>([](const DuelOpponentInvited &reply) {
		if(reportResult(reply) && !QiecuoInviteeUI::getInstance())
			QiecuoUI::showDlg(reply.invitee_name);
	});

	socket.on<DuelInvitationReceived>([](const DuelInvitationReceived &invitation) {
		if(!the<Game>().isTown())
			return;
		const auto askPlayer = [invitation, connection = the<GameSocket>().connectionNumber()] {
			const bool isStillConnected = the<GameSocket>().connectionNumber() == connection;
			if(isStillConnected && !QiecuoUI::getInstance())
				QiecuoInviteeUI::showDlg(invitation.inviter_name, invitation.inviter_id);
		};
		// Wait while the screen is locked: a screen that is still loading, such as the one after a return to town,
		// would close the invitation.
		the<Turns>().enqueue(Turns::challenge, askPlayer, [] { return !the<ScreenLock>().isLocked(); });
	});

	socket.on<InviteeAnsweredDuelInvitation>([](const InviteeAnsweredDuelInvitation &reply) {
		cancelInvitations();
		const bool isRejected = reply.response == 0;
		if(isRejected && reply.invitee_name)
			showAlert(
				AlertOK{.content = text("friend.qiecuo_inviter.berejected", *reply.invitee_name, *reply.invitee_name)});
	});

	socket.on<DuelInvitationExpired>([](const DuelInvitationExpired &timeout) {
		const bool wasWaiting = cancelInvitations();
		if(wasWaiting && timeout.ab_flag == 1)
			showAlert(AlertOK{.content = text("friend.qiecuo_inviter.timeout", timeout.peer_name, timeout.peer_name)});
	});
}
