#pragma once
#include "features/team/RoomScreen.h"

// The room in which two players gather before a run through the abyss.
class AbyssInviteTeammateUI : public Screen<AbyssInviteTeammateUI, RoomScreen> {
public:
	static constexpr const char *NAME = "AbyssInviteTeammateUI";
	AbyssInviteTeammateUI();

	void initUI() override;
	void finishAnimation() override;
	void destroy(bool keepTextures) override;
	void showBarrierAndTeam();

private:
	void onRoomEvent(const RoomEvent &event) override;
	void openInviteScreen() override;
};
