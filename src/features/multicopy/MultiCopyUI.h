#pragma once
#include "config/tables/MultiCopyCfg.h"
#include "features/team/RoomScreen.h"
#include "net/messages/pt_24.h"
#include "ui/widgets/List.h"

// Team dungeons. Shows the open rooms as lanterns on a rack, or the player's room with his team.
class MultiCopyUI : public Screen<MultiCopyUI, RoomScreen> {
public:
	static constexpr const char *NAME = "MultiCopyUI";
	explicit MultiCopyUI(int level = 1);
	explicit MultiCopyUI(const ScreenArg &arg) : MultiCopyUI(arg.number.value_or(1)) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override { showRemainTimes(); } // the remaining runs change at midnight
	void destroy(bool keepTextures) override;
	void showEnteredRoom();

private:
	using Group = MultiCopyCfg::Group;
	using Lantern = std::optional<DATA_TEAM_INFO_BRIEF>; // an open room, or empty for an unlit lantern

	enum View { LIST, ROOM };
	void createLists();
	void initButtons();
	void showView(View view);
	void selectLevel(int position); // from 1
	void onLevelSelected(const Group &selectedGroup);
	void selectDifficulty(int number); // 1 to 3
	void onRoomBarrierChanged(int barrierId);
	void showRewards();
	void showRemainTimes();
	void showRooms();
	void onRoomEvent(const RoomEvent &event) override;
	void openInviteScreen() override;

	const int level; // the level that is selected at first, from 1
	Group group; // the barriers of the chosen level, by difficulty
	const TeamBarrierRow *barrier = nullptr; // the chosen barrier of the group
	List<Group> *levels = nullptr;
	List<Lantern> *rooms = nullptr;
};
