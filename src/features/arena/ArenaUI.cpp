#include "features/arena/ArenaUI.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/ArenaCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "features/arena/ArenaController.h"
#include "features/arena/ArenaReportUI.h"
#include "features/arena/ArenaReward.h"
#include "features/arena/ArenaWorship.h"
#include "features/ladder/DailyHour.h"
#include "features/main/PlayingMethodController.h"
#include "features/mall/Offer.h"
#include "features/rank/RankUI.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "scene/Dress.h"
#include "scene/SceneEntry.h"
#include "ui/AlertManager.h"
#include "ui/ArtNum.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/LackOfRes.h"
#include "ui/Portraits.h"
#include "ui/ScreenLock.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/Growth.h"

namespace {
constexpr int REWARD_HOUR = 23, ROWS = 5;

ArenaController &arena()
{
	return the<ArenaController>();
}

// Rounds down, so that the second that has already begun isn't counted.
double wholeSeconds(double left)
{
	return std::max(0.0, std::ceil(left) - 1);
}
}

std::vector<int> ArenaUI::onPullData()
{
	arena().query_info();
	return replyCommandNumbers<SCMD23000>();
}

void ArenaUI::initUI()
{
	constexpr int LIGHT = 54;
	initButtons();
	on("onBtnAddChoice", [] { arena().askToBuyFight(); });
	on("onRefreshDefenders", [] { arena().refresh_defender_list(); });
	onButton("onCleanCD", [this] { askToClearCooldown(); });
	defenders = &List<DATA_ARENA_DEFENDER>::createIn(
		node("nodeDefenders"), {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .enable_scroll = false});
	defenders->renderItemHandler = [this](ListItem &cell, const DATA_ARENA_DEFENDER &who) {
		renderDefender(cell, who);
	};
	node("nodeUnder").add(SceneEffect::create(LIGHT, {.removes = false}));
	showBalance(node<Label>("ttfGold"), node("nodeGold"), CurrencyType::eGold);
	showBalance(node<Label>("ttfCoin"), node("nodeCoin"), CurrencyType::eCoin);
	addCurrencyEffect(node("nodeArenaPoint"), CurrencyType::eArenaPoint);
	countDown(node<Label>("ttfRemainTime"), timeUntilHour(REWARD_HOUR), format_time);
	refreshOnReplies<SCMD23005, SCMD23007, SCMD23009, SCMD23011, SCMD23012, SCMD13251>();
	keepSubscription(the<GameSocket>().subscribeTo<SCMD13300>([](auto &) {
		if(the<PlayingMethodController>().getTimesLeft(FunctionIDS::Arena) != arena().getArenaInfo().remain_fight_times)
			arena().query_info(); // a new day has begun
	}));
}

void ArenaUI::initButtons()
{
	onButton("onBtnRank", [] { RankUI::showDlg(); });
	onButton("onBtnShop", [] { the<Screens>().show("MallUI", {.number = MallType::TypeArenaMall}); });
	onButton("onBtnReward", [] { ArenaReward::showDlg(); });
	onButton("onBtnResult", [] { ArenaReportUI::showDlg(); });
	onButton("onBtnWorship", [] { ArenaWorship::showDlg(); });
	onButton("onBtnAddGold", [] { the<Screens>().show("RechargeUI"); });
	onButton("onBtnAddCoin", [] { the<Screens>().show("CampBankUI"); });
	onButton("onBtnShowSource", [] { showLackOfResCfgAlert(LackOfResType::eArenaPoint); });
}

void ArenaUI::refresh()
{
	showPlayer();
	showCooldown();
	showUnreadReportsAndReward();
	const SCMD23000 &info = arena().getArenaInfo();
	defenders->set_data(info.arena_defenders);
	const int above = std::ranges::count_if(
		info.arena_defenders, [&](auto &who) { return who.rank < info.rank || !info.rank; }); // rank 0: unranked
	defenders->set_selected_item(std::clamp(above, 1, ROWS)); // the opponent just above the player
}

void ArenaUI::hideCompletely()
{
	arena().onArenaScreenClosed();
}

Node *ArenaUI::findTutorialTarget(const std::string &)
{
	ListItem *first = defenders->get_item(1);
	return first ? &first->layout().node("btnChallenge") : nullptr;
}

// ---------------------------------------------------------------- the player

