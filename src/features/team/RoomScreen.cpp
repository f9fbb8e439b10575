#include "features/team/RoomScreen.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/team/TeamRoom.h"
#include "ui/Dialog.h"

void RoomScreen::makeRoom(std::initializer_list<const char *> members)
{
	onButton("onInvite", [this] { invite(); });
	onButton("onStart", [this] { room.startFight(); });
	onButton("onReady", [this] { room.setReady(!isReady); });
	onButton("onKickOut", [this] { sendAway(); });
	int slot = 2; // The leader is in slot 1.
	for(const char *handler : members)
		onButton(handler, [this, slot = slot++] { chooseMember(slot); });
	stage = std::make_unique<RoomStage>(*dialog()->layout(), room);
	keepSubscription(room.news.connect([this](const RoomNews &news) { hear(news); }));
}

void RoomScreen::destroy(bool)
{
	stage = nullptr;
}

bool RoomScreen::blocksInterruptions() const
{
	return room.getIsInRoom() || begins;
}

void RoomScreen::showTeam(std::initializer_list<int> bosses)
{
	node("leaderNode").setVisible(room.isLeader());
	node("playerNode").setVisible(!room.isLeader());
	showReady(false);
	chooseMember(0);
	stage->showTeam(bosses);
}

void RoomScreen::hear(const RoomNews &news)
{
	stage->follow(news);
	if(news.what == RoomNews::begins || news.what == RoomNews::left)
		begins = news.what == RoomNews::begins;
	if(news.what == RoomNews::selfReady)
		showReady(news.value == 1);
	const bool gone = news.what == RoomNews::quit && news.slot == chosenMember;
	if(news.what == RoomNews::sentAway || gone) // Otherwise the slot would stay selected for the next member.
		chooseMember(0);
}

void RoomScreen::showReady(bool ready)
{
	isReady = ready;
	node<Label>("ttfPlayerState").setText(text(ready ? "multiCopy.state_unready" : "multiCopy.state_ready"));
}

void RoomScreen::chooseMember(int slot)
{
	chosenMember = slot;
	node<MenuItem>("btnKick").setEnabled(slot > 0);
	for(int i = 2; Node *ring = find("sprChosen" + std::to_string(i)); i++)
		ring->setVisible(i == slot);
}

void RoomScreen::sendAway()
{
	const auto *member = room.member(chosenMember);
	if(!member)
		return;
	room.kickPlayer(member->player_id);
	chooseMember(0); // After a second tap the server would refuse the request.
}
