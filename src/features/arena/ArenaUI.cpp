/*
 * Shows the player's rank, points, cooldown and opponents, and passes the player's choices on to
 * ArenaController, which holds the arena's data. Opening the screen sends a query, and refresh
 * redraws everything from the controller's current state, also after the replies listed in initUI.
 * The screen itself keeps only the opponent list and whether a claimable reward is on display.
 * initUI has to run before refresh, since it creates the list.
 */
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
// The rows of the opponent list, and so the highest row that refresh can select.
constexpr int DEFENDER_ROWS = 5;

ArenaController &arena()
{
	return the<ArenaController>();
}

// Rounds down, so that the second that has already begun isn't counted.
double countWholeSeconds(double seconds)
{
	// Unlike floor, this also takes one from a whole number: 12.3 gives 12, but 12.0 gives 11. At
	// 0 the maximum keeps the result from becoming -1.
	return std::max(0.0, std::ceil(seconds) - 1);
}
}

std::vector<int> ArenaUI::onPullData()
{
	arena().query_info();
	return replyCommandNumbers<ArenaState>();
}

void ArenaUI::initUI()
{
	initButtons();
	on("onBtnAddChoice", [] { arena().askToBuyFight(); });
	on("onRefreshDefenders", [] { arena().refresh_defender_list(); });
	onButton("onCleanCD", [this] { askToClearCooldown(); });

	defenders = &List<DATA_ARENA_DEFENDER>::createIn(
		node("nodeDefenders"), {.repeat_y = DEFENDER_ROWS, .direction = DIRECTION_VERTICAL, .enable_scroll = false});
	// The handler has to be set before refresh passes the defenders to the list, because it is
	// what fills the rows.
	defenders->renderItemHandler = [this](ListItem &cell, const DATA_ARENA_DEFENDER &defender) {
		renderDefender(cell, defender);
	};

	constexpr int LIGHT_EFFECT = 54;
	node("nodeUnder").add(SceneEffect::create(LIGHT_EFFECT, {.removes = false}));
	showBalance(node<Label>("ttfGold"), node("nodeGold"), CurrencyType::eGold);
	showBalance(node<Label>("ttfCoin"), node("nodeCoin"), CurrencyType::eCoin);
	addCurrencyEffect(node("nodeArenaPoint"), CurrencyType::eArenaPoint);
	// The countdown has to start here: showUnreadReportsAndReward returns early as long as
	// showsReward has its initial value and no reward is waiting, so it wouldn't start one.
	countDown(node<Label>("ttfRemainTime"), timeUntilHour(ArenaController::REWARD_HOUR), format_time);

	refreshOnReplies<ArenaChallengeBought, ArenaChampionWorshipped, ArenaNews, ArenaCooldownCleared,
					 ArenaOpponentsRefreshed, ArenaGoodsBought>();
	keepSubscription(the<GameSocket>().subscribeTo<RemainingModeEntries>([](auto &) {
		// The message serves only as a hint. If its count differs from the stored one, the whole
		// arena state is outdated and is queried again; equal counts cause no request.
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

	const ArenaState &info = arena().getArenaInfo();
	defenders->set_data(info.arena_defenders);

	// Select the opponent just above the player.
	const bool isUnranked = info.rank == 0;
	// The defenders are sorted by rank and the list counts its rows from 1, so the number of
	// better defenders is also the row of the last of them. With rank 10 and defenders at 6, 7, 8,
	// 9 and 12, the count is 4, which selects the one at rank 9. For an unranked player all
	// defenders count, which selects the last row.
	const int defendersAbove = std::ranges::count_if(
		info.arena_defenders, [&](auto &defender) { return isUnranked || defender.rank < info.rank; });
	// A player ahead of all defenders has a count of 0; the clamp turns it into the first row.
	defenders->set_selected_item(std::clamp(defendersAbove, 1, DEFENDER_ROWS));
}

void ArenaUI::hideCompletely()
{
	arena().onArenaScreenClosed();
}

// The name of the target is ignored, so each request gets the same button. The result is null if
// the list has no first row.
Node *ArenaUI::findTutorialTarget(const std::string &)
{
	ListItem *first = defenders->get_item(1);
	return first ? &first->layout().node("btnChallenge") : nullptr;
}

// ---------------------------------------------------------------- the player

void ArenaUI::showPlayer()
{
	const auto &role = the<RoleController>();
	const ArenaState &info = arena().getArenaInfo();
	node<Label>("ttfMyName").setText(role.get_name());
	node<Label>("ttfMyLevel").setText("lv." + std::to_string(role.get_lv()));
	node<Label>("ttfMyRank").setText(std::to_string(info.rank));
	node<Label>("ttfLeftTimes").setText(std::to_string(info.remain_fight_times));
	node<Label>("ttfArenaPoint").setText(std::to_string(info.arena_point));
	node<MenuItem>("btnBuy").setEnabled(info.remain_buy_times > 0);
	showRankReward(info.rank);

	// refresh runs repeatedly, so the old figure has to go first, or the figures would pile up.
	// The same holds for the power number below.
	node("nodeShow").removeChildren();
	node("nodeShow").add(createHeroFigure());

	const auto power = getArtNum("common_zhandouli", role.get_power());
	power->setScale(0.7f);
	node("nodePower").removeChildren();
	node("nodePower").add(power);
}

// The reward that the player's rank gets every evening.
void ArenaUI::showRankReward(int rank)
{
	// Without a rank there is no reward to look up, and the labels keep their text.
	if(rank <= 0)
		return;
	const auto *rewards = the<ArenaCfg>().getRewardByRank(rank);
	// A rank without a row in ArenaCfg yields an empty list, so the loop below writes 0 for each
	// currency.
	const RewardItems items = rewards ? rewardsStrToRewardItems(*rewards) : RewardItems();

	constexpr struct {
		int type;
		const char *label, *textKey;
	} CURRENCIES[] = {{RewardType::eGold, "ttfCanGold", "arena.gold_res"},
					  {RewardType::eCoin, "ttfCanCoin", "arena.coin_res"},
					  {RewardType::eArenaPoint, "ttfCanArenaPoint", "arena.arena_point_res"}};
	for(auto &currency : CURRENCIES) {
		int amount = 0;
		for(auto &item : items)
			if(item.type == currency.type)
				amount = item.num;
		node<Label>(currency.label).setText(text(currency.textKey, amount));
	}
}

void ArenaUI::showCooldown()
{
	Node &cooldownNode = node("nodeCD");
	const TimeLeft cooldown = arena().get_remain_cd();
	cooldownNode.setVisible(cooldown.seconds() > 0);
	// The callback hides the node when the time is up, without waiting for a reply. The label
	// counts whole seconds as askToClearCooldown does, so both agree; it shows zero during the
	// last second.
	countDown(
		node<Label>("ttfCD"), cooldown, [](double seconds) { return format_time1(countWholeSeconds(seconds)); },
		[&cooldownNode] { cooldownNode.setVisible(false); });
}

void ArenaUI::askToClearCooldown()
{
	constexpr int SECONDS_PER_MINUTE = 60;
	const double seconds = countWholeSeconds(arena().get_remain_cd().seconds());
	// Rounds up to minutes after the begun second is dropped: 60.4 seconds count as 60 and give 1
	// minute, 61.5 count as 61 and give 2.
	const int minutes = std::ceil(seconds / SECONDS_PER_MINUTE);
	showAlert(
		AlertOKCancel{.content = text("arena.confirm_clean_cd", minutes), .okCallback = [] { arena().clean_cd(); }});
}

// Shows the time until the next reward, or that a reward can be claimed.
void ArenaUI::showUnreadReportsAndReward()
{
	const ArenaNews &news = arena().getNoticeInfo();
	node("nodeUnread").setVisible(news.unread_report_num > 0);
	node<Label>("ttfResult").setText(std::to_string(news.unread_report_num));

	const bool canClaimReward = news.reward_flag == 1;
	// Only a change gets past this line. Otherwise each refresh would start the countdown or the
	// light effect anew.
	if(showsReward == canClaimReward)
		return;
	showsReward = canClaimReward;
	node("nodeCanReceive").removeChildren();
	// The reward is no longer waiting. Its light was removed above, so only the countdown to the
	// next reward has to return.
	if(!canClaimReward)
		return countDown(node<Label>("ttfRemainTime"), timeUntilHour(ArenaController::REWARD_HOUR), format_time);

	constexpr int LIGHT_EFFECT = 35;
	node<Label>("ttfRemainTime").setText(text("arena.welfare_can_receive"));
	const auto light = SceneEffect::create(LIGHT_EFFECT, {.removes = false});
	light->setScale(0.8f);
	node("nodeCanReceive").add(light);
}

// ---------------------------------------------------------------- the opponents

void ArenaUI::renderDefender(ListItem &cell, const DATA_ARENA_DEFENDER &defender)
{
	constexpr Size PORTRAIT_SIZE{72, 72};
	Layout &form = cell.load("ui/arena/defenderItem");
	form.node<Label>("ttfName").setText(defender.name);
	form.node<Label>("ttfRank").setText(std::to_string(defender.rank));
	form.node<Label>("ttfPower").setText(std::to_string(defender.power));
	form.node<Label>("ttfLevel").setText(std::to_string(defender.level));
	if(const auto portrait = createRoleHeadSprite(defender.career, defender.gender)) {
		portrait->stretchTo(PORTRAIT_SIZE);
		form.node("nodeImage").add(portrait);
	}
	// The defender is captured by value, because the click comes long after this call, when the
	// reference may no longer be valid.
	form.setHandler("onChallenge", [this, defender](int, Node &button) {
		challengeDefender(defender, dynamic_cast<MenuItem &>(button));
	});
}

// The button stays disabled until the reply arrives or a timeout ends.
void ArenaUI::challengeDefender(const DATA_ARENA_DEFENDER &defender, MenuItem &button)
{
	constexpr double TIMEOUT_SECONDS = 5;
	// Without fights left, the click leads to the purchase of another one. This comes first, so
	// that neither the screen nor the button gets locked for a challenge that isn't sent.
	if(arena().getArenaInfo().remain_fight_times <= 0)
		return arena().askToBuyFight();
	if(!the<SceneEntry>().isEnterSceneCompleted())
		return;

	// The lock has to be set before the button's action starts. The action waits for an unlocked
	// screen and would otherwise enable the button at once.
	the<ScreenLock>().showLoadingEffect(TIMEOUT_SECONDS);
	button.setEnabled(false);
	button.run(sequence(waitUntil([] { return !the<ScreenLock>().isLocked(); }),
						call([&button] { button.setEnabled(true); })));

	the<SoundManager>().playEffect("sound/ui/arena.wav");
	arena().challenge(defender.rank);
}
