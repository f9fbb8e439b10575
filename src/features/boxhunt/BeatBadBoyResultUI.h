#pragma once
#include "features/boxhunt/BoxHunt.h"
#include "ui/Screen.h"

// What a hunt for boxes has brought. Whatever closes it leads back to town.
class BeatBadBoyResultUI : public Screen<BeatBadBoyResultUI> {
public:
	static constexpr const char *NAME = "BeatBadBoyResultUI";
	BeatBadBoyResultUI();

	void initUI() override;
	void destroy(bool keepTextures) override;

private:
	const std::weak_ptr<BoxHunt> hunt; // gone when the player is on his way elsewhere
};
