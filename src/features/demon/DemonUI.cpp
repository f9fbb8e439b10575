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
#include "engine/Touch.h"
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
#include "ui/widgets/CountDown.h"
#include "ui/widgets/Palette.h"
#include "ui/widgets/RankTier.h"

namespace {
DemonController &hunt()
{
	return the<DemonController>();
}

const DemonRow *demonRow(const Demon &demon)
{
	return the<DemonCfg>().get(demon.demon_base_id);
}

const MonsterRow *demonMonster(const Demon &demon)
{
	const DemonRow *row = demonRow(demon);
	return row ? the<MonsterCfg>().get(row->monster_id) : nullptr;
}

bool isAutoBuyOn()
{
	return the<SettingManager>().getSettingByKey(SETTING_KEY_DEMON_AUTOBUY_HEROCARD) == 1;
}

// Shows whether the player owns the demon and has shared it. Demons of other players have no mark.
void showOwner(Layout &form, const Demon &demon)
{
	const bool mine = demon.player_id == the<RoleController>().getRoleID();
	form.node("nodeMine").setVisible(mine && !demon.is_shared);
	form.node("nodeShared").setVisible(mine && demon.is_shared);
	form.node<Label>("ttfDemonOwnership")
		.setText(mine ? text(demon.is_shared ? "demon.ownership_shared" : "demon.ownership_mine") : "");
}

void renderDemon(ListItem &cell, const Demon &demon)
{
	Layout &form =
		cell.load("ui/demon/demon_item", {{"menuItemCallDemon", [](int, Node &) { DemonCallSelectionUI::showDlg(); }}});
	const bool there(demon.demon_id);
	form.node("nodeCallDemon").setVisible(!there);
	form.node("nodeDemon").setVisible(there);
	if(!there)
		return;
	showDemonPicture(*form.root(), demon.demon_base_id, demon.isSlain());
	showOwner(form, demon);
	form.node("nodeIsNew").setVisible(demon.is_new);
	const int life = lifePercent(demon.hp, demon.hp_lim);
	form.node<Label>("ttfDemonHpPercentage").setText(std::to_string(life) + "%");
	form.node<Gauge>("gaugeHp").setPercent(life);
	if(const MonsterRow *monster = demonMonster(demon)) {
		const Rgb color = colorOnDarkBackground(getRGBColorByQuality(demonRow(demon)->color));
		form.node<Label>("ttfDemonName").setText(monster->name);
		form.node<Label>("ttfDemonName").setColor(color);
		form.node("sprRim").setColor(color);
	}
	countDown(form.node<Label>("ttfEscapeTime"), demon.isSlain() ? TimeLeft() : demon.fleeTimeLeft,
			  [](double left) { return text("demon.escape", format_time(left)); });
}

void renderMerit(ListItem &cell, const DemonContributionRow &row)
{
	Layout &form = cell.load("ui/demon/merit_item");
	const int state = hunt().get_contribution_reward_state(row.id);
	form.node("sprReady").setVisible(state == DemonController::READY);
	form.node("sprTaken").setVisible(state == DemonController::TAKEN);
	form.node<Label>("ttfContribution").setText(text("demon.contribution_reward_name", row.contribution));
	RewardItems first = rewardsStrToRewardItems(row.rewards);
	first.resize(std::min<size_t>(1, first.size()), RewardItem(0, 0));
	showGoodTips(first, form.node("nodeReward"));
}

constexpr int UNADORNED = 4; // the first rank without a medal

void showPlace(Node &place, int rank)
{
	place.removeChildren();
	if(const auto art = getRankArtNum(rank))
		place.add(art);
}

void renderHunter(ListItem &cell, const DATA_RANK_PLAYER &who)
{
	Layout &form = cell.load("ui/demon/rank_item");
	for(Node *hilt : form.node("nodeBg").children())
		hilt->setVisible(hilt->tag == std::min(who.rank, UNADORNED));
	form.node("sprOwn").setVisible(who.player_id == the<RoleController>().getRoleID());
	showPlace(form.node("nodeRank"), who.rank);
	Node &head = form.node("nodeHead");
	head.removeChildren();
	if(const auto picture = createRoleHeadSprite(who.career, who.gender))
		head.add(picture);
	form.node<Label>("ttfName").setText(who.name);
	form.node<Label>("ttfLevel").setText(levelText(who.level));
	form.node("nodePower").removeChildren();
	form.node("nodePower").add(createCentredDigitImages("common_num_yellow_", who.contribution));
}

void renderReward(ListItem &cell, const DATA_DEMON_RANK_REWARD &row)
{
	Layout &form = cell.load("ui/demon/reward_item");
	form.node("nodeOtherReward").setVisible(row.start_rank == row.end_rank);
	showPlace(form.node("nodeOtherReward"), row.start_rank);
	form.node("sprCandles").setVisible(row.start_rank == 1);
	form.node<Label>("ttfFourBehind").setText(createRankTier(row.start_rank, row.end_rank).rankText);
	RewardItems all = row.rewards;
	for(auto &more : row.ext_rewards)
		all.push_back(more);
	showGoodTips(all, form.node("nodeItemReward"), {14, Align::start});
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
	return replyCommandNumbers<SCMD13321, SCMD13332>();
}

void DemonUI::initUI()
{
	refreshOnReplies<SCMD13328, SCMD13329, SCMD13331, SCMD13333, SCMD13334, SCMD13337, SCMD13341>();
	initDemons();
	initMerit();
	initRanks();
	tabs = Tab({.items = nodes<MenuItem>({"btnDemonTab", "btnConRewardTab", "btnRankTab", "btnRankRewardTab"}),
				.views = nodes({"demonView", "contributionRewardView", "rankView", "rankRewardView"}),
				.clickHandler = [this](int tab, int before) {
					if(tab != before)
						onTabChanged(tab);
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
	constexpr int A_PAGE = 10;
	if(tab == RANKS)
		ranks->set_page(1);
	if(tab == REWARDS)
		rewards->set_page(1);
	if(tab != MERIT)
		return;
	for(auto &row : merits->get_data())
		if(hunt().get_contribution_reward_state(row.id) == DemonController::READY)
			return merits->set_page((row.id + A_PAGE - 1) / A_PAGE);
}

// ---------------------------------------------------------------- demons

void DemonUI::initDemons()
{
	demons =
		&List<Demon>::createIn(node("nodeDemonList"), {.repeat_x = 2, .repeat_y = 2, .direction = DIRECTION_VERTICAL});
	demons->renderItemHandler = renderDemon;
	demons->clickItemHandler = [this](const Demon &demon, ListTap) { selectDemon(demon); };
	Node &entry = node("demonEntryView");
	entry.setVisible(false);
	entry.addTouchListener({.began = [&entry](const Touch &) { return entry.visible(); }});
	onButton("menuItemChallenge", [&entry] { entry.setVisible(true); });
	onButton("hideDemonEntryView", [&entry] { entry.setVisible(false); });
	for(const char *button : {"menuItemFightDemon_1", "menuItemFightDemon_2", "menuItemFightDemon_3"})
		on(button, [this](int type) { requestFight(type); });
	onButton("menuItemBuyHeroCard", [this] { askToBuyCard(); });
	onButton("menuItemAutoBuy", [this] {
		the<SettingManager>().changeSetting(SETTING_KEY_DEMON_AUTOBUY_HEROCARD, !isAutoBuyOn());
		node<MenuItem>("btnAutoBuy").setSelected(isAutoBuyOn());
	});
	node<MenuItem>("btnAutoBuy").setSelected(isAutoBuyOn());
	onButton("menuItemTakeFoundRewards", [this] {
		hunt().take_found_rewards(selected);
		node<MenuItem>("btnTakeFoundRewards").setEnabled(false);
	});
	keepSubscription(the<Event>().Register(ON_REFUSED, [this](int command) {
		const Demon *demon = hunt().findDemon(selected);
		if(demon && command == SCMD13335::command.number)
			// The server has refused the reward, for example because the bag is full. Enable the button again.
			selectDemon(*demon);
	}));
}

// The last entry of the list is for calling a demon.
void DemonUI::showDemons()
{
	auto all = hunt().get_demon_info();
	all.emplace_back();
	demons->set_data(std::move(all));
	demons->click_item(1);
}

void DemonUI::selectDemon(const Demon &demon)
{
	constexpr uint8_t WAITS = 1;
	if(selected != demon.demon_id) // the player was choosing cards for another demon
		node("demonEntryView").setVisible(false);
	selected = demon.demon_id;
	const bool there(selected), slain = there && demon.isSlain();
	showDemonFigure(demon);
	showFinderReward(demon);
	node("btnChallenge").setVisible(!slain);
	node<MenuItem>("btnChallenge").setEnabled(there);
	node("btnTakeFoundRewards").setVisible(slain);
	node<MenuItem>("btnTakeFoundRewards").setEnabled(slain && demon.reward_state == WAITS);
	showCurrentFighter();
}

// Shows the demon's figure. The entry for calling a demon has none.
void DemonUI::showDemonFigure(const Demon &demon)
{
	constexpr int SEALED = 54; // effect id
	const MonsterRow *monster = demon.demon_id ? demonMonster(demon) : nullptr;
	auto &name = node<Label>("ttfSelectedName");
	name.setText(monster ? monster->name : "");
	Node &figure = node("roleContainer");
	figure.removeChildren();
	if(!monster)
		return;
	name.setColor(colorOnDarkBackground(getRGBColorByQuality(demonRow(demon)->color)));
	figure.add(SceneEffect::create(SEALED, {.removes = false}));
	const auto body = RoleGraph::create(monster->res_id);
	body->runAnimation(demon.isSlain() ? "lay" : "fightIdle");
	figure.add(body);
}

void DemonUI::showFinderReward(const Demon &demon)
{
	const bool known = demon.demon_id && demonMonster(demon);
	const RewardItems prize = known ? rewardsStrToRewardItems(demonRow(demon)->rewards) : RewardItems();
	const auto sum = [&](std::initializer_list<int> types) {
		int64_t all = 0;
		for(auto &item : prize)
			all += std::ranges::find(types, item.type) != types.end() ? item.num : 0;
		return known ? format_currency_num(all) : "";
	};
	node<Label>("ttfFoundRewardExp").setText(sum({RewardType::eExp, RewardType::eExperience}));
	node<Label>("ttfFoundRewardCoin").setText(sum({RewardType::eCoin}));
}

void DemonUI::showCurrentFighter()
{
	const Demon *demon = hunt().findDemon(selected);
	node<Label>("ttfFighterName")
		.setText(!demon					 ? ""
				 : demon->cur_fighter_id ? demon->cur_fighter_name
										 : text("demon.no_fighter"));
	auto &left = node<Label>("ttfLeftTime");
	demon ? countDown(left, demon->fightTimeLeft, format_time) : left.setText("");
	left.setVisible(demon && demon->cur_fighter_id);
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
	constexpr double PATIENCE = 5; // seconds to wait for the reply
	if(!selected)
		return;
	the<SoundManager>().playButtonClickEffect();
	the<ScreenLock>().showLoadingEffect(PATIENCE);
	hunt().fight_demon(selected, cardsToSpend, isAutoBuyOn());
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
	const int ready = hunt().countClaimableRewards();
	merits->refresh();
	const std::string merit = std::to_string(hunt().get_contribution());
	node<Label>("ttfContribution").setText(merit);
	node<Label>("ttfMerit").setText(merit);
	node("nodeRewardNum").setVisible(ready > 0);
	node("sprRewardWaits").setVisible(ready > 0);
	node<Label>("ttfRewardNum").setText(std::to_string(ready));
	node<MenuItem>("btnGetContributionReward").setEnabled(ready > 0);
}

void DemonUI::initRanks()
{
	ranks = &List<DATA_RANK_PLAYER>::createIn(node("nodeRankList"),
											  {.repeat_y = 5, .direction = DIRECTION_VERTICAL, .enable_click = false});
	ranks->renderItemHandler = renderHunter;
	rewards = &List<DATA_DEMON_RANK_REWARD>::createIn(
		node("nodeRankRewardList"), {.repeat_y = 4, .direction = DIRECTION_VERTICAL, .enable_click = false});
	rewards->renderItemHandler = renderReward;
	const auto day = [this](const char *button, bool yesterday) {
		onButton(button, [=, this] {
			showsYesterday = yesterday;
			showRanks();
			ranks->set_page(1);
		});
	};
	day("menuItemShowRankToday", false);
	day("menuItemShowRankYesterday", true);
}

void DemonUI::showRanks()
{
	const int mine = hunt().get_my_rank();
	node<Label>("ttfMyRank").setText(mine ? std::to_string(mine) : text("demon.not_in_rank"));
	node<MenuItem>("btnToday").setSelected(!showsYesterday);
	node<MenuItem>("btnYesterday").setSelected(showsYesterday);
	ranks->set_data(showsYesterday ? hunt().get_rank_list_yesterday() : hunt().get_rank_list());
	rewards->set_data(hunt().get_rank_rewards());
}
