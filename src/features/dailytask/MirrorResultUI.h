#pragma once
#include "features/duel/DuelResult.h"
#include "ui/RewardText.h"

// The result of a duel against the mirror or against a governor. Only the mirror gives rewards.
class MirrorResultUI : public Screen<MirrorResultUI, DuelResult> {
public:
	static constexpr const char *NAME = "MirrorResultUI";
	explicit MirrorResultUI(bool won, std::optional<RewardItems> mirrorRewards = {});
	void initUI() override;

private:
	void showFighters();
	void showRewards();
	bool isMirrorDuel() const { return rewards.has_value(); }

	const std::optional<RewardItems> rewards; // empty after a duel against a governor
};
