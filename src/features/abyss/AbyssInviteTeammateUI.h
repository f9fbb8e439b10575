#pragma once
#include "features/team/RoomScreen.h"

// A raft over the dark, where two stand before they go down.
class AbyssInviteTeammateUI : public Screen<AbyssInviteTeammateUI, RoomScreen> {
public:
	static constexpr const char *NAME = "AbyssInviteTeammateUI";
	AbyssInviteTeammateUI();

	void initUI() override;
	void finishAnimation() override;
	void destroy(bool keepTextures) override;
	void enterRoom();

private:
	void hear(const RoomNews &news) override;
	void invite() override;
};
