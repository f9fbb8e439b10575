#pragma once
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// The shop of a pedlar. The barracks have no place for the pedlar yet, so this screen can only be opened by name.
class CampBusinessUI : public Screen<CampBusinessUI> {
public:
	static constexpr const char *NAME = "CampBusinessUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	List<uint8_t> *goods = nullptr;
};
