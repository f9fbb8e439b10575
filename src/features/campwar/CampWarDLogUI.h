#pragma once
#include "net/messages/pt_45.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// Attacks on the player's veins, the latest first.
class CampWarDLogUI : public Screen<CampWarDLogUI> {
public:
	static constexpr const char *NAME = "CampWarDLogUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	List<DATA_DEFENSE_LOG> *attacks = nullptr;
};
