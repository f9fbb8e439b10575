#pragma once
#include "ui/Screen.h"

struct MountRow;

// What a mount that the player lacks takes, and the button that gets it.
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
	Subscription waits; // for what using the item does
};
