#pragma once
#include "features/activity/ActivityRecords.h"
#include "features/revels/Revels.h"
#include "ui/Screen.h"
#include <optional>

class Role;
class ShowStage;

// Rock, paper, scissors against another player. The winner of a round strikes the other one and takes a cake from the
// table.
class FingerGuessUI : public Screen<FingerGuessUI> {
public:
	static constexpr const char *NAME = "FingerGuessUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void finishAnimation() override;
	void destroy(bool keepTextures) override;
	bool blocksInterruptions() const override { return true; } // leaving the screen would end the game

private:
	enum Side { me, foe, SIDES };

	void buildStage();
	void enter(Side side, int career, int gender, const std::string &name);
	void showHands(); // shows the hands that keep changing until a player has chosen

	void clear();
	void prepare(); // resets the screen and requests an opponent
	void enterPreparePhase(const OpponentSought &reply);
	void match(bool on);
	void startFingerGuessGame(const OpponentFound &found);
	void letGuess(bool on);
	void countDown(bool on);
	void guess(int finger);
	void choose(int finger); // 0 deselects all hands
	void guessOver(const HandShown &reply);
	void bothGuessOver(const HandsCompared &hands);
	void strike(Side winner, int skill);
	void takeCake(Side winner);
	void score(Side side, int cakes);
	void end();

	ShowStage *stage = nullptr;
	Role *people[SIDES] = {};
	int cakes[SIDES] = {};
	std::vector<Vec2> table;
	std::optional<OpponentFound> m_gameInfo;
	Hold hold;
};
