#pragma once
#include "core/Enums.h"
#include "ui/RewardText.h"

// Panels that describe what was tapped, beside it. There are none yet.
class TipsManager
{
public:
	void showTips(TipsType::Value /*kind*/, const RewardItem & /*what*/, Node & /*beside*/) {}
};
