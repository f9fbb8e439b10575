#pragma once
#include "features/duel/DuelResult.h"
#include "ui/RewardText.h"

// How a fight against the mirror has ended, or against a governor, where nothing is to be won but the way on.
class MirrorResultUI : public Screen<MirrorResultUI, DuelResult> {
public:
	static constexpr const char *NAME = "MirrorResultUI";
	explicit MirrorResultUI(bool won, std::optional<RewardItems> rewards = {}); // of the mirror
	void initUI() override;

private:
	const std::optional<RewardItems> rewards;
};
