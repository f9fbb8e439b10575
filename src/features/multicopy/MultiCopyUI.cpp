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
#include "ui/NodeTools.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int LEVELS = 3, ROOMS = 9, REWARDS = 4, MEMBERS = 3;
constexpr int BOSSES[] = {42010206, 42000222}; // ids of their figures
constexpr float ICON = 0.66f; // scale of the rewards' icons
constexpr size_t CHAT = 15; // maximum length of the displayed chat message, in bytes

constexpr struct {
	const char *normal, *chosen, *name;
	Rgb color;
} DIFFICULTIES[] = {
	{"drfuben_putong_Normal.png", "drfuben_putong_Selected.png", "multiCopy.hardlv_normal", Color::GREEN},
	{"drfuben_jingying_Normal.png", "drfuben_jingying_Selected.png", "multiCopy.hardlv_elite", Color::GOLDEN},
	{"drfuben_yingxio_Normal.png", "drfuben_yingxio_Selected.png", "multiCopy.hardlv_hero", Color::RED}};

const auto &difficulty(int which)
{
	return DIFFICULTIES[which == 1 || which == 2 ? which - 1 : 2];
}

void renderLevel(ListItem &cell, const MultiCopyCfg::Group &group)
{
	const TeamBarrierRow &first = *group.front();
	Layout &form = cell.load("ui/multiCopy/LevelItem");
	form.node<Label>("ttfName").setText(first.name);
	form.node<Label>("ttfLevel").setText(text("multiCopy.level_tip", first.lv));
	form.node("nodeLevel").setVisible(the<RoleController>().get_lv() < first.lv);
	form.node<Sprite>("sprTitleBg").setFrame("images/headandhalf/head_" + std::to_string(first.image) + ".png");
}

void renderRoom(ListItem &cell, const std::optional<DATA_TEAM_INFO_BRIEF> &room)
{
	Layout &form = cell.load("ui/multiCopy/RoomItem");
	form.node("nodeContent").setVisible(room.has_value());
	if(!room)
		return;
	form.node<Label>("ttfName").setText(room->leader_name);
	for(int i = 1; i <= MEMBERS; i++)
		form.node("sprMem" + std::to_string(i)).setVisible(i <= room->num);
	if(const TeamBarrierRow *row = the<MultiCopyCfg>().get_barrier(room->barrier_id))
		form.node<Sprite>("sprHardLv").setFrame(difficulty(row->hard_lv).normal);
}

void showIcons(Node &place, RewardItems items, size_t most)
{
	place.removeChildren();
	items.resize(std::min(items.size(), most), RewardItem(0, 0));
	place.setScale(ICON);
	showGoodTips(items, place, {.gap = 10, .align = Align::start});
}
}

MultiCopyUI::MultiCopyUI(int level) : Screen(teamDungeons()), level(level) {}

std::vector<int> MultiCopyUI::onPullData()
{
	teamDungeons().requestRemainTimes();
	return replyCommandNumbers<SCMD24106>();
}

void MultiCopyUI::initUI()
{
	createLists();
	initButtons();
	initRoom({"onTeammate1", "onTeammate2"});
	node("nodeChat").addNew<LatestChat>(node("nodeChat").size(), CHAT);
	keepSubscription(teamDungeons().roomsChanged.connect([this] { showRooms(); }));
	keepSubscription(teamDungeons().runSwept.connect([this](const RewardItems &) { showRemainTimes(); }));
	levels->set_data(the<MultiCopyCfg>().getAllGroup());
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
	levels = &List<Group>::createIn(node("nodeLevelBg"), {.repeat_y = LEVELS, .direction = DIRECTION_VERTICAL});
	levels->renderItemHandler = renderLevel;
	levels->clickItemHandler = [this](const Group &chosen, ListTap tap) {
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		onLevelSelected(chosen);
	};
	rooms = &List<Lantern>::createIn(node("nodeRoomBg"), {.repeat_x = 3, .repeat_y = 3, .align_page = true});
	rooms->renderItemHandler = renderRoom;
	rooms->clickItemHandler = [](const Lantern &room, ListTap tap) {
		if(!room)
			return;
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		if(teamDungeons().reopenOwnRoom(room->id))
			return;
		teamDungeons().leaveOldTeam();
		teamDungeons().joinRoom(room->id);
	};
}

