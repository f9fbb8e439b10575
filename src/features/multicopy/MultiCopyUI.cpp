/*
 * Shows the levels of the team dungeons with their open rooms, or the room that the player is in.
 * Choosing a level sets group, then selectDifficulty picks barrier from it, and the buttons for
 * creating, matching and sweeping work with these two. The team data stays in the shared
 * controller: the screen sends requests there and redraws on its signals and room events. showView
 * switches between the list and the room, and both views are filled with the same rewards.
 */
#include "features/multicopy/MultiCopyUI.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/chat/ChatUI.h"
#include "features/chat/LatestChat.h"
#include "features/multicopy/MultiCopyController.h"
#include "features/multicopy/MultiCopyInviteUI.h"
#include "features/multicopy/MultiCopyMatchingUI.h"
#include "features/multicopy/MultiCopySweepUI.h"
#include "features/role/RoleController.h"
#include "ui/Dialog.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int LEVELS_PER_PAGE = 3;

constexpr struct {
	const char *normalFrame, *selectedFrame, *name;
	Rgb color;
} DIFFICULTIES[] = {
	{"drfuben_putong_Normal.png", "drfuben_putong_Selected.png", "multiCopy.hardlv_normal", Color::GREEN},
	{"drfuben_jingying_Normal.png", "drfuben_jingying_Selected.png", "multiCopy.hardlv_elite", Color::GOLDEN},
	{"drfuben_yingxio_Normal.png", "drfuben_yingxio_Selected.png", "multiCopy.hardlv_hero", Color::RED}};

const auto &getDifficulty(int number) // from 1
{
	// Numbers other than 1 and 2 use the last entry, so the index stays in range: 2 gives index 1,
	// while 3 or 7 gives index 2.
	return DIFFICULTIES[number == 1 || number == 2 ? number - 1 : 2];
}

void renderLevel(ListItem &cell, const MultiCopyCfg::Group &group)
{
	const TeamBarrierRow &easiestBarrier = *group.front();
	Layout &form = cell.load("ui/multiCopy/LevelItem");
	form.node<Label>("ttfName").setText(easiestBarrier.name);
	form.node<Label>("ttfLevel").setText(text("multiCopy.level_tip", easiestBarrier.lv));
	form.node("nodeLevel").setVisible(the<RoleController>().get_lv() < easiestBarrier.lv);
	form.node<Sprite>("sprTitleBg")
		.setFrame("images/headandhalf/head_" + std::to_string(easiestBarrier.image) + ".png");
}

void renderRoom(ListItem &cell, const std::optional<DATA_TEAM_INFO_BRIEF> &room)
{
	constexpr int MAX_MEMBERS = 3;
	Layout &form = cell.load("ui/multiCopy/RoomItem");
	// An empty entry hides its content but still takes up a cell, so the rack keeps its shape.
	form.node("nodeContent").setVisible(room.has_value());
	if(!room)
		return;

	form.node<Label>("ttfName").setText(room->leader_name);
	// With two members, sprMem1 and sprMem2 are visible and sprMem3 is hidden.
	for(int i = 1; i <= MAX_MEMBERS; i++)
		form.node("sprMem" + std::to_string(i)).setVisible(i <= room->num);
	if(const TeamBarrierRow *row = the<MultiCopyCfg>().get_barrier(room->barrier_id))
		form.node<Sprite>("sprHardLv").setFrame(getDifficulty(row->hard_lv).normalFrame);
}

void showRewardIcons(Node &parent, RewardItems items, size_t maxIcons)
{
	constexpr float SCALE = 0.66f;
	if(items.size() > maxIcons)
		items.erase(items.begin() + maxIcons, items.end());
	// The same parent is filled again at each change of difficulty, so the old icons have to go
	// first.
	parent.removeChildren();
	parent.setScale(SCALE);
	showGoodTips(items, parent, {.gap = 10, .align = Align::start});
}
}

MultiCopyUI::MultiCopyUI(int level) : Screen(teamDungeons()), level(level) {}

std::vector<int> MultiCopyUI::onPullData()
{
	teamDungeons().requestRemainTimes();
	return replyCommandNumbers<TeamDungeonEntries>();
}

void MultiCopyUI::initUI()
{
	constexpr size_t MAX_CHAT_BYTES = 15; // maximum length of the displayed chat message
	// The lists come first because selectLevel uses levels, and showRooms uses rooms, without a
	// null check.
	createLists();
	initButtons();
	initRoom({"onTeammate1", "onTeammate2"});
	node("nodeChat").addNew<LatestChat>(node("nodeChat").size(), MAX_CHAT_BYTES);
	// Subscribed before selectLevel, which asks for the rooms; their arrival is reported through
	// this signal.
	keepSubscription(teamDungeons().roomsChanged.connect([this] { showRooms(); }));
	keepSubscription(teamDungeons().runSwept.connect([this](const RewardItems &) { showRemainTimes(); }));

	levels->set_data(the<MultiCopyCfg>().getAllGroup());
	// The click runs clickItemHandler, which leads through onLevelSelected to selectDifficulty and
	// sets barrier. A barrier that is still null afterwards therefore means that no level was
	// selected.
	selectLevel(level);
	if(!barrier) // the requested level doesn't exist
		levels->click_item(1);

	if(teamDungeons().getIsInRoom()) // check again: the team may have broken up while the data was loading
		showEnteredRoom();
	else
		showView(LIST);
}

