#pragma once
#include "config/Table.h"
#include <tuple>

// An attack formation.
struct AttFormRow {
	int id = 0;
	std::string name;
	int attr_type = 0; // BattleAttribute that the formation raises
	int enable_lv = 0; // hero level that opens the formation
};

struct AttFormStepRow {
	int id = 0;
	int form_id = 0, lv = 0, pos = 0; // pos is the step within the level, from 1 to 8
	int enable_lv = 0;
	int attr_add = 0;
	int strategy = 0, coin = 0;
	int gold = 0; // price for players who pay gold instead of strategy points
	int upgrade_rate = 0; // chance of success in 1/10000
};

class AttFormCfg : public Table<AttFormRow> {
public:
	void load() override;
	const AttFormRow *getForm(int id) const { return get(id); }
	const std::map<int, AttFormRow> &getAllForms() const { return all(); }
	int getFormNum() const { return countKeysUntilGap(all()); }
	const AttFormStepRow *getFormStep(int formId, int level, int step) const
	{
		return findRow(steps, {formId, level, step});
	}

private:
	std::map<std::tuple<int, int, int>, AttFormStepRow> steps; // by formation, level and step
};