void MultiCopyUI::initButtons()
{
	onButton("onChangeHardLv", [this] { selectDifficulty(barrier ? barrier->hard_lv % group.size() + 1 : 1); });
	onButton("onCreateRoom", [this] {
		teamDungeons().leaveOldTeam();
		if(barrier)
			teamDungeons().createRoom(barrier->id);
	});
	onButton("onStartMatching", [this] {
		teamDungeons().leaveOldTeam();
		if(barrier)
			teamDungeons().downloadFightThenCall(barrier->id, [group = group, chosen = barrier->hard_lv] {
				if(MultiCopyUI::getBuiltInstance())
					MultiCopyMatchingUI::showDlg(group, chosen);
			});
	});
	onButton("onSweep", [this] {
		if(barrier)
			MultiCopySweepUI::showDlg(*group.front());
	});
	onButton("onQuitRoom", [this] {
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
	ignoreSecondTap(*dialog());
}

// ---------------------------------------------------------------- the list of open rooms

void MultiCopyUI::selectLevel(int index)
{
	levels->set_page((index + LEVELS - 1) / LEVELS);
	levels->click_item(index);
}

void MultiCopyUI::onLevelSelected(const Group &chosen)
{
	group = chosen;
	const int from = group.front()->sweep_lv;
	const bool sweeps = the<RoleController>().get_lv() >= from;
	node<MenuItem>("btnSweep").setEnabled(sweeps);
	node<Label>("labelSweep").setText(sweeps ? text("multiCopy.sweep") : text("multiCopy.sweep_open_lv", from));
	selectDifficulty(1);
	showRemainTimes();
	teamDungeons().queryAllTeam();
}

void MultiCopyUI::showRemainTimes()
{
	if(barrier)
		node<Label>("ttfRemainTime").setText(std::to_string(teamDungeons().get_remain_times(barrier->id)));
}

void MultiCopyUI::selectDifficulty(int which)
{
	if(which < 1 || which > std::ssize(group))
		return;
	barrier = group[which - 1];
	const auto &its = difficulty(which);
	node<MenuItem>("menuItemHardLv").setFrames(its.normal, its.chosen);
	node<Sprite>("sprHadrLvTeamCreated").setFrame(its.chosen);
	node<Label>("ttfBarrierName").setText(group.front()->name);
	showRewards();
}

void MultiCopyUI::showRewards()
{
	for(const char *place : {"nodeRewardBg", "nodeRewardBgTeamCreated"})
		showIcons(node(place), rewardsStrToRewardItems(barrier->reward), REWARDS);
	for(const char *place : {"sprFirstReward", "sprFirstRewardTeamCreated"})
		showIcons(node(place), rewardsStrToRewardItems(barrier->first_reward), 1);
}

void MultiCopyUI::showRooms()
{
	std::vector<Lantern> shown;
	for(const auto &room : teamDungeons().getOpenRooms())
		if(std::ranges::find(group, room.barrier_id, &TeamBarrierRow::id) != group.end())
			shown.push_back(room);
	shown.resize(ROOMS);
	rooms->set_data(shown);
}

// ---------------------------------------------------------------- the player's room

void MultiCopyUI::showEnteredRoom()
{
	const auto &groups = the<MultiCopyCfg>().getAllGroup();
	const int goal = teamDungeons().getCurBarrier();
	for(size_t i = 0; i < groups.size(); i++)
		if(std::ranges::find(groups[i], goal, &TeamBarrierRow::id) != groups[i].end())
			selectLevel(i + 1);
	if(const TeamBarrierRow *row = the<MultiCopyCfg>().get_barrier(goal))
		selectDifficulty(row->hard_lv);
	showView(ROOM);
	showTeam({BOSSES[0], BOSSES[1]});
}

void MultiCopyUI::onRoomEvent(const RoomEvent &news)
{
	RoomScreen::onRoomEvent(news);
	switch(news.what) {
	case RoomEvent::created:
	case RoomEvent::entered: return showEnteredRoom();
	case RoomEvent::left: return showView(LIST);
	case RoomEvent::barrierChanged: return onRoomBarrierChanged(news.value);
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
	if(!row)
		return;
	selectDifficulty(row->hard_lv);
	const auto &its = difficulty(row->hard_lv);
	const auto words = std::make_shared<Label>(text("multiCopy.change_hardlv_tips") + text(its.name),
											   TextStyle{.size = 24, .outline = 2});
	words->setColor(colorOnDarkBackground(its.color));
	showMsg2(words);
}
