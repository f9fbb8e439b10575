#include "features/multicopy/MultiCopyController.h"
#include "config/tables/DungeonCfg.h"
#include "config/tables/MultiCopyCfg.h"
#include "core/Format.h"
#include "core/MultiLang.h"
#include "engine/KeyValueStore.h"
#include "features/chat/ChatUI.h"
#include "features/dungeon/SweepBoard.h"
#include "features/friend/FriendController.h"
#include "features/login/LoginEvents.h"
#include "features/multicopy/MultiCopyMatchingUI.h"
#include "features/multicopy/MultiCopyUI.h"
#include "features/role/RoleController.h"
#include "features/team/TeamFight.h"
#include "hud/Hud.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/SceneEvents.h"
#include "scene/Victory.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"
#include "ui/ScreenLock.h"
#include "ui/widgets/HurtRank.h"
#include <utility>

namespace {
constexpr uint8_t KIND = TeamSysType::team_dungeon;

// The ranking by damage. Like the HUD, it stays on the screen through all maps of a run.
class TeamHurtRank : public HurtRank {
public:
	TeamHurtRank()
	{
		news = the<MultiCopyController>().hurtTold.connect([this](const SCMD24020 &told) { updateHurtRankList(told); });
	}

private:
	Subscription news;
};

class DungeonFight : public TeamFight {
public:
	using TeamFight::TeamFight;

	void onHeroEntered() override // the fight begins once all players have entered
	{
		TeamFight::onHeroEntered();
		waitForOtherPlayers([this] {
			// If the screen isn't locked, the others began to fight before this player arrived, so the sign is skipped.
			const bool waited = the<ScreenLock>().isLocked();
			the<ScreenLock>().unlockScreen();
			if(waited && showsReadySign())
				showStartSign([] {});
		});
	}
	void addHudPanels(Hud &hud) override
	{
		TeamFight::addHudPanels(hud);
		hud.node("nodeWorldBossRank").addNew<TeamHurtRank>();
	}
	// Shows the barrier's rewards, the player's share of the damage, and his rank by damage.
	Victory getVictoryRewards() override
	{
		const SCMD24020 &hurt = the<MultiCopyController>().getHurtInfo();
		Victory won{.leftText = std::to_string(hurt.hurt) + " (" + std::to_string(hurt.hurt_rate / 100) + "%)",
					.rightText = std::to_string(hurt.rank),
					.isTeamResult = true};
		const TeamBarrierRow *row = the<MultiCopyCfg>().get_barrier(team.barrier_id);
		if(row)
			won.rewards = rewardsStrToRewardItems(row->reward);
		if(row && the<MultiCopyController>().isFirstPass())
			won.rewards = merge_rewards({won.rewards, rewardsStrToRewardItems(row->first_reward)});
		return won;
	}
};

DungeonFight *fight()
{
	return the<SceneFeatures>().getCurrentBout<DungeonFight>();
}

// The server doesn't say whether this was the first pass. Returns true if this device has not recorded a pass before.
bool notePass(int barrier)
{
	const std::string player = std::to_string(the<RoleController>().getRoleID().value());
	const std::string key = fill("TeamDungeonPassed_%s_%d", {player, barrier});
	const bool first = !the<KeyValueStore>().getBool(key);
	the<KeyValueStore>().setBool(key, true);
	return first;
}
}

void MultiCopyController::start()
{
	the<Screens>().registerScreen<MultiCopyUI>();
	the<SceneFeatures>().registerMode({SceneType::stTeamDungeon}, [this] {
		const bool first = ++maps == 1;
		if(first || getTeamInfo())
			fighters = getTeamInfo() ? *getTeamInfo() : Team();
		return std::make_shared<DungeonFight>(fighters, maps);
	});
	the<SceneFeatures>().reopenOnReturn(ReturnTo::teamDungeon, [this] { backInTown(); });
	entry = the<Event>().Register(ON_ENTER_SCENE_PREPARE, [this](int64_t) {
		playing = fight() != nullptr;
		if(playing)
			ChatUI::closeDlg();
		else
			maps = 0;
	});
	cut = the<Event>().Register(ON_SOCKET_DISCONNECTED, [this] {
		forget();
		comesBack = sweeping = false;
	});
	seated = news.connect([this](const RoomNews &what) {
		if((what.what == RoomNews::created || what.what == RoomNews::entered) && !MultiCopyUI::getInstance())
			showRoom(); // the player had closed the screen before the reply came
	});
	listen();
	hearRooms();
	hearMatching();
	hearSweep();
	hearFight();
}

