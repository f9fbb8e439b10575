#include "features/abyss/AbyssInviteTeammateUI.h"
#include "config/tables/AbyssCfg.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "features/abyss/AbyssController.h"
#include "features/abyss/AbyssGoods.h"
#include "features/abyss/AbyssInviteListUI.h"
#include "ui/Dialog.h"
#include "ui/UnwantedTaps.h"

namespace {
constexpr int TIGER = 42030245, BULL = 42010103; // figure ids
}

AbyssInviteTeammateUI::AbyssInviteTeammateUI() : Screen(the<AbyssController>()) {}

void AbyssInviteTeammateUI::initUI()
{
	initRoom({"onTeammate"});
	on("onClose", [this] { room.leaveTeam(); }); // RoomEvent::left then closes the screen
	showBarrierAndTeam();
}

void AbyssInviteTeammateUI::finishAnimation()
{
	// A second tap on the previous screen would land here and start the run without a teammate.
	ignoreImpatientTap(*dialog());
}

// The player leaves the room whenever this screen closes, since no other screen shows the room.
void AbyssInviteTeammateUI::destroy(bool keepTextures)
{
	RoomScreen::destroy(keepTextures);
	if(room.getIsInRoom())
		room.leaveTeam();
}

void AbyssInviteTeammateUI::showBarrierAndTeam()
{
	const int barrierId = room.getTeamInfo() ? room.getTeamInfo()->barrier_id : 0;
	if(const AbyssBarrierRow *barrier = the<AbyssCfg>().getBarrierByID(barrierId)) {
		node<Label>("ttfBarrierName").setText(barrier->name);
		node<Sprite>("sprHard").setFrame(abyssDifficultyFrame(*barrier));
		showAbyssRewards(node("nodeRewardBg"), barrier->dis_rewards);
	}
	showTeam({TIGER, BULL});
}

void AbyssInviteTeammateUI::onRoomEvent(const RoomEvent &event)
{
	RoomScreen::onRoomEvent(event);
	if(event.what == RoomEvent::left)
		hideDlg();
}

void AbyssInviteTeammateUI::openInviteScreen()
{
	if(const auto *team = room.getTeamInfo())
		AbyssInviteListUI::showDlg(room, team->barrier_id);
}
