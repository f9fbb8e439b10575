#include "features/demon/DemonUI.h"
#include "app/update/UpdateController.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/DemonCfg.h"
#include "config/tables/MonsterCfg.h"
#include "core/MultiLang.h"
#include "core/SettingManager.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "engine/Gauge.h"
#include "features/demon/DemonCallSelectionUI.h"
#include "features/demon/DemonLook.h"
#include "features/demon/DemonResultUI.h"
#include "features/friend/PlayerRow.h"
#include "features/role/RoleController.h"
#include "features/task/TaskController.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/AlertManager.h"
#include "ui/ArtNum.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/Portraits.h"
#include "ui/ReplyEvents.h"
#include "ui/ScreenLock.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/Palette.h"
#include "ui/widgets/RankTier.h"

namespace {
DemonController &hunt()
{
	return the<DemonController>();
}

const DemonRow *findDemonRow(const Demon &demon)
{
	return the<DemonCfg>().get(demon.demon_base_id);
}

const MonsterRow *findMonsterRow(const Demon &demon)
{
	const DemonRow *row = findDemonRow(demon);
	return row ? the<MonsterCfg>().get(row->monster_id) : nullptr;
}

// The last entry of the list isn't a demon: there the player can call one.
bool isCallEntry(const Demon &demon)
{
	return !demon.demon_id;
}

bool isAutoBuyOn()
{
	return the<SettingManager>().getSettingByKey(SETTING_KEY_DEMON_AUTOBUY_HEROCARD) == 1;
}

// Shows whether the player owns the demon and has shared it. Demons of other players have no mark.
void showOwner(Layout &form, const Demon &demon)
{
	const bool isOwn = demon.player_id == the<RoleController>().getRoleID();
	form.node("nodeMine").setVisible(isOwn && !demon.is_shared);
	form.node("nodeShared").setVisible(isOwn && demon.is_shared);
	std::string ownership;
	if(isOwn)
		ownership = text(demon.is_shared ? "demon.ownership_shared" : "demon.ownership_mine");
	form.node<Label>("ttfDemonOwnership").setText(ownership);
}

void renderDemon(ListItem &cell, const Demon &demon)
{
	Layout &form =
		cell.load("ui/demon/demon_item", {{"menuItemCallDemon", [](int, Node &) { DemonCallSelectionUI::showDlg(); }}});
	form.node("nodeCallDemon").setVisible(isCallEntry(demon));
	form.node("nodeDemon").setVisible(!isCallEntry(demon));
	if(isCallEntry(demon))
		return;

	showDemonPicture(*form.root(), demon.demon_base_id, demon.isSlain());
	showOwner(form, demon);
	form.node("nodeIsNew").setVisible(demon.is_new);

	const int life = lifePercent(demon.hp, demon.hp_lim);
	form.node<Label>("ttfDemonHpPercentage").setText(std::to_string(life) + "%");
	form.node<Gauge>("gaugeHp").setPercent(life);

	if(const MonsterRow *monster = findMonsterRow(demon)) {
		const Rgb color = colorOnDarkBackground(getRGBColorByQuality(findDemonRow(demon)->color));
		form.node<Label>("ttfDemonName").setText(monster->name);
		form.node<Label>("ttfDemonName").setColor(color);
		form.node("sprRim").setColor(color);
	}

	countDown(form.node<Label>("ttfEscapeTime"), demon.isSlain() ? TimeLeft() : demon.fleeTimeLeft,
			  [](double seconds) { return text("demon.escape", format_time(seconds)); });
}

void renderMerit(ListItem &cell, const DemonContributionRow &row)
{
	Layout &form = cell.load("ui/demon/merit_item");
	const int state = hunt().get_contribution_reward_state(row.id);
	form.node("sprReady").setVisible(state == DemonController::READY);
	form.node("sprTaken").setVisible(state == DemonController::TAKEN);
	form.node<Label>("ttfContribution").setText(text("demon.contribution_reward_name", row.contribution));

	RewardItems rewards = rewardsStrToRewardItems(row.rewards);
	if(rewards.size() > 1) // there is only room for the first one
		rewards.erase(rewards.begin() + 1, rewards.end());
	showGoodTips(rewards, form.node("nodeReward"));
}

void showRankNumber(Node &parent, int rank)
{
	parent.removeChildren();
	if(const auto number = getRankArtNum(rank))
		parent.add(number);
}

void renderHunter(ListItem &cell, const DATA_RANK_PLAYER &hunter)
{
	constexpr int FIRST_RANK_WITHOUT_MEDAL = 4;
	Layout &form = cell.load("ui/demon/rank_item");
	for(Node *background : form.node("nodeBg").children()) // their tags are the ranks
		background->setVisible(background->tag == std::min(hunter.rank, FIRST_RANK_WITHOUT_MEDAL));
	form.node("sprOwn").setVisible(hunter.player_id == the<RoleController>().getRoleID());
	showRankNumber(form.node("nodeRank"), hunter.rank);

	Node &head = form.node("nodeHead");
	head.removeChildren();
	if(const auto picture = createRoleHeadSprite(hunter.career, hunter.gender))
		head.add(picture);

	form.node<Label>("ttfName").setText(hunter.name);
	form.node<Label>("ttfLevel").setText(levelText(hunter.level));
	form.node("nodePower").removeChildren();
	form.node("nodePower").add(createCentredDigitImages("common_num_yellow_", hunter.contribution));
}

void renderReward(ListItem &cell, const DATA_DEMON_RANK_REWARD &row)
{
	Layout &form = cell.load("ui/demon/reward_item");
	form.node("nodeOtherReward").setVisible(row.start_rank == row.end_rank);
	showRankNumber(form.node("nodeOtherReward"), row.start_rank);
	form.node("sprCandles").setVisible(row.start_rank == 1);
	form.node<Label>("ttfFourBehind").setText(createRankTier(row.start_rank, row.end_rank).rankText);

	RewardItems rewards = row.rewards;
	for(auto &extraReward : row.ext_rewards)
		rewards.push_back(extraReward);
	showGoodTips(rewards, form.node("nodeItemReward"), {.gap = 14, .align = Align::start});
}
}

