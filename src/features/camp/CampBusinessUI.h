#pragma once
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// The rack of a pedlar. He has no place in the yard yet, so nothing opens it but its name.
class CampBusinessUI : public Screen<CampBusinessUI> {
public:
	static constexpr const char *NAME = "CampBusinessUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	List<uint8_t> *goods = nullptr;
};
