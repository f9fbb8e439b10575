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

	void subscribeToMessages();
	void buildStage();
	void placePlayer(Side side, int career, int gender, const std::string &name);
	void animateUndecidedHands(); // shows the hands that keep changing until a player has chosen

	void resetGame();
	void resetCakes();
	void requestOpponent(); // also resets the screen
	void enterPreparePhase(const FingerGuessOpponentSought &reply);
	void setSearchMessageVisible(bool visible);
	void startFingerGuessGame(const FingerGuessOpponentFound &found);
	void setHandChoiceVisible(bool enabled);
	void setCountdownVisible(bool visible);
	void submitHand(int finger);
	static constexpr int NO_HAND = 0;
	void showChosenHand(int finger); // NO_HAND deselects all hands
	void onHandSubmitted(const HandShown &reply);
	void bothGuessOver(const HandsCompared &hands);
	void playStrike(Side winner, int skillId);
	void moveCakeToWinner(Side winner);
	void onCakeArrived(Side winner, Node &cake);
	void setCakeCount(Side side, int count);
	void showFinalResult();

	ShowStage *stage = nullptr;
	Role *fighters[SIDES] = {};
	int cakes[SIDES] = {};
	std::vector<Vec2> cakePositions;
	std::optional<FingerGuessOpponentFound> m_gameInfo;
	GameLock hold;
};
