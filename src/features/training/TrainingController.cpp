/*
 * Holds the server's last report on the hero's training and passes on claims of the gained
 * experience. A successful claim triggers ON_GET_EXP, on which an open TrainingUI starts counting
 * from 0; the stored report itself stays until the next one arrives.
 */
#include "features/training/TrainingController.h"
#include "config/tables/ExerciseCfg.h"
#include "config/tables/VipCfg.h"
#include "core/MultiLang.h"
#include "features/training/TrainingUI.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"

void TrainingController::start()
{
	the<Screens>().registerScreen<TrainingUI>();
	auto &socket = the<GameSocket>();
	socket.on<OfflineTraining>([this](const OfflineTraining &reply) { info = reply; });
	socket.on<OfflineTrainingClaimed>([](const OfflineTrainingClaimed &reply) {
		if(!reportResult(reply))
			return;
		showMsg(text("training.get_exp_success", reply.acc_exp));
		the<Event>().Trigger(ON_GET_EXP);
	});
}

void TrainingController::requestTrainingInfo()
{
	the<GameSocket>().send(RequestOfflineTraining{});
}

void TrainingController::getExperience()
{
	the<GameSocket>().sendUnlessRepeated(ClaimOfflineTraining{});
}

int TrainingController::getMaxSec(int vipLevel) const
{
	const VipRow *row = the<VipCfg>().get(vipLevel);
	// Without a row for the VIP level the limit is 0, and TrainingUI stops counting at its first
	// tick.
	return row ? row->exercise_acc_seconds : 0;
}

int TrainingController::getExpPerSec(int roleLevel) const
{
	auto &table = the<ExerciseCfg>(); // loaded here, as no other feature uses it
	// An empty table means that it hasn't been loaded yet, so later calls skip the loading.
	if(table.all().empty())
		table.load();
	const ExerciseRow *row = table.get(roleLevel);
	return row ? row->exp : 0;
}