void DemonUI::showDlg(const ScreenArg &arg)
{
	if(!the<Screens>().showAgainIfOpen(NAME))
		the<UpdateController>().check_res_by_scene(DEMON_SCENE_ID, [arg] { Screen::showDlg(arg); });
}

std::vector<int> DemonUI::onPullData()
{
	hunt().query_info();
	hunt().query_contribution_reward_states();
	hunt().query_rank_rewards();
	hunt().query_rank_info();
	hunt().query_rank_yesterday();
	return replyCommandNumbers<DemonHuntState, DemonRankRewards>();
}

void DemonUI::initUI()
{
	refreshOnReplies<HeroCardBought, HeroCardRegained, DemonRanking, DemonMeritRewards, DemonMeritRewardsClaimed,
					 DemonFighterChanged, YesterdaysDemonRanking>();
	initDemons();
	initMerit();
	initRanks();
	tabs = Tab({.items = nodes<MenuItem>({"btnDemonTab", "btnConRewardTab", "btnRankTab", "btnRankRewardTab"}),
				.views = nodes({"demonView", "contributionRewardView", "rankView", "rankRewardView"}),
				.clickHandler = [this](int newTab, int oldTab) {
					if(newTab != oldTab)
						onTabChanged(newTab);
				}});

	keepSubscription(the<Event>().Register(ON_DEMON_INFO_UPDATE, [this] { showDemons(); }));
	showDemons();
	if(arg.number)
		tabs.set_cur_tab(*arg.number, true);
}

void DemonUI::refresh()
{
	showHeroCards();
	showCurrentFighter();
	showMerit();
	showRanks();
}

void DemonUI::finishAnimation()
{
	if(const auto *result = arg.recordAs<DemonFightResult>())
		DemonResultUI::showDlg(*result);
}

// If the demon has interrupted the hero on the way to a task, the hero walks on now.
void DemonUI::destroy(bool keepTextures)
{
	const MainRole *hero = the<Game>().getMainRole();
	if(keepTextures && hero && hero->path.isFindingPath())
		the<TaskController>().markWalkInterrupted();
	else
		the<TaskController>().resumeInterruptedWalk();
}

void DemonUI::onTabChanged(int tab)
{
	if(tab == RANKS)
		ranks->set_page(1);
	if(tab == REWARDS)
		rewards->set_page(1);
	if(tab == MERIT)
		turnToFirstReadyReward();
}

void DemonUI::turnToFirstReadyReward()
{
	constexpr int REWARDS_PER_PAGE = 10;
	const auto rows = merits->get_data();
	const auto readyRow = std::ranges::find(rows, DemonController::READY, [](const DemonContributionRow &row) {
		return hunt().get_contribution_reward_state(row.id);
	});
	if(readyRow != rows.end())
		merits->set_page((readyRow - rows.begin()) / REWARDS_PER_PAGE + 1);
}

// ---------------------------------------------------------------- demons

