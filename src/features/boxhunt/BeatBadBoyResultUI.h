#pragma once
#include "features/boxhunt/BoxHunt.h"
#include "ui/Screen.h"

// The result of a box hunt. The player returns to town when this screen closes.
class BeatBadBoyResultUI : public Screen<BeatBadBoyResultUI> {
public:
	static constexpr const char *NAME = "BeatBadBoyResultUI";
	BeatBadBoyResultUI();

	void initUI() override;
	void destroy(bool keepTextures) override;

private:
	const std::weak_ptr<BoxHunt> hunt; // expired once the player is on the way to another scene
};
