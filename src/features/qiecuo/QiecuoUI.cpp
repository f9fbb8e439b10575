#include "features/qiecuo/QiecuoUI.h"
#include "app/update/UpdateController.h"
#include "battle/show/RoleGraph.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/qiecuo/QiecuoController.h"
#include "scene/Dress.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/Turns.h"
#include "ui/widgets/CountDown.h"

namespace {
// Start of the displayed countdown, in seconds. The server decides when the invitation really expires.
constexpr double WAITING_SECONDS = 14;

std::string formatWholeSeconds(double seconds)
{
	return std::to_string(int(seconds));
}

// Stops the hero if he is walking to a task's dialogue, which would close the invitation.
void stopHero()
{
	if(MainRole *hero = the<Game>().getMainRole())
		hero->stand();
}
}

void QiecuoUI::initUI()
{
	stopHero();
	node<Label>("ttfContent").setText(text("friend.qiecuo_inviter.content", invitedName));
	countDown(node<Label>("ttfTime"), TimeLeft(WAITING_SECONDS), formatWholeSeconds);
}

void QiecuoInviteeUI::initUI()
{
	stopHero();
	node<Label>("ttfContent").setText(text("friend.qiecuo_invitee.content", inviterName));
	countDown(node<Label>("ttfTime"), TimeLeft(WAITING_SECONDS), formatWholeSeconds);
	onButton("menuItemAcceptclick", [this] {
		hideDlg();
		the<UpdateController>().check_sacred_weapon_skill_armature(
			[id = inviterId] { the<QiecuoController>().response_qiecuo(true, id); });
	});
	onButton("menuItemRejectclick", [this] {
		the<QiecuoController>().response_qiecuo(false, inviterId);
		hideDlg();
	});
}

bool cancelInvitations()
{
	the<Turns>().removeEntries(Turns::challenge);
	const bool wasOpen = QiecuoUI::getInstance() || QiecuoInviteeUI::getInstance();
	QiecuoUI::closeDlg();
	QiecuoInviteeUI::closeDlg();
	return wasOpen;
}

void QiecuoResultUI::initUI()
{
	DuelResult::initUI();
	node("nodeHero").add(createHeroFigure());
	node("nodeRival").add(createRivalFigure());
}