void DemonUI::initDemons()
{
	demons =
		&List<Demon>::createIn(node("nodeDemonList"), {.repeat_x = 2, .repeat_y = 2, .direction = DIRECTION_VERTICAL});
	demons->renderItemHandler = renderDemon;
	demons->clickItemHandler = [this](const Demon &demon, ListTap) { selectDemon(demon); };

	// Here the player chooses how many hero cards to spend on a fight.
	Node &entryView = node("demonEntryView");
	entryView.setVisible(false);
	blockTouchesWhileVisible(entryView);
	onButton("menuItemChallenge", [&entryView] { entryView.setVisible(true); });
	onButton("hideDemonEntryView", [&entryView] { entryView.setVisible(false); });
	for(const char *button : {"menuItemFightDemon_1", "menuItemFightDemon_2", "menuItemFightDemon_3"})
		on(button, [this](int cards) { requestFight(cards); });

	onButton("menuItemBuyHeroCard", [this] { askToBuyCard(); });
	onButton("menuItemAutoBuy", [this] {
		the<SettingManager>().changeSetting(SETTING_KEY_DEMON_AUTOBUY_HEROCARD, !isAutoBuyOn());
		node<MenuItem>("btnAutoBuy").setSelected(isAutoBuyOn());
	});
	node<MenuItem>("btnAutoBuy").setSelected(isAutoBuyOn());

	onButton("menuItemTakeFoundRewards", [this] {
		hunt().take_found_rewards(selectedDemon);
		node<MenuItem>("btnTakeFoundRewards").setEnabled(false);
	});
	// If the server refuses the reward, for example because the bag is full, enable the button again.
	keepSubscription(the<Event>().Register(ON_REFUSED, [this](int command) {
		const Demon *demon = hunt().findDemon(selectedDemon);
		if(demon && command == DemonRewardClaimed::command.number)
			selectDemon(*demon);
	}));
}

void DemonUI::showDemons()
{
	auto entries = hunt().get_demon_info();
	entries.emplace_back(); // see isCallEntry()
	demons->set_data(std::move(entries));
	demons->click_item(1);
}

void DemonUI::selectDemon(const Demon &demon)
{
	if(selectedDemon != demon.demon_id) // the player was choosing cards for another demon
		node("demonEntryView").setVisible(false);
	selectedDemon = demon.demon_id;
	showDemonFigure(demon);
	showFinderReward(demon);

	const bool isSlain = !isCallEntry(demon) && demon.isSlain();
	node("btnChallenge").setVisible(!isSlain);
	node<MenuItem>("btnChallenge").setEnabled(!isCallEntry(demon));
	node("btnTakeFoundRewards").setVisible(isSlain);
	node<MenuItem>("btnTakeFoundRewards").setEnabled(isSlain && demon.hasUnclaimedReward());
	showCurrentFighter();
}

// Shows the demon's figure. The entry for calling a demon has none.
void DemonUI::showDemonFigure(const Demon &demon)
{
	constexpr int LIGHT_EFFECT = 54;
	const MonsterRow *monster = isCallEntry(demon) ? nullptr : findMonsterRow(demon);
	auto &name = node<Label>("ttfSelectedName");
	name.setText(monster ? monster->name : "");
	Node &parent = node("roleContainer");
	parent.removeChildren();
	if(!monster)
		return;

	name.setColor(colorOnDarkBackground(getRGBColorByQuality(findDemonRow(demon)->color)));
	parent.add(SceneEffect::create(LIGHT_EFFECT, {.removes = false}));
	const auto figure = RoleGraph::create(monster->res_id);
	figure->runAnimation(demon.isSlain() ? "lay" : "fightIdle");
	parent.add(figure);
}

void DemonUI::showFinderReward(const Demon &demon)
{
	const bool isKnown = !isCallEntry(demon) && findMonsterRow(demon);
	if(!isKnown) {
		node<Label>("ttfFoundRewardExp").setText("");
		node<Label>("ttfFoundRewardCoin").setText("");
		return;
	}

	int64_t exp = 0, coins = 0;
	for(auto &item : rewardsStrToRewardItems(findDemonRow(demon)->rewards)) {
		if(item.type == RewardType::eExp || item.type == RewardType::eExperience)
			exp += item.num;
		if(item.type == RewardType::eCoin)
			coins += item.num;
	}
	node<Label>("ttfFoundRewardExp").setText(format_currency_num(exp));
	node<Label>("ttfFoundRewardCoin").setText(format_currency_num(coins));
}

