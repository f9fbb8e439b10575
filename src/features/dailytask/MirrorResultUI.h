#pragma once
#include "features/duel/DuelResult.h"
#include "ui/RewardText.h"

// The result of a duel against the mirror or against a governor. Only the mirror gives rewards.
class MirrorResultUI : public Screen<MirrorResultUI, DuelResult> {
public:
	static constexpr const char *NAME = "MirrorResultUI";
	explicit MirrorResultUI(bool won, std::optional<RewardItems> rewards = {});
	void initUI() override;

private:
	void showFighters();
	void showRewards();
	const std::optional<RewardItems> rewards;
};
