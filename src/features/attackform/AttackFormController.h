#pragma once
#include "net/messages/pt_13.h"
#include "ui/ReturnUI.h"
#include <map>

struct AttFormStepRow;

// A formation as last reported by the server, and the attribute that it raises (BattleAttribute; 0 for none).
struct FormInfo : DATA_FORM_INFO {
	int attr_type = 0;
	int totalAttributeBonus() const { return lv_accadd + step_accadd; }
	bool isComplete() const; // all statues of all levels are broken
};

// The eight attack formations. Each has nine levels, and breaking its eight statues completes a level.
class AttackFormController {
public:
	static constexpr int FORMS = 8, STEPS = 8, LEVELS = 9;

	void start();

	void queryAttackForm();
	void attackForm(int form, int paymentType = 0); // type: 1 to pay with strategy points, 2 with gold

	const FormInfo *getAttackFormInfo(int form) const; // null until the server has sent the formation

	// Whether the player can pay for five attempts at the next statue. Functions with `Once` check a single attempt.
	bool isFormCanBeAttack(int form) const { return canAfford(form, 5); }
	bool isFormCanBeAttackOnce(int form) const { return canAfford(form, 1); }
	bool anyFormCanBeAttack() const;
	bool anyFormCanBeAttackOnce() const;

	// For screens that lead the player to the formations: `show` is called when the formations close.
	void setReturnUI(std::function<void()> show);

private:
	void storeForm(const DATA_FORM_INFO &info);
	bool canAfford(int form, int attempts) const;

	std::map<int, FormInfo> forms;
	ReturnUI returnUI;
};

// A statue of a formation: the formation's level and the statue's position. AttFormCfg has the price for each of them.
struct FormStep {
	int lv = 0, pos = 1;
	FormStep next() const;
};
FormStep stepForNextAttempt(const FormInfo *info); // the statue for the next attempt; `info` may be null