void ArenaUI::showPlayer()
{
	constexpr float POWER_SCALE = 0.7f;
	const auto &role = the<RoleController>();
	const SCMD23000 &info = arena().getArenaInfo();
	node<Label>("ttfMyName").setText(role.get_name());
	node<Label>("ttfMyLevel").setText("lv." + std::to_string(role.get_lv()));
	node<Label>("ttfMyRank").setText(std::to_string(info.rank));
	node<Label>("ttfLeftTimes").setText(std::to_string(info.remain_fight_times));
	node<Label>("ttfArenaPoint").setText(std::to_string(info.arena_point));
	node<MenuItem>("btnBuy").setEnabled(info.remain_buy_times > 0);
	showRankReward(info.rank);
	node("nodeShow").removeChildren();
	node("nodeShow").add(createHeroFigure());
	node("nodePower").removeChildren();
	const auto power = getArtNum("common_zhandouli", role.get_power());
	power->setScale(POWER_SCALE);
	node("nodePower").add(power);
}

// The reward that the player's rank gets every evening.
void ArenaUI::showRankReward(int rank)
{
	if(rank <= 0)
		return;
	const auto *rewards = the<ArenaCfg>().getRewardByRank(rank);
	const RewardItems items = rewards ? rewardsStrToRewardItems(*rewards) : RewardItems();
	constexpr struct {
		int type;
		const char *label, *words;
	} PARTS[] = {{RewardType::eGold, "ttfCanGold", "arena.gold_res"},
				 {RewardType::eCoin, "ttfCanCoin", "arena.coin_res"},
				 {RewardType::eArenaPoint, "ttfCanArenaPoint", "arena.arena_point_res"}};
	for(auto &part : PARTS) {
		int num = 0;
		for(auto &item : items)
			if(item.type == part.type)
				num = item.num;
		node<Label>(part.label).setText(text(part.words, num));
	}
}

void ArenaUI::showCooldown()
{
	Node &place = node("nodeCD");
	const TimeLeft left = arena().get_remain_cd();
	place.setVisible(left.seconds() > 0);
	countDown(
		node<Label>("ttfCD"), left, [](double seconds) { return format_time1(wholeSeconds(seconds)); },
		[&place] { place.setVisible(false); });
}

void ArenaUI::askToClearCooldown()
{
	constexpr int MINUTE = 60;
	const int minutes = std::ceil(wholeSeconds(arena().get_remain_cd().seconds()) / MINUTE);
	showAlert(
		AlertOKCancel{.content = text("arena.confirm_clean_cd", minutes), .okCallback = [] { arena().clean_cd(); }});
}

// Shows the time until the next reward, or that a reward can be claimed.
void ArenaUI::showUnreadReportsAndReward()
{
	constexpr int WAITS = 35;
	const SCMD23009 &news = arena().getNoticeInfo();
	node("nodeUnread").setVisible(news.unread_report_num > 0);
	node<Label>("ttfResult").setText(std::to_string(news.unread_report_num));
	const bool waits = news.reward_flag == 1;
	if(std::exchange(hasReward, waits) == waits)
		return;
	node("nodeCanReceive").removeChildren();
	if(!waits)
		return countDown(node<Label>("ttfRemainTime"), timeUntilHour(REWARD_HOUR), format_time);
	node<Label>("ttfRemainTime").setText(text("arena.welfare_can_receive"));
	const auto light = SceneEffect::create(WAITS, {.removes = false});
	light->setScale(0.8f);
	node("nodeCanReceive").add(light);
}

// ---------------------------------------------------------------- the opponents

void ArenaUI::renderDefender(ListItem &cell, const DATA_ARENA_DEFENDER &defender)
{
	constexpr float HEAD = 72;
	Layout &form = cell.load("ui/arena/defenderItem");
	form.node<Label>("ttfName").setText(defender.name);
	form.node<Label>("ttfRank").setText(std::to_string(defender.rank));
	form.node<Label>("ttfPower").setText(std::to_string(defender.power));
	form.node<Label>("ttfLevel").setText(std::to_string(defender.level));
	if(const auto head = createRoleHeadSprite(defender.career, defender.gender)) {
		head->stretchTo({HEAD, HEAD});
		form.node("nodeImage").add(head);
	}
	form.setHandler("onChallenge", [this, defender](int, Node &button) {
		challengeDefender(defender, dynamic_cast<MenuItem &>(button));
	});
}

// The button stays disabled until the reply arrives or a timeout ends.
void ArenaUI::challengeDefender(const DATA_ARENA_DEFENDER &defender, MenuItem &button)
{
	constexpr double PATIENCE = 5;
	if(arena().getArenaInfo().remain_fight_times <= 0)
		return arena().askToBuyFight();
	if(!the<SceneEntry>().isEnterSceneCompleted())
		return;
	the<ScreenLock>().showLoadingEffect(PATIENCE);
	button.setEnabled(false);
	button.run(sequence(waitUntil([] { return !the<ScreenLock>().isLocked(); }),
						call([&button] { button.setEnabled(true); })));
	the<SoundManager>().playEffect("sound/ui/arena.wav");
	arena().challenge(defender.rank);
}
