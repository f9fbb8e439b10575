#pragma once
#include "core/Event.h"
#include "net/messages/pt_13.h"

inline constexpr EventName<> ON_GET_EXP{"ON_GET_EXP"}; // the experience of the training was claimed

// Training: the hero gains experience while the player is away.
class TrainingController {
public:
	void start();

	void requestTrainingInfo();
	void getExperience();

	const OfflineTraining &trainingInfo() const { return info; }
	int getMaxSec(int vipLevel) const; // the longest time for which the hero gains experience
	int getExpPerSec(int roleLevel) const;

private:
	OfflineTraining info;
};
