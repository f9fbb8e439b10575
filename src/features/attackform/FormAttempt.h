#pragma once
#include "features/attackform/AttackFormController.h"

class DialogUI;
class StatueRing;
struct AttFormRow;

// The player's attempts to break a statue, one at a time. The hero strikes the statue, and the server decides whether
// it breaks. If so, the statue falls, and the ring turns to the next one. After the last statue of a level, the player
// sees what the level has raised, and has to close that message.
class FormAttempt {
public:
	// `onEnded` is called when the player can start the next attempt.
	FormAttempt(const DialogUI &screen, std::function<void()> onEnded);

	void start(const AttFormRow &newForm, StatueRing &newRing, int paymentType);
	void onStatueBroken(const FormInfo &newInfo);
	void onFailed();

	bool isRunning() const { return phase != Phase::none; }
	bool isRunningFor(int formId) const;

private:
	enum class Phase { none, striking, waitingForReply, broken };

	void requestResult(int paymentType);
	void endIfNoReply();
	void end();
	void turnRing();
	void onRingTurned();
	void raiseStatues();
	void showFormUpgradeMsg();

	const DialogUI &screen;
	const std::function<void()> onEnded;
	Phase phase = Phase::none;
	const AttFormRow *form = nullptr; // the attempt's formation; null before the first attempt
	StatueRing *ring = nullptr;
	FormInfo info; // the formation after the statue has broken
};
