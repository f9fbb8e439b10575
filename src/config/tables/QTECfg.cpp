/*
 * Reads the quick-time events and builds a second index, so that an event can be found by its
 * monster as well as by its id.
 */
#include "config/tables/QTECfg.h"
#include "config/Literal.h"
#include "core/Enums.h"

// Parses "[200,50]": coins, followed by experience for skills. Either number can be missing.
static std::vector<RewardEntry> parseReward(const std::string &text)
{
	std::vector<RewardEntry> rewards;
	const Literal numbers = parseSquareBracketLiteral(text);
	// Places count from 1, so "[200,50]" gives 200 coins and 50 experience; a missing number adds
	// no entry.
	if(numbers[1])
		rewards.push_back({RewardType::eCoin, toInt(numbers[1].num())});
	if(numbers[2])
		rewards.push_back({RewardType::eExperience, toInt(numbers[2].num())});
	return rewards;
}

template <class Fields> void fields(Fields &key, QTERow &row)
{
	key.rowId(row.id);
	key("mon_id", row.mon_id);
	key("duration", row.duration);
	key("reward", row.reward, parseReward);
}

void QTECfg::load()
{
	readMainFile("ini/qte_config.ini");
	// The index points into the rows, so it is rebuilt after each read. If two events name the
	// same monster, the one with the higher id stays.
	sAllQTEByMonId.clear();
	for(auto &[id, row] : all())
		sAllQTEByMonId[row.mon_id] = &row;
}

const QTERow *QTECfg::getQTEByMonId(int monsterId) const
{
	const auto it = sAllQTEByMonId.find(monsterId);
	return it == sAllQTEByMonId.end() ? nullptr : it->second;
}
