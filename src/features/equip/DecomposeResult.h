#pragma once
#include "ui/RewardText.h"

// The result of decomposing several items. It is created from the server's reply, which is EquipmentBatchDecomposed for
// equipment, EquipmentFragmentsDecomposed for fragments and MountEquipmentBatchDecomposed for mount gear.
struct DecomposeResult {
	template <class Reply>
	explicit DecomposeResult(const Reply &reply) : command(Reply::command.number), rewards(reply.reward_items)
	{
		for(auto &item : reply.ret_info)
			(item.ret == 0 ? done : failed)++;
		if constexpr(requires { reply.reward_jadestone; })
			stones = reply.reward_jadestone;
	}

	int command;
	int done = 0, failed = 0;
	RewardItems rewards, stones; // `stones` were inlaid in the equipment
};

std::vector<Markup> describeDecomposeResult(const DecomposeResult &result);
void showDecomposeInfo(const DecomposeResult &result); // shows the result in an alert
