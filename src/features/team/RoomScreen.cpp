/*
 * Connects the buttons of a team's screen with its TeamRoom and passes the room's events on to a
 * RoomStage, which draws the members. Taps mostly send requests; the display follows when the room
 * reports the result as an event. initRoom() has to run before showTeam(), because it creates the
 * stage.
 */
#include "features/team/RoomScreen.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/team/TeamRoom.h"
#include "ui/Dialog.h"

void RoomScreen::initRoom(std::initializer_list<const char *> memberHandlers)
{
	onButton("onInvite", [this] { openInviteScreen(); });
	onButton("onStart", [this] { room.startFight(); });
	// Asks for the opposite of the last confirmed state. isReady itself changes when the selfReady
	// event arrives.
	onButton("onReady", [this] { room.setReady(!isReady); });
	onButton("onKickOut", [this] { kickSelectedMember(); });

	int slot = 2; // The leader is in slot 1.
	for(const char *handler : memberHandlers) {
		// The slot is captured by value, so the first handler keeps 2 and the second 3.
		onButton(handler, [this, slot] { selectTeamMember(slot); });
		slot++;
	}

	stage = std::make_unique<RoomStage>(*dialog()->layout(), room);
	keepSubscription(room.roomEvents.connect([this](const RoomEvent &event) { onRoomEvent(event); }));
}

void RoomScreen::destroy(bool)
{
	// The stage refers to the dialog's layout without owning it, so it must not outlive the
	// layout.
	stage = nullptr;
}

bool RoomScreen::blocksInterruptions() const
{
	// TeamRoom clears its own flag just before it fires fightBegins. From that event on,
	// isFightBeginning keeps the screen protected.
	return room.getIsInRoom() || isFightBeginning;
}

void RoomScreen::showTeam(std::initializer_list<int> bossResIds)
{
	node("leaderNode").setVisible(room.isLeader());
	node("playerNode").setVisible(!room.isLeader());
	showReadyState(false);
	selectTeamMember(NOBODY);
	stage->showTeam(bossResIds);
}

void RoomScreen::onRoomEvent(const RoomEvent &event)
{
	stage->onRoomEvent(event);
	if(event.what == RoomEvent::fightBegins)
		isFightBeginning = true;
	if(event.what == RoomEvent::left)
		isFightBeginning = false;
	if(event.what == RoomEvent::selfReady)
		showReadyState(event.value == 1);

	const bool hasSelectedMemberLeft = event.what == RoomEvent::memberLeft && event.slot == selectedMemberSlot;
	if(event.what == RoomEvent::memberRemoved || hasSelectedMemberLeft)
		selectTeamMember(NOBODY); // Otherwise the slot would stay selected for the next member.
}

void RoomScreen::showReadyState(bool ready)
{
	isReady = ready;
	// The button names what a tap will do, so a player who is ready sees the text for the opposite
	// state.
	node<Label>("ttfPlayerState").setText(text(ready ? "multiCopy.state_unready" : "multiCopy.state_ready"));
}

void RoomScreen::selectTeamMember(int slot)
{
	selectedMemberSlot = slot;
	node<MenuItem>("btnKick").setEnabled(slot != NOBODY);
	// The loop ends at the first missing ring, so the layout must number them without gaps from 2.
	// NOBODY is 0 and matches no ring, which hides them all.
	for(int i = 2; Node *ring = find("sprChosen" + std::to_string(i)); i++)
		ring->setVisible(i == slot);
}

void RoomScreen::kickSelectedMember()
{
	const auto *member = room.getMember(selectedMemberSlot);
	// Also covers NOBODY, since getMember() returns null for slot 0.
	if(!member)
		return;
	room.kickPlayer(member->player_id);
	selectTeamMember(NOBODY); // Otherwise a second tap would send another request, which the server would refuse.
}
