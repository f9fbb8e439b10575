#pragma once
#include "config/tables/MultiCopyCfg.h"
#include "features/team/RoomScreen.h"
#include "net/messages/pt_24.h"
#include "ui/widgets/List.h"

// Team dungeons: the rooms that are open hang as lanterns on a rack. Who is in one sees his team before the fight.
class MultiCopyUI : public Screen<MultiCopyUI, RoomScreen> {
public:
	static constexpr const char *NAME = "MultiCopyUI";
	explicit MultiCopyUI(int level = 1);
	explicit MultiCopyUI(const ScreenArg &arg) : MultiCopyUI(arg.number.value_or(1)) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override { showRemainTimes(); } // another day brings new ones
	void destroy(bool keepTextures) override;
	void enterRoom(); // the player is in one

private:
	using Group = MultiCopyCfg::Group;
	using Lantern = std::optional<DATA_TEAM_INFO_BRIEF>; // some hang there unlit

	enum View { LIST, ROOM };
	void makeLists();
	void makeControls();
	void show(View view);
	void chooseLevel(int index); // in the list
	void chooseGroup(const Group &group);
	void choose(int difficulty); // 1 to 3
	void changeBarrier(int id);
	void showRewards();
	void showRemainTimes();
	void showRooms();
	void hear(const RoomNews &news) override;
	void invite() override;

	const int level; // from 1
	Group group; // of one level, by difficulty
	const TeamBarrierRow *barrier = nullptr; // the chosen one of them
	List<Group> *levels = nullptr;
	List<Lantern> *rooms = nullptr;
};
