/*
 * Keeps the client's copy of the camp war's state and exchanges messages with the server about it.
 * Requests only send; the stored data changes when a reply or an unasked message arrives, and an
 * event then tells the screens to read it again. Handlers must therefore store first and trigger
 * afterwards. start() registers the screens, the fight and all message handlers, so it has to run
 * before any request. A robbery also hands a key from its reply to the RobFight and, later, its
 * result to the running fight.
 */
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
	// The lambda reads `key` only when the scene opens, so the fight gets the key of the latest
	// robbery and not the value at registration.
	features.registerMode({SceneType::stCampWar}, [this] { return std::make_shared<RobFight>(key); });
	features.reopenOnReturnToTown(ReturnTo::campWar, {SceneType::stCampWar}, [] {
		// The barracks are shown first so that the war dialog opens on top of them.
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

	socket.on<CampWarOverview>([this](const CampWarOverview &reply) { storeCampWarInfo(reply); });

	socket.on<VeinMiningStarted>([this](const VeinMiningStarted &reply) {
		// A failed reply, or one without details, leaves the stored veins as they are.
		if(!reportResult(reply) || !reply.exploit_info)
			return;
		data.veins[reply.exploit_info->resource_id] = Vein(*reply.exploit_info);
		the<Event>().Trigger(ON_CAMPWAR_START_EXPLOIT, reply.exploit_info->resource_id);
	});

	socket.on<VeinYieldClaimed>([this](const VeinYieldClaimed &reply) {
		if(!reportResult(reply))
			return;
		// The vein goes before the events are triggered, so that has_rewards() no longer counts it
		// when the badges are updated.
		data.veins.erase(reply.resource_id);
		the<Event>().Trigger(ON_CAMPWAR_REWARD_TAKEN_SUCCESS, RewardItems(reply.rewards),
							 CampWarPage{CampWarPage::exploitReward, reply.resource_id});
		triggerNoticeUpdate();
	});

	socket.on<VeinMiningChanged>([this](const VeinMiningChanged &message) {
		// A message without details means that the vein no longer exists for this player.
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
	// A local helper, so the handlers that use it capture it by value; a reference would dangle
	// once this function returns.
	const auto setCards = [this](int cards) {
		data.command_card_num = cards;
		the<Event>().Trigger(ON_CAMPWAR_COMMAND_CARD_NUM_CHANGE);
	};

	// The player may start the robbery
	socket.on<RobberyStarted>([this](const RobberyStarted &reply) {
		constexpr int TARGET_IS_GONE = 6;
		// This is checked before reportResult because the stored target must go even though the
		// robbery failed. Listeners then see that there is none.
		if(reply.ret == TARGET_IS_GONE) {
			data.target.reset();
			the<Event>().Trigger(ON_CAMPWAR_EXPLOIT_INFO_UPDATE);
		}
		// A refused robbery keeps the previous key.
		if(reportResult(reply))
			key = reply.cipher_key; // for the RobFight, which is created when its scene opens
	});

	socket.on<RobberyReported>([=, this](const RobberyReported &result) {
		data.rob_rewards = result.rob_rewards;
		setCards(result.command_card_num);
		// The result may arrive when no RobFight is running. The rewards are stored above in any
		// case and can be collected later.
		if(auto *fight = the<SceneFeatures>().getCurrentBout<RobFight>())
			fight->showRobberyResult(result);
	});

	socket.on<RobberyLootClaimed>([this](const RobberyLootClaimed &reply) {
		if(!reportResult(reply))
			return;
		data.rob_rewards.clear();
		data.target.reset();
		the<Event>().Trigger(ON_CAMPWAR_REWARD_TAKEN_SUCCESS, RewardItems(reply.rewards),
							 CampWarPage{CampWarPage::robReward});
		triggerNoticeUpdate();
	});

	// The number of command cards left; this client never asks for it
	socket.on<CommandCardsLeft>([=](const CommandCardsLeft &message) {
		if(message.ret == 0)
			setCards(message.command_card_num);
	});

	socket.on<RobberyTargetFound>([this](const RobberyTargetFound &reply) {
		if(reply.ret == 0) {
			data.search_cost = reply.search_cost;
			data.target = reply.target_info;
		}
		// Triggered on failure too, so that the screen can react to the code. The previous target
		// and cost are kept then.
		the<Event>().Trigger(ON_CAMPWAR_SEARCH_TARGET_RESULT, reply.ret);
	});

	socket.on<CommandCardBought>([=, this](const CommandCardBought &reply) {
		if(!reportResult(reply))
			return;
		// Stored before setCards, whose event makes listeners read both numbers. The recovery time
		// of a regained card is stored first for the same reason.
		data.command_card_buy_times = reply.command_card_buy_times;
		setCards(reply.command_card_num);
	});

	socket.on<RobberyDefenders>([](const RobberyDefenders &message) {
		if(auto *fight = the<SceneFeatures>().getCurrentBout<RobFight>())
			fight->addDefenders(message.defenders);
	});

	socket.on<CommandCardRegained>([=, this](const CommandCardRegained &message) {
		data.nextCard = TimeLeft(message.command_card_recover_left_time);
		setCards(message.command_card_num);
	});

	socket.on<RobberyTargetChanged>([this](const RobberyTargetChanged &message) {
		data.target = message.target_info;
		the<Event>().Trigger(ON_CAMPWAR_SEARCH_TARGET_CHANGE);
	});
}

void CampWarController::subscribeToHelperMessages()
{
	auto &socket = the<GameSocket>();

	socket.on<VeinHelpersInvited>([](const VeinHelpersInvited &reply) {
		if(reply.ret == 0)
			showMsg(text("campwar.invite_friend_success"));
	});

	// Another player asks for help
	socket.on<VeinInvitation>([this](const VeinInvitation &message) {
		// Only one invitation is kept, so a new one replaces one that hasn't been answered.
		invitation = message;
		the<Event>().Trigger(ON_CAMPWAR_ASSIST_INVITATION);
	});

	socket.on<VeinInvitationAnswered>([](const VeinInvitationAnswered &reply) {
		if(reportResult(reply))
			showMsg(text("campwar.accept_assist_success"));
	});

	socket.on<VeinHelperCandidates>([this](const VeinHelperCandidates &reply) { invitable = reply; });

	socket.on<VeinAttackLog>([this](const VeinAttackLog &message) {
		logs = message;
		the<Event>().Trigger(ON_CAMPWAR_DEFENSE_LOG_UPDATE);
		triggerNoticeUpdate();
	});
}

void CampWarController::storeCampWarInfo(const CampWarOverview &reply)
{
	// Assigns a whole new object, which also empties `veins`. Veins missing from the reply
	// therefore disappear instead of lingering from an earlier overview.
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
	the<GameSocket>().send(RequestCampWarOverview{});
}
void CampWarController::exploit(int resource)
{
	the<GameSocket>().sendUnlessReplyPending(StartVeinMining{resource});
}
void CampWarController::invite_friends(int resource, const std::vector<ObjId> &players)
{
	the<GameSocket>().send(InviteVeinHelpers{resource, players});
}
void CampWarController::do_rob()
{
	the<GameSocket>().sendUnlessRepeated(StartRobbery{});
}
void CampWarController::take_exploit_rewards(int resource)
{
	the<GameSocket>().sendUnlessRepeated(ClaimVeinYield{resource});
}
void CampWarController::take_rob_rewards()
{
	the<GameSocket>().sendUnlessRepeated(ClaimRobberyLoot{});
}
void CampWarController::search_target()
{
	the<GameSocket>().sendUnlessRepeated(FindRobberyTarget{});
}
void CampWarController::buy_command_card()
{
	the<GameSocket>().sendUnlessRepeated(BuyCommandCard{});
}
void CampWarController::query_invite_info()
{
	the<GameSocket>().send(RequestVeinHelperCandidates{});
}
void CampWarController::query_defense_logs()
{
	the<GameSocket>().send(RequestVeinAttackLog{});
}

// ---------------------------------------------------------------- stored data

std::vector<DATA_DEFENSE_LOG> CampWarController::getDefenseLogs() const
{
	// Sorts a copy, since the stored log is const here. The smallest age comes first: 90, 5 and 30
	// become 5, 30 and 90. Attacks of the same age keep the order in which the server sent them.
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
		// Rounding up shows 1 during the last fraction of a second, so 0 really means finished.
		const int timeLeft = std::ceil(vein.miningTimeLeft.seconds());
		if(timeLeft <= 0)
			continue;
		// Here 0 stands for "none found yet", which works because finished veins are skipped
		// above. Times of 40, 0 and 15 give 15.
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
	// If both levels are too low, the player hears about the camp level first: camp level 2 and
	// role level 40 give the camp message.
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
	// The same event announces a new invitation and its removal, so listeners have to check
	// whether there is one.
	the<Event>().Trigger(ON_CAMPWAR_ASSIST_INVITATION);
}

void CampWarController::showInvitation()
{
	if(!invitation)
		return;

	// Copies the ids because the invitation is already removed when the player answers.
	const auto accept = [playerId = invitation->player_id, resource = invitation->resource_id] {
		constexpr uint8_t ACCEPT_INVITATION = 1;
		the<GameSocket>().send(AnswerVeinInvitation{playerId, resource, ACCEPT_INVITATION});
	};
	// The text needs the name from the invitation, so the reset has to come after this line. Only
	// accepting has a callback; declining sends nothing to the server.
	showAlert(AlertOKCancel{.content = text("campwar.invitation_desc", invitation->name), .okCallback = accept});
	resetAssistInvitation();
}
