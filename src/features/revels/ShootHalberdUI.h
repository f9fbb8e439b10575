#pragma once
#include "features/activity/ActivityRecords.h"
#include "features/revels/Revels.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// The player guesses which of three targets on a halberd is hit. He can multiply his stake by up to sixteen. The
// screen's argument is the event's record. Without it, the screen shows the event that is open in town.
class ShootHalberdUI : public Screen<ShootHalberdUI> {
public:
	static constexpr const char *NAME = "ShootHalberdUI";
	explicit ShootHalberdUI(const ScreenArg &arg = {});

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;

private:
	using Shot = DATA_SHOOT_RECORD_ITEM;

	void selectStake(int stakeNumber);
	void showClouds();
	Node &getTarget(int number) const;
	void guess(int target);
	void guessRet(const Shot &shot);
	void showHitTarget(const Shot &shot);
	void showResult(const Shot &shot);

	Activity m_data;
	int m_multiple = 1;
	GameLock hold;
	List<Shot> *shots = nullptr;
};