int MultiCopyController::sceneOf(int barrier) const
{
	const DungeonRow *first = the<DungeonCfg>().getBaseDungeon(barrier, 1);
	return first ? first->scene_res_id : 0;
}

std::string MultiCopyController::nameOf(int barrier) const
{
	const TeamBarrierRow *row = the<MultiCopyCfg>().get_barrier(barrier);
	return row ? row->name : "";
}

void MultiCopyController::showRoom()
{
	MultiCopyMatchingUI::closeDlg(); // the search for a team is over
	if(MultiCopyUI *screen = MultiCopyUI::getBuiltInstance())
		screen->enterRoom();
	MultiCopyUI::showDlg(); // brings the screen to the front: the chat may cover it
}

void MultiCopyController::closeRoom()
{
	MultiCopyUI::closeDlg();
}

// Leaves without waiting for the reply. Otherwise a second tap would leave the next team.
void MultiCopyController::leaveOldTeam()
{
	if(getTeamInfo())
		leaveAtOnce();
}

bool MultiCopyController::goBackTo(int id)
{
	if(!getTeamInfo() || getTeamInfo()->id != id)
		return false;
	inRoom = true;
	showRoom();
	return true;
}

// ---------------------------------------------------------------- the open rooms

void MultiCopyController::queryAllTeam()
{
	the<GameSocket>().send(CCMD24001{KIND});
}
void MultiCopyController::disable_room_notification()
{
	the<GameSocket>().send(CCMD24000{KIND});
}
void MultiCopyController::requestRemainTimes()
{
	the<GameSocket>().send(CCMD24106{});
}

int MultiCopyController::get_remain_times(int barrier) const
{
	const auto it = std::ranges::find(remains, barrier, &DATA_TEAM_DUNGEON_REMAIN_TIMES_INFO::barrier_id);
	return it == remains.end() ? 0 : it->remain_times;
}

void MultiCopyController::hearRooms()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD24001>([this](const SCMD24001 &list) {
		if(list.sys_type != KIND)
			return;
		open = list.team_infos;
		roomsChanged();
	});
	socket.on<SCMD24002>([this](const SCMD24002 &room) {
		if(room.sys_type == KIND)
			listChanged(room);
	});
	socket.on<SCMD24106>([this](const SCMD24106 &told) { remains = told.info_list; });
}

void MultiCopyController::listChanged(const SCMD24002 &room)
{
	enum : uint8_t { ADDED = 1, CHANGED };
	const auto isIt = [&](auto &it) { return it.id == room.team_info.id; };
	if(room.flag == ADDED)
		open.push_back(room.team_info);
	else if(room.flag == CHANGED)
		std::ranges::replace_if(open, isIt, room.team_info);
	else if(const auto it = std::ranges::find_if(open, isIt); it != open.end())
		open.erase(it);
	roomsChanged();
}

// ---------------------------------------------------------------- a team that the server finds

void MultiCopyController::startMatching(const std::vector<int> &barriers)
{
	the<GameSocket>().sendIfNonePending(CCMD24017{KIND, barriers});
}
void MultiCopyController::stopMatching()
{
	the<GameSocket>().send(CCMD24018{KIND});
}

