#pragma once
#include "net/messages/pt_16.h"
#include "ui/Screen.h"

// Presents the new mount after the player has reached the next rank.
class MountUpgradeShow : public Screen<MountUpgradeShow> {
public:
	static constexpr const char *NAME = "MountUpgradeShow";
	explicit MountUpgradeShow(MountState record) : record(std::move(record)) {}

	void initUI() override;

private:
	const MountState record;
};