void DemonUI::showCurrentFighter()
{
	const Demon *demon = hunt().findDemon(selectedDemon);
	auto &fighterName = node<Label>("ttfFighterName");
	auto &timeLeft = node<Label>("ttfLeftTime");
	if(!demon) {
		fighterName.setText("");
		timeLeft.setText("");
		timeLeft.setVisible(false);
		return;
	}

	const bool isBeingFought(demon->cur_fighter_id);
	fighterName.setText(isBeingFought ? demon->cur_fighter_name : text("demon.no_fighter"));
	countDown(timeLeft, demon->fightTimeLeft, format_time);
	timeLeft.setVisible(isBeingFought);
}

void DemonUI::showHeroCards()
{
	const std::string cards =
		std::to_string(hunt().get_hero_card_num()) + "/" + std::to_string(DemonController::MAX_HERO_CARD_NUM);
	node<Label>("ttfHeroCardNum").setText(cards);
	node<Label>("ttfEntryCardNum").setText(cards);
	countDown(node<Label>("ttfHeroCardRecoverTime"), hunt().getTimeToNextCard(), format_time);
	node("ttfHeroCardRecoverTime").setVisible(hunt().get_hero_card_num() < DemonController::MAX_HERO_CARD_NUM);
}

void DemonUI::askToBuyCard()
{
	showUseGoldAlert({.goldNum = DemonController::HERO_CARD_PRICE,
					  .content = text("demon.buy_hero_card_confirm"),
					  .buy = [] { hunt().buy_hero_card(); },
					  .notPrompt = &hunt().buysCardsUnasked});
}

void DemonUI::requestFight(int cardsToSpend)
{
	constexpr double REPLY_TIMEOUT = 5; // seconds
	if(!selectedDemon)
		return;
	the<SoundManager>().playButtonClickEffect();
	the<ScreenLock>().showLoadingEffect(REPLY_TIMEOUT);
	hunt().fight_demon(selectedDemon, cardsToSpend, isAutoBuyOn());
}

// ---------------------------------------------------------------- merit and ranks

void DemonUI::initMerit()
{
	merits = &List<DemonContributionRow>::createIn(
		node("nodeContributionRewardList"),
		{.repeat_x = 5, .repeat_y = 2, .direction = DIRECTION_VERTICAL, .enable_click = false});
	merits->renderItemHandler = renderMerit;

	std::vector<DemonContributionRow> rows;
	for(auto &[id, row] : the<DemonCfg>().get_contribution_rewards())
		rows.push_back(row);
	merits->set_data(std::move(rows));

	onButton("menuItemGetContributionReward", [] { hunt().take_contribution_rewards(); });
}

void DemonUI::showMerit()
{
	merits->refresh();
	const std::string merit = std::to_string(hunt().get_contribution());
	node<Label>("ttfContribution").setText(merit);
	node<Label>("ttfMerit").setText(merit);

	const int claimableRewards = hunt().countClaimableRewards();
	node("nodeRewardNum").setVisible(claimableRewards > 0);
	node("sprRewardWaits").setVisible(claimableRewards > 0);
	node<Label>("ttfRewardNum").setText(std::to_string(claimableRewards));
	node<MenuItem>("btnGetContributionReward").setEnabled(claimableRewards > 0);
}

void DemonUI::initRanks()
{
	ranks = &List<DATA_RANK_PLAYER>::createIn(node("nodeRankList"),
											  {.repeat_y = 5, .direction = DIRECTION_VERTICAL, .enable_click = false});
	ranks->renderItemHandler = renderHunter;
	rewards = &List<DATA_DEMON_RANK_REWARD>::createIn(
		node("nodeRankRewardList"), {.repeat_y = 4, .direction = DIRECTION_VERTICAL, .enable_click = false});
	rewards->renderItemHandler = renderReward;

	enum Day { TODAY, YESTERDAY };
	const auto selectDay = [this](Day day) {
		showsYesterday = day == YESTERDAY;
		showRanks();
		ranks->set_page(1);
	};
	onButton("menuItemShowRankToday", [=] { selectDay(TODAY); });
	onButton("menuItemShowRankYesterday", [=] { selectDay(YESTERDAY); });
}

void DemonUI::showRanks()
{
	const int ownRank = hunt().get_my_rank(); // 0 for none
	node<Label>("ttfMyRank").setText(ownRank ? std::to_string(ownRank) : text("demon.not_in_rank"));
	node<MenuItem>("btnToday").setSelected(!showsYesterday);
	node<MenuItem>("btnYesterday").setSelected(showsYesterday);
	ranks->set_data(showsYesterday ? hunt().get_rank_list_yesterday() : hunt().get_rank_list());
	rewards->set_data(hunt().get_rank_rewards());
}