void MultiCopyController::hearMatching()
{
	const auto turn = [this](MatchingStateType::Value to) {
		matchingState = to;
		matchingChanged();
	};
	auto &socket = the<GameSocket>();
	socket.on<SCMD24017>([turn](const SCMD24017 &reply) {
		if(reply.sys_type == KIND && reportResult(reply))
			turn(MatchingStateType::waiting);
	});
	socket.on<SCMD24018>([turn](const SCMD24018 &reply) {
		if(reply.sys_type == KIND && reply.ret == 0)
			turn(MatchingStateType::init);
	});
	socket.on<SCMD24019>([this](const SCMD24019 &found) {
		if(found.sys_type != KIND)
			return;
		MultiCopyMatchingUI::closeDlg();
		if(getIn(found.team_info))
			tellRoom(isLeader() ? RoomNews::created : RoomNews::entered);
	});
}

// ---------------------------------------------------------------- sweeps

void MultiCopyController::startSweep(int barrier, int runs)
{
	if(the<GameSocket>().sendIfNonePending(CCMD24101{barrier, int16_t(runs)}))
		sweepsLeft = runs;
}
void MultiCopyController::cancelSweep()
{
	the<GameSocket>().send(CCMD24103{});
}

void MultiCopyController::hearSweep()
{
	const auto turn = [this](bool on) {
		sweeping = on;
		sweepChanged();
	};
	auto &socket = the<GameSocket>();
	socket.on<SCMD24101>([turn](const SCMD24101 &reply) {
		if(reportResult(reply))
			turn(true);
	});
	socket.on<SCMD24103>([turn](const SCMD24103 &reply) {
		if(reportResult(reply))
			turn(false);
	});
	socket.on<SCMD24102>([this](const SCMD24102 &run) {
		notePass(run.barrier_id);
		sweepsLeft = run.sweep_remain_num;
		sweeping = sweepsLeft > 0;
		const auto its = std::ranges::find(remains, run.barrier_id, &DATA_TEAM_DUNGEON_REMAIN_TIMES_INFO::barrier_id);
		if(its != remains.end())
			its->remain_times = run.remain_times;
		const RewardItems items = run.reward_items;
		for(auto &item : items)
			SweepBoard::addToSums(sweepRewards, item);
		swept(items);
	});
}

// ---------------------------------------------------------------- the fight

void MultiCopyController::fightBegins()
{
	playing = comesBack = true;
	hasWon = false; // forget the result of the previous fight
}

void MultiCopyController::hearFight()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD24016>(
		[](const SCMD24016 &who) { showFailMsg(who.player_name + text("multiCopy.teammate_quit_fight")); });
	socket.on<SCMD24020>([this](const SCMD24020 &told) {
		hurt = told;
		hurtTold(hurt);
	});
	socket.on<SCMD24100>([this](const SCMD24100 &) {
		hasWon = true;
		firstPass = notePass(fighters.barrier_id);
		if(fight())
			fight()->showCampaignResult(true);
	});
	socket.on<SCMD24104>([this](const SCMD24104 &told) { strangers = told; });
	socket.on<SCMD24105>([this](const SCMD24105 &) {
		hasWon = false;
		if(fight())
			fight()->showCampaignResult(false);
	});
}

// After a victory, the player returns to the room of his team.
void MultiCopyController::backInTown()
{
	if(!std::exchange(comesBack, false))
		return;
	inRoom = getTeamInfo() && hasWon;
	MultiCopyUI::showDlg();
	if(const auto who = std::exchange(strangers, {}); who && !who->friend_infos.empty())
		offerFriendship(*who);
}

void MultiCopyController::offerFriendship(const SCMD24104 &who) const
{
	std::vector<std::string> names;
	std::string quoted;
	for(auto &it : who.friend_infos) {
		names.push_back(it.name);
		quoted += (quoted.empty() ? "\"" : ",\"") + it.name + "\"";
	}
	showAlert(AlertOKCancel{.content = text("multiCopy.confirm_add_friends", quoted, nameOf(who.barrier_id)),
							.okCallback = [names] { the<FriendController>().requestAddFriendList(names); }});
}

MultiCopyController &teamDungeons()
{
	return the<MultiCopyController>();
}
