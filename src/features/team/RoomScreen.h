#pragma once
#include "features/team/RoomStage.h"
#include "ui/Screen.h"
#include <memory>

class TeamRoom;

// A screen in which the player's team stands before its fight, with what its leader and the others can do there. Beside
// what RoomStage needs its layout has
//
//	leaderNode	  for him: btnKick with onKickOut, onInvite, onStart, and onTeammate1 ... by which he chooses somebody
//	sprChosen2 ... the ring round whom he has chosen
//	playerNode	  for the others: onReady, its text ttfPlayerState
class RoomScreen : public DialogUI {
public:
	explicit RoomScreen(TeamRoom &room) : room(room) {}
	void destroy(bool keepTextures) override;
	bool holdsPlayer() const override; // else the team would part

protected:
	void makeRoom(std::initializer_list<const char *> members); // the handlers that choose slots 2, 3 ...
	void showTeam(std::initializer_list<int> bosses); // the player is in a room
	virtual void hear(const RoomNews &news);
	virtual void invite() = 0;

	TeamRoom &room;

private:
	void showReady(bool ready);
	void chooseMember(int slot); // the leader may send him away; 0 for nobody
	void sendAway();

	int chosenMember = 0;
	bool isReady = false;
	bool begins = false; // their fight
	std::unique_ptr<RoomStage> stage;
};
