#pragma once
#include "features/activity/ActivityRecords.h"
#include "features/revels/Revels.h"
#include "ui/Screen.h"
#include <optional>

class Role;
class ShowStage;

// Paper, scissors, rock against another player. Who wins a throw strikes the other and takes a cake from the table,
// until none is left.
class FingerGuessUI : public Screen<FingerGuessUI> {
public:
	static constexpr const char *NAME = "FingerGuessUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void finishAnimation() override;
	void destroy(bool keepTextures) override;
	bool holdsPlayer() const override { return true; } // else he leaves his game

private:
	enum Side { me, foe, SIDES };

	void buildStage();
	void enter(Side side, int career, int gender, const std::string &name);
	void showHands(); // that change as long as nobody has chosen

	void clear(); // for another game
	void prepare(); // and asks for an opponent
	void enterPreparePhase(const OpponentSought &reply);
	void match(bool on);
	void startFingerGuessGame(const OpponentFound &found);
	void letGuess(bool on);
	void countDown(bool on);
	void guess(int finger);
	void choose(int finger); // 0 for none
	void guessOver(const HandShown &reply);
	void bothGuessOver(const HandsCompared &hands);
	void strike(Side winner, int skill);
	void takeCake(Side winner);
	void score(Side side, int cakes);
	void end();

	ShowStage *stage = nullptr;
	Role *people[SIDES] = {};
	int cakes[SIDES] = {};
	std::vector<Vec2> table; // where the cakes lie
	std::optional<OpponentFound> m_gameInfo;
	Hold hold;
};
