#pragma once
#include "ui/RewardText.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// The daily rewards for guild members, and the additional ones for a city that the guild holds.
class UnionWelfareUI : public Screen<UnionWelfareUI> {
public:
	static constexpr const char *NAME = "UnionWelfareUI";
	void initUI() override;
	void refresh() override;

private:
	List<RewardItem> *makeShelf(const char *place);
	List<RewardItem> *everyday = nullptr, *ofCity = nullptr;
};
