#include "features/campwar/CampWarController.h"
#include "core/MultiLang.h"
#include "features/camp/CampController.h"
#include "features/campwar/CampWarAboutUI.h"
#include "features/campwar/CampWarDLogUI.h"
#include "features/campwar/CampWarEvents.h"
#include "features/campwar/CampWarInviteUI.h"
#include "features/campwar/CampWarResUI.h"
#include "features/campwar/CampWarUI.h"
#include "features/campwar/RobFight.h"
#include "features/role/RoleController.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"

namespace {
constexpr int REQUIRED_CAMP_LEVEL = 3, REQUIRED_ROLE_LEVEL = 42;

// Updates the badges of the barracks' icon and screen.
void triggerNoticeUpdate()
{
	the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
}
}

void CampWarController::start()
{
	auto &screens = the<Screens>();
	screens.registerScreen<CampWarUI>();
	screens.registerScreen<CampWarResUI>();
	screens.registerScreen<CampWarInviteUI>();
	screens.registerScreen<CampWarDLogUI>();
	screens.registerScreen<CampWarAboutUI>();

	the<Functions>().registerCallbacks(FunctionIDS::CampWar, {.isOpen = [this] { return is_function_open(); }});
	the<Functions>().registerCallbacks(TownOffer::CampWarInvite, {.isOpen = [this] { return invitation.has_value(); },
																  .openScreen = [this] { showInvitation(); }});

	auto &features = the<SceneFeatures>();
	features.registerMode({SceneType::stCampWar}, [this] { return std::make_shared<RobFight>(key); });
	features.reopenOnReturnToTown(ReturnTo::campWar, {SceneType::stCampWar}, [] {
		the<Screens>().show("CampUI");
		CampWarUI::showDlg(ScreenArg{.number = CampWarPage::rob});
	});

	subscribeToVeinMessages();
	subscribeToRobberyMessages();
	subscribeToHelperMessages();
}

void CampWarController::subscribeToVeinMessages()
{
	auto &socket = the<GameSocket>();

	// The player's state in the camp war
	socket.on<SCMD45100>([this](const SCMD45100 &reply) { storeCampWarInfo(reply); });

	// Mining has begun
	socket.on<SCMD45101>([this](const SCMD45101 &reply) {
		if(!reportResult(reply) || !reply.exploit_info)
			return;
		data.veins[reply.exploit_info->resource_id] = Vein(*reply.exploit_info);
		the<Event>().Trigger(ON_CAMPWAR_START_EXPLOIT, reply.exploit_info->resource_id);
	});

	// The yield of a vein was collected
	socket.on<SCMD45110>([this](const SCMD45110 &reply) {
		if(!reportResult(reply))
			return;
		data.veins.erase(reply.resource_id);
		the<Event>().Trigger(ON_CAMPWAR_REWARD_TAKEN_SUCCESS, RewardItems(reply.rewards),
							 CampWarPage{CampWarPage::exploitReward, reply.resource_id});
		triggerNoticeUpdate();
	});

	// The state of a vein has changed
	socket.on<SCMD45119>([this](const SCMD45119 &message) {
		if(message.exploit_info)
			data.veins[message.resource_id] = Vein(*message.exploit_info);
		else
			data.veins.erase(message.resource_id);
		the<Event>().Trigger(ON_CAMPWAR_EXPLOIT_INFO_UPDATE);
		triggerNoticeUpdate();
	});
}

void CampWarController::subscribeToRobberyMessages()
{
	auto &socket = the<GameSocket>();
	const auto setCards = [this](int cards) {
		data.command_card_num = cards;
		the<Event>().Trigger(ON_CAMPWAR_COMMAND_CARD_NUM_CHANGE);
	};

	// The player may start the robbery
	socket.on<SCMD45107>([this](const SCMD45107 &reply) {
		constexpr int TARGET_IS_GONE = 6;
		if(reply.ret == TARGET_IS_GONE) {
			data.target.reset();
			the<Event>().Trigger(ON_CAMPWAR_EXPLOIT_INFO_UPDATE);
		}
		if(reportResult(reply))
			key = reply.cipher_key; // for the RobFight, which is created when its scene opens
	});

	// The result of the robbery
	socket.on<SCMD45108>([=, this](const SCMD45108 &result) {
		data.rob_rewards = result.rob_rewards;
		setCards(result.command_card_num);
		if(auto *fight = the<SceneFeatures>().getCurrentBout<RobFight>())
			fight->showRobberyResult(result);
	});

	// The loot was collected
	socket.on<SCMD45111>([this](const SCMD45111 &reply) {
		if(!reportResult(reply))
			return;
		data.rob_rewards.clear();
		data.target.reset();
		the<Event>().Trigger(ON_CAMPWAR_REWARD_TAKEN_SUCCESS, RewardItems(reply.rewards),
							 CampWarPage{CampWarPage::robReward});
		triggerNoticeUpdate();
	});

	// The number of command cards left; this client never asks for it
	socket.on<SCMD45112>([=](const SCMD45112 &message) {
		if(message.ret == 0)
			setCards(message.command_card_num);
	});

	// The result of a search
	socket.on<SCMD45114>([this](const SCMD45114 &reply) {
		if(reply.ret == 0) {
			data.search_cost = reply.search_cost;
			data.target = reply.target_info;
		}
		the<Event>().Trigger(ON_CAMPWAR_SEARCH_TARGET_RESULT, reply.ret);
	});

	// A command card was bought
	socket.on<SCMD45115>([=, this](const SCMD45115 &reply) {
		if(!reportResult(reply))
			return;
		data.command_card_buy_times = reply.command_card_buy_times;
		setCards(reply.command_card_num);
	});

	// The defenders for the current fight
	socket.on<SCMD45116>([](const SCMD45116 &message) {
		if(auto *fight = the<SceneFeatures>().getCurrentBout<RobFight>())
			fight->addDefenders(message.defenders);
	});

	// The player has regained a command card
	socket.on<SCMD45117>([=, this](const SCMD45117 &message) {
		data.nextCard = TimeLeft(message.command_card_recover_left_time);
		setCards(message.command_card_num);
	});

	// The target has changed
	socket.on<SCMD45121>([this](const SCMD45121 &message) {
		data.target = message.target_info;
		the<Event>().Trigger(ON_CAMPWAR_SEARCH_TARGET_CHANGE);
	});
}

