#pragma once
#include "ui/Screen.h"

struct MountRow;

// Shows what the player needs for a mount that he doesn't own, with the button to get it.
class MountActiveUI : public Screen<MountActiveUI> {
public:
	static constexpr const char *NAME = "MountActiveUI";
	explicit MountActiveUI(const MountRow &mount) : mount(mount) {}

	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;

private:
	void showLent();
	void showRank();
	void activate();
	void summon();
	void require(const char *value, const std::string &words, bool met);

	const MountRow &mount;
	Subscription waits; // waits for the result of using the item
};
