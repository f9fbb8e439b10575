#pragma once
#include "net/messages/pt_13.h"
#include "ui/ReturnUI.h"
#include <map>

struct AttFormStepRow;

// A formation as the server last told it, and the attribute that it raises (BattleAttribute; 0 for none).
struct FormInfo : DATA_FORM_INFO {
	int attr_type = 0;
	int gain() const { return lv_accadd + step_accadd; }
};

// The attack formations: eight, of nine levels, with eight statues to break in each.
class AttackFormController {
public:
	static constexpr int FORMS = 8, STEPS = 8, LEVELS = 9;

	void start();

	void queryAttackForm();
	void attackForm(int form, int type = 0); // the way of payment

	const FormInfo *getAttackFormInfo(int form) const; // null before the server told it

	// Whether the player can pay for five attempts, or for one.
	bool isFormCanBeAttack(int form) const { return affords(form, 5); }
	bool isFormCanBeAttackOnce(int form) const { return affords(form, 1); }
	bool anyFormCanBeAttack() const;
	bool anyFormCanBeAttackOnce() const;

	void setReturnUI(std::function<void()> show); // once the formations close: for screens that send the player there

private:
	void store(const DATA_FORM_INFO &told);
	bool affords(int form, int attempts) const;

	std::map<int, FormInfo> forms;
	ReturnUI returnUI;
};

// The step after this one: its row prices the attempt at the statue that stands in front.
struct FormStep {
	int lv = 0, pos = 1;
	FormStep next() const;
};
FormStep nextStep(const FormInfo *info); // also before the server told anything