// Closing the screen also leaves the room, unless the fight has begun.
void MultiCopyUI::destroy(bool keepTextures)
{
	teamDungeons().disable_room_notification();
	if(teamDungeons().getTeamInfo() && !teamDungeons().isInFight())
		teamDungeons().leaveTeam();
	RoomScreen::destroy(keepTextures);
}

void MultiCopyUI::createLists()
{
	levels =
		&List<Group>::createIn(node("nodeLevelBg"), {.repeat_y = LEVELS_PER_PAGE, .direction = DIRECTION_VERTICAL});
	levels->renderItemHandler = renderLevel;
	levels->clickItemHandler = [this](const Group &selectedGroup, ListTap tap) {
		// selectLevel also clicks through code, for example when the screen opens, and that should
		// make no sound.
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		onLevelSelected(selectedGroup);
	};

	rooms = &List<Lantern>::createIn(node("nodeRoomBg"), {.repeat_x = 3, .repeat_y = 3, .align_page = true});
	rooms->renderItemHandler = renderRoom;
	rooms->clickItemHandler = [](const Lantern &room, ListTap tap) {
		if(!room)
			return;
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		// Has to be tried before leaveOldTeam, or a tap on the player's own room would make him
		// leave the room he wants to see.
		if(teamDungeons().reopenOwnRoom(room->id))
			return;
		teamDungeons().leaveOldTeam();
		teamDungeons().joinRoom(room->id);
	};
}

void MultiCopyUI::initButtons()
{
	onButton("onChangeHardLv", [this] {
		// With three barriers, difficulty 1 leads to 2 and 2 to 3, while 3 % 3 + 1 gives 1. A
		// level with a single barrier stays at 1.
		const int nextDifficulty = barrier ? barrier->hard_lv % group.size() + 1 : 1; // after the last, the first again
		selectDifficulty(nextDifficulty);
	});
	onButton("onCreateRoom", [this] {
		teamDungeons().leaveOldTeam();
		if(barrier)
			teamDungeons().createRoom(barrier->id);
	});
	onButton("onStartMatching", [this] {
		teamDungeons().leaveOldTeam();
		if(!barrier)
			return;
		// Group and difficulty are copied because the player can choose another level before the
		// download ends. The lambda doesn't capture this, since the screen can be gone by then;
		// the check for a built instance covers that case.
		teamDungeons().downloadFightThenCall(barrier->id, [group = group, difficulty = barrier->hard_lv] {
			if(MultiCopyUI::getBuiltInstance())
				MultiCopyMatchingUI::showDlg(group, difficulty);
		});
	});
	onButton("onSweep", [this] {
		// Sweeps use the easiest barrier whatever difficulty is chosen. The level required in
		// onLevelSelected is read from the same barrier.
		if(barrier)
			MultiCopySweepUI::showDlg(*group.front());
	});
	onButton("onQuitRoom", [this] {
		// With a team, the button leaves the room, and the view changes back to the list once the
		// left event arrives. Without a team it closes the screen.
		if(teamDungeons().getTeamInfo())
			teamDungeons().leaveTeam();
		else
			hideDlg();
	});
	onButton("onMenuItemChatClicked", [] { ChatUI::showDlg(); });
	onButton("onClose", [this] { hideDlg(); });
}

void MultiCopyUI::showView(View view)
{
	for(const char *name : {"nodeTeamList", "nodeBigBg", "nodeBigTitle"})
		node(name).setVisible(view == LIST);
	for(const char *name : {"nodeTeamDetail", "nodeQuitRoom"})
		node(name).setVisible(view == ROOM);
	// After creating a room, a late second tap would hit the button that invites players.
	ignoreDoubleTap(*dialog());
}

// ---------------------------------------------------------------- the list of open rooms

void MultiCopyUI::selectLevel(int position)
{
	// Rounds up to the page that holds the position: 1 to 3 give page 1, and 4 gives (4 + 2) / 3 =
	// 2.
	levels->set_page((position + LEVELS_PER_PAGE - 1) / LEVELS_PER_PAGE);
	levels->click_item(position);
}

void MultiCopyUI::onLevelSelected(const Group &selectedGroup)
{
	// Set before the calls below: selectDifficulty takes the barrier from group, and showRooms
	// filters by it.
	group = selectedGroup;
	const int requiredLevel = group.front()->sweep_lv;
	const bool canSweep = the<RoleController>().get_lv() >= requiredLevel;
	node<MenuItem>("btnSweep").setEnabled(canSweep);
	node<Label>("labelSweep")
		.setText(canSweep ? text("multiCopy.sweep") : text("multiCopy.sweep_open_lv", requiredLevel));

	// Each choice of a level starts again at the easiest difficulty. Callers that want another one
	// must select it after the level.
	selectDifficulty(1);
	showRemainTimes();
	teamDungeons().queryAllTeam();
}