void CampWarController::subscribeToHelperMessages()
{
	auto &socket = the<GameSocket>();

	// The invitations were sent
	socket.on<SCMD45102>([](const SCMD45102 &reply) {
		if(reply.ret == 0)
			showMsg(text("campwar.invite_friend_success"));
	});

	// Another player asks for help
	socket.on<SCMD45103>([this](const SCMD45103 &message) {
		invitation = message;
		the<Event>().Trigger(ON_CAMPWAR_ASSIST_INVITATION);
	});

	// The player has accepted an invitation
	socket.on<SCMD45104>([](const SCMD45104 &reply) {
		if(reportResult(reply))
			showMsg(text("campwar.accept_assist_success"));
	});

	// The players who can be invited
	socket.on<SCMD45118>([this](const SCMD45118 &reply) { invitable = reply; });

	// The log of attacks on the player's veins
	socket.on<SCMD45120>([this](const SCMD45120 &message) {
		logs = message;
		the<Event>().Trigger(ON_CAMPWAR_DEFENSE_LOG_UPDATE);
		triggerNoticeUpdate();
	});
}

void CampWarController::storeCampWarInfo(const SCMD45100 &reply)
{
	data = {.search_cost = reply.search_cost,
			.command_card_num = reply.command_card_num,
			.command_card_buy_times = reply.command_card_buy_times,
			.nextCard = TimeLeft(reply.command_card_recover_left_time),
			.rob_rewards = reply.rob_rewards};
	data.target = reply.target_info;
	for(auto &vein : reply.exploit_data)
		data.veins[vein.resource_id] = Vein(vein);
}

// ---------------------------------------------------------------- requests

void CampWarController::query_info()
{
	the<GameSocket>().send(CCMD45100{});
}
void CampWarController::exploit(int resource)
{
	the<GameSocket>().sendUnlessReplyPending(CCMD45101{resource});
}
void CampWarController::invite_friends(int resource, const std::vector<ObjId> &players)
{
	the<GameSocket>().send(CCMD45102{resource, players});
}
void CampWarController::do_rob()
{
	the<GameSocket>().sendUnlessRepeated(CCMD45107{});
}
void CampWarController::take_exploit_rewards(int resource)
{
	the<GameSocket>().sendUnlessRepeated(CCMD45110{resource});
}
void CampWarController::take_rob_rewards()
{
	the<GameSocket>().sendUnlessRepeated(CCMD45111{});
}
void CampWarController::search_target()
{
	the<GameSocket>().sendUnlessRepeated(CCMD45114{});
}
void CampWarController::buy_command_card()
{
	the<GameSocket>().sendUnlessRepeated(CCMD45115{});
}
void CampWarController::query_invite_info()
{
	the<GameSocket>().send(CCMD45118{});
}
void CampWarController::query_defense_logs()
{
	the<GameSocket>().send(CCMD45120{});
}

// ---------------------------------------------------------------- stored data

std::vector<DATA_DEFENSE_LOG> CampWarController::getDefenseLogs() const
{
	auto sortedLogs = logs.defense_logs;
	// attack_time is the time since the attack.
	std::ranges::stable_sort(sortedLogs, {}, &DATA_DEFENSE_LOG::attack_time);
	return sortedLogs;
}

bool CampWarController::has_rewards() const
{
	return !data.rob_rewards.empty() ||
		   std::ranges::any_of(data.veins, [](auto &entry) { return !entry.second.info.exploit_rewards.empty(); });
}

int CampWarController::get_exploit_left_time() const
{
	int shortestTime = 0;
	for(auto &[resource, vein] : data.veins) {
		const int timeLeft = std::ceil(vein.miningTimeLeft.seconds());
		if(timeLeft <= 0)
			continue;
		if(shortestTime == 0 || timeLeft < shortestTime)
			shortestTime = timeLeft;
	}
	return shortestTime;
}

bool CampWarController::is_function_open() const
{
	return the<CampController>().get_camp_lv() >= REQUIRED_CAMP_LEVEL &&
		   the<RoleController>().get_lv() >= REQUIRED_ROLE_LEVEL;
}

void CampWarController::enter_camp_war()
{
	if(is_function_open())
		CampWarUI::showDlg();
	else if(the<CampController>().get_camp_lv() < REQUIRED_CAMP_LEVEL)
		showFailMsg(text("campwar.not_enough_camp_lv"));
	else
		showFailMsg(text("campwar.not_enough_role_lv"));
}

void CampWarController::resetAssistInvitation()
{
	invitation.reset();
	the<Event>().Trigger(ON_CAMPWAR_ASSIST_INVITATION);
}

void CampWarController::showInvitation()
{
	if(!invitation)
		return;

	const auto accept = [playerId = invitation->player_id, resource = invitation->resource_id] {
		constexpr uint8_t ACCEPT_INVITATION = 1;
		the<GameSocket>().send(CCMD45104{playerId, resource, ACCEPT_INVITATION});
	};
	showAlert(AlertOKCancel{.content = text("campwar.invitation_desc", invitation->name), .okCallback = accept});
	resetAssistInvitation();
}
