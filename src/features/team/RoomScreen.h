#pragma once
#include "features/team/RoomStage.h"
#include "ui/Screen.h"
#include <memory>

class TeamRoom;

// A screen with the player's team before its fight, and the controls of the leader and the other members. The layout
// has the nodes for RoomStage, and these:
//
//	leaderNode	  the leader's buttons, with the handlers onKickOut (for the node btnKick), onInvite and onStart
//	sprChosen2 ... the ring round the selected member
//	playerNode	  the button of the other members, with the handler onReady and the text ttfPlayerState
class RoomScreen : public DialogUI {
public:
	explicit RoomScreen(TeamRoom &room) : room(room) {}
	void destroy(bool keepTextures) override;
	bool blocksInterruptions() const override; // Closing this screen would leave the team.

protected:
	// `memberHandlers` are the layout's handlers for selecting the members in slots 2, 3 ...
	void initRoom(std::initializer_list<const char *> memberHandlers);
	void showTeam(std::initializer_list<int> bossResIds); // call it after initRoom(), once the player is in a room
	virtual void onRoomEvent(const RoomEvent &event);
	virtual void openInviteScreen() = 0;

	TeamRoom &room;

private:
	void showReadyState(bool ready);
	static constexpr int NOBODY = 0; // instead of a slot
	void selectTeamMember(int slot); // selects a member, whom the leader can remove; or NOBODY
	void kickSelectedMember();

	int selectedMemberSlot = NOBODY;
	bool isReady = false;
	bool isFightBeginning = false;
	std::unique_ptr<RoomStage> stage;
};