void MultiCopyUI::showRemainTimes()
{
	if(barrier)
		node<Label>("ttfRemainTime").setText(std::to_string(teamDungeons().get_remain_times(barrier->id)));
}

void MultiCopyUI::selectDifficulty(int number)
{
	// A number outside the group leaves the previous barrier and display as they are. With three
	// barriers, 0 and 4 are ignored.
	if(number < 1 || number > std::ssize(group))
		return;
	barrier = group[number - 1];
	const auto &difficulty = getDifficulty(number);
	node<MenuItem>("menuItemHardLv").setFrames(difficulty.normalFrame, difficulty.selectedFrame);
	node<Sprite>("sprHadrLvTeamCreated").setFrame(difficulty.selectedFrame);
	node<Label>("ttfBarrierName").setText(group.front()->name);
	showRewards();
}

void MultiCopyUI::showRewards()
{
	// The list and the room have separate nodes for the rewards. Both are filled, so showView only
	// has to change what is visible.
	for(const char *parent : {"nodeRewardBg", "nodeRewardBgTeamCreated"})
		showRewardIcons(node(parent), rewardsStrToRewardItems(barrier->reward), 4);
	for(const char *parent : {"sprFirstReward", "sprFirstRewardTeamCreated"})
		showRewardIcons(node(parent), rewardsStrToRewardItems(barrier->first_reward), 1);
}

void MultiCopyUI::showRooms()
{
	constexpr int LANTERNS = 9;
	std::vector<Lantern> lanterns;
	for(const auto &room : teamDungeons().getOpenRooms()) {
		// Keeps rooms whose barrier belongs to the chosen level, whatever their difficulty. The
		// group holds pointers, and the projection reads the id through them.
		const bool isOfSelectedLevel = std::ranges::find(group, room.barrier_id, &TeamBarrierRow::id) != group.end();
		if(isOfSelectedLevel)
			lanterns.push_back(room);
	}
	// The rack always has nine cells: four rooms are followed by five empty entries, and of twelve
	// rooms the last three are dropped.
	lanterns.resize(LANTERNS); // removes further rooms, or adds unlit lanterns
	rooms->set_data(lanterns);
}

// ---------------------------------------------------------------- the player's room

void MultiCopyUI::showEnteredRoom()
{
	constexpr int FIRST_BOSS = 42010206, SECOND_BOSS = 42000222; // figure ids
	const auto &groups = the<MultiCopyCfg>().getAllGroup();
	const int roomBarrier = teamDungeons().getCurBarrier();
	for(size_t i = 0; i < groups.size(); i++) {
		// Finds the level that contains the room's barrier. List positions count from 1, hence i +
		// 1.
		if(std::ranges::find(groups[i], roomBarrier, &TeamBarrierRow::id) != groups[i].end())
			selectLevel(i + 1);
	}
	// Must follow selectLevel, which has just set the difficulty back to 1.
	if(const TeamBarrierRow *row = the<MultiCopyCfg>().get_barrier(roomBarrier))
		selectDifficulty(row->hard_lv);
	if(!room.isLeader()) // The leader has chosen the level, so the selection only changes for the other members.
		the<SoundManager>().playTabClickEffect();

	showView(ROOM);
	showTeam({FIRST_BOSS, SECOND_BOSS});
}

void MultiCopyUI::onRoomEvent(const RoomEvent &event)
{
	// The base class handles the event first, so the view below is built after its work is done.
	RoomScreen::onRoomEvent(event);
	switch(event.what) {
	case RoomEvent::created:
	case RoomEvent::entered: return showEnteredRoom();
	case RoomEvent::left: return showView(LIST);
	case RoomEvent::barrierChanged: return onRoomBarrierChanged(event.value);
	default:;
	}
}

void MultiCopyUI::openInviteScreen()
{
	MultiCopyInviteUI::showDlg(teamDungeons(), teamDungeons().getCurBarrier());
}

void MultiCopyUI::onRoomBarrierChanged(int barrierId)
{
	const TeamBarrierRow *row = the<MultiCopyCfg>().get_barrier(barrierId);
	// An id without a row in the table changes nothing and shows no message.
	if(!row)
		return;
	// Takes just the difficulty from the new barrier; the selected level stays.
	selectDifficulty(row->hard_lv);

	const auto &difficulty = getDifficulty(row->hard_lv);
	const auto message = std::make_shared<Label>(text("multiCopy.change_hardlv_tips") + text(difficulty.name),
												 TextStyle{.size = 24, .outline = 2});
	message->setColor(colorOnDarkBackground(difficulty.color));
	showMsg2(message);
}
