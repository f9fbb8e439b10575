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
	QiecuoDuel(const SCMD23703 &told, DuelTime time)
		: HostedDuel(createRival(told.defender), told.dir == 1, time, "qiecuo.exit_confirm")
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
	socket.on<SCMD23703>([this](const SCMD23703 &told) {
		lastDuel = told;
		time = {told.remain_time};
	});
	socket.on<SCMD23704>([](const SCMD23704 &result) {
		if(auto *duel = the<SceneFeatures>().getCurrentBout<QiecuoDuel>())
			duel->finish(result.fight_result == 1, [won = result.fight_result == 1] { QiecuoResultUI::showDlg(won); });
	});
	socket.on<SCMD23705>([this](const SCMD23705 &told) {
		time = {told.remain_time, true};
		if(auto *duel = the<SceneFeatures>().getCurrentBout<QiecuoDuel>())
			duel->setTimeLeft(time);
	});
}

void QiecuoController::requestQiecuo(ObjId playerId)
{
	the<GameSocket>().sendUnlessReplyPending(CCMD11071{playerId});
}

void QiecuoController::response_qiecuo(bool accepts, ObjId inviterId)
{
	the<GameSocket>().send(CCMD11073{inviterId, accepts});
}

void QiecuoController::subscribeToInvitations()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD11071>([](const SCMD11071 &reply) {
		if(reportResult(reply) && !QiecuoInviteeUI::getInstance())
			QiecuoUI::showDlg(reply.invitee_name);
	});
	socket.on<SCMD11072>([](const SCMD11072 &asked) {
		if(!the<Game>().isTown())
			return;
		const auto ask = [asked, line = the<GameSocket>().connectionNumber()] {
			if(!QiecuoUI::getInstance() && the<GameSocket>().connectionNumber() == line)
				QiecuoInviteeUI::showDlg(asked.inviter_name, asked.inviter_id);
		};
		// Wait while the screen is locked: a screen that is still loading, such as the one after a return to town,
		// would close the invitation.
		the<Turns>().enqueue(Turns::challenge, ask, [] { return !the<ScreenLock>().isLocked(); });
	});
	socket.on<SCMD11074>([](const SCMD11074 &reply) {
		closeInvitationDialogs();
		if(reply.response == 0 && reply.invitee_name)
			showAlert(
				AlertOK{.content = text("friend.qiecuo_inviter.berejected", *reply.invitee_name, *reply.invitee_name)});
	});
	socket.on<SCMD11075>([](const SCMD11075 &late) {
		if(closeInvitationDialogs() && late.ab_flag == 1)
			showAlert(AlertOK{.content = text("friend.qiecuo_inviter.timeout", late.peer_name, late.peer_name)});
	});
}
