#pragma once
#include "ui/RewardText.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// The daily rewards for guild members, and additional rewards if the guild holds a city.
class UnionWelfareUI : public Screen<UnionWelfareUI> {
public:
	static constexpr const char *NAME = "UnionWelfareUI";
	void initUI() override;
	void refresh() override;

private:
	List<RewardItem> *makeShelf(const char *place);
	List<RewardItem> *everyday = nullptr, *ofCity = nullptr;
};
