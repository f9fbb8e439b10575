#pragma once
#include "core/Enums.h"
#include "ui/RewardText.h"

struct DATA_SCENE_USER;

// Panels that describe what was tapped, beside it. There are none yet.
class TipsManager {
public:
	void showTips(TipsType::Value /*kind*/, const RewardItem & /*what*/, Node & /*beside*/) {}
	void showFriendTips(const DATA_SCENE_USER & /*player*/) {} // what can be done with another player
};
