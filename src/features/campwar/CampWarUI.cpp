#include "features/campwar/CampWarUI.h"
#include "app/update/UpdateController.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/CampWarCfg.h"
#include "config/tables/RoleTpltCfg.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Armature.h"
#include "engine/Controls.h"
#include "engine/Theatre.h"
#include "features/campwar/CampWarAboutUI.h"
#include "features/campwar/CampWarController.h"
#include "features/campwar/CampWarDLogUI.h"
#include "features/campwar/CampWarEvents.h"
#include "features/campwar/CampWarInviteUI.h"
#include "features/campwar/CampWarResUI.h"
#include "ui/AlertManager.h"
#include "ui/ArtNum.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/NodeTools.h"
#include "ui/TipsManager.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/PageList.h"

namespace {
enum Effect { COINS = 501, GOLD = 506, HINT = 203, RAYS = 36, CURTAIN = 1701, HAMMER = 1702, LENS = 1703 };
constexpr int MINER = 42990203, HELPERS = 2;

CampWarController &war()
{
	return the<CampWarController>();
}

void addEffect(Layout &form, const char *place, int effect)
{
	form.node(place).add(SceneEffect::create(effect, {.removes = false}));
}

// Adds two miners who face each other.
void addMiners(Layout &form)
{
	for(const char *place : {"nodeWorker1", "nodeWorker2"}) {
		const auto miner = RoleGraph::create(MINER);
		if(place == std::string("nodeWorker2"))
			miner->turnLeft();
		form.node(place).add(miner);
	}
}

// Shows the helpers who defend a vein. Empty slots have a button to invite somebody.
void showHelpers(Layout &form, const std::vector<DATA_CAMP_WAR_PLAYER_INFO> &helpers, const char *prefix)
{
	for(int slot = 1; slot <= HELPERS; slot++) {
		const std::string number = std::to_string(slot);
		const bool there = slot <= std::ssize(helpers);
		form.node("nodePlate" + number).setVisible(there);
		if(Node *invite = form.find("btnInvite" + number))
			invite->setVisible(!there);
		if(!there)
			continue;
		const auto &who = helpers[slot - 1];
		const auto figure = RoleGraph::create(the<RoleTpltCfg>().getByCareerGender(who.career, who.gender).res_id);
		if(slot == HELPERS)
			figure->turnLeft();
		form.node("nodeAssistor" + number).add(figure);
		form.node<Label>("ttfAssistorName" + number).setText(prefix ? text(prefix, who.name) : who.name);
		form.node<Label>("ttfAssistorPower" + number).setText(text("campwar.power", who.power));
	}
}

void showResource(Layout &form, int resource)
{
	constexpr const char *FRAMES[] = {"gclc_lvkuang.png", "gclc_lankuang.png", "gclc_zikuang.png"};
	if(resource < 1 || resource > std::ssize(FRAMES))
		return;
	form.node<Sprite>("sprResource").setFrame(FRAMES[resource - 1]);
	form.node<Sprite>("sprVein").setFrame("campwar_vein_" + std::to_string(resource) + ".png");
}
}

std::vector<int> CampWarUI::onPullData()
{
	war().query_info();
	return replyCommandNumbers<SCMD45100>();
}

void CampWarUI::initUI()
{
	pages = &List<CampWarPage>::createIn(node("nodePages"), {.align_page = true});
	hidePageArrows(*pages);
	pages->setClickEnabled(false);
	pages->renderItemHandler = [this](ListItem &cell, const CampWarPage &page) { renderPage(cell, page); };
	pages->pageChangeHandler = [this](int) { onPageTurned(); };
	onButton("menuItemPrevPage", [this] { pages->prev_page(); });
	onButton("menuItemNextPage", [this] { pages->next_page(); });
	onButton("menuItemShowAbout", [] { CampWarAboutUI::showDlg(); });
	onButton("menuItemShowDefenseLog", [] { CampWarDLogUI::showDlg(); });
	onButton("menuItemClose", [this] { closeWithCurtain(); });
	onButton("menuItemBuyCommandCard", [] {
		constexpr int PRICE = 10;
		showUseGoldAlert({.goldNum = PRICE,
						  .content = text("campwar.buy_command_card_confirm"),
						  .buy = [] { war().buy_command_card(); },
						  .notPrompt = &war().buysCardsUnasked});
	});
	Button::registerLongPressHandler(node("btnCommandCard"), {.onHold = [this](bool on) { setCardTipVisible(on); }});
	subscribeToEvents();
	node("nodeContent").setVisible(false);
	const auto first = war().get_pages().front().kind;
	moveCurtain(first == CampWarPage::rob ? "open_2" : "open_1", [this] { node("nodeContent").setVisible(true); });
}

// If the window is too narrow to show the command cards beside a page, they move above the page.
void CampWarUI::resizeStage()
{
	DialogUI::resizeStage();
	constexpr float TAKEN = 1108, ROOM = 132;
	Node &cards = node("nodeCards");
	const Size window = the<Theatre>().visibleSize();
	const float scale = cards.parent()->scaleX();
	if(window.width < TAKEN * scale)
		cards.setY(window.height / scale - ROOM);
}

void CampWarUI::subscribeToEvents()
{
	auto &events = the<Event>();
	keepSubscription(events.Register(ON_CAMPWAR_START_EXPLOIT, [this](int vein) {
		refresh();
		turnToPage({CampWarPage::exploit}, vein);
	}));
	for(auto changed : {ON_CAMPWAR_EXPLOIT_INFO_UPDATE, ON_CAMPWAR_SEARCH_TARGET_CHANGE})
		keepSubscription(events.Register(changed, [this] { refresh(); }));
	keepSubscription(events.Register(ON_CAMPWAR_COMMAND_CARD_NUM_CHANGE, [this] { showCommandCards(); }));
	keepSubscription(events.Register(ON_CAMPWAR_DEFENSE_LOG_UPDATE, [this] { onPageTurned(); }));
	keepSubscription(events.Register(ON_CAMPWAR_SEARCH_TARGET_RESULT, [this](int result) {
		searchResult = result;
		if(result != 0 || !node("nodeContent").visible())
			return;
		refresh(); // the reply came after the search had timed out
		turnToPage({CampWarPage::rob});
	}));
	keepSubscription(
		events.Register(ON_CAMPWAR_REWARD_TAKEN_SUCCESS,
						[this](const RewardItems &taken, const CampWarPage &from) { onRewardsTaken(taken, from); }));
}

void CampWarUI::refresh()
{
	pages->set_data(war().get_pages());
	pages->refresh();
	if(std::exchange(opensRobPage, false))
		turnToPage({CampWarPage::rob, CampWarPage::robReward});
	onPageTurned();
	showCommandCards();
}

void CampWarUI::turnToPage(std::initializer_list<CampWarPage::Kind> kinds, int resource)
{
	const auto all = pages->get_data();
	for(int number = 1; number <= std::ssize(all); number++) {
		const CampWarPage &it = all[number - 1];
		if(std::ranges::find(kinds, it.kind) != kinds.end() && (!resource || it.resource == resource))
			pages->set_page(number);
	}
}

const CampWarPage *CampWarUI::currentPage() const
{
	const auto all = pages->get_data();
	const int now = pages->get_cur_page();
	return now >= 1 && now <= std::ssize(all) ? &all[now - 1] : nullptr;
}

// Shows a night background for the page of a target, and a day background for all other pages.
void CampWarUI::onPageTurned()
{
	showPageControls();
	const CampWarPage *shown = currentPage();
	const bool night = shown && shown->kind == CampWarPage::rob;
	for(const char *its : {"sprDay", "nodeRed"})
		node(its).setVisible(!night);
	for(const char *its : {"sprNight", "nodeBlue"})
		node(its).setVisible(night);
	node("nodeLog").setVisible(shown && (shown->kind == CampWarPage::main || shown->kind == CampWarPage::exploit));
	Node &unread = node("nodeUnread");
	unread.removeChildren();
	if(war().has_unread_report()) {
		unread.addNew<Sprite>("common_badge.png");
		unread.addNew<Label>(std::to_string(war().get_unread_report_num()), TextStyle{.size = 13});
	}
}

// Shows the buttons that turn pages, and a dot for each page.
void CampWarUI::showPageControls()
{
	constexpr int DOTS = 3;
	constexpr float APART = 28;
	const int now = pages->get_cur_page(), total = pages->get_total_page(), dots = std::min(total, DOTS);
	node("nodeTurn").setVisible(total > 1);
	node("btnPrev").setVisible(now > 1);
	node("btnNext").setVisible(now < total);
	Node &row = node("nodeDots");
	row.removeChildren();
	for(int dot = 1; dot <= dots; dot++) {
		auto &it = row.addNew<Sprite>(dot == now ? "campwar_dot_on.png" : "campwar_dot_off.png");
		it.setX((dot - (dots + 1) / 2.f) * APART);
	}
}

void CampWarUI::showCommandCards()
{
	constexpr float APART = 13.6f;
	const int most = CampWarController::MAX_COMMAND_CARD_NUM, cards = war().get_campwar_data().command_card_num;
	node<Label>("ttfCommandCard").setText(std::to_string(cards) + "/" + std::to_string(most));
	Node &stand = node("nodeOrders");
	stand.removeChildren();
	for(int i = 0; i < most; i++)
		stand.addNew<Sprite>(i < cards ? "campwar_order_on.png" : "campwar_order_off.png")
			.setPosition(i * APART, i % 2 * 5);
}

void CampWarUI::setCardTipVisible(bool visible)
{
	if(!visible)
		return the<TipsManager>().hideTips();
	constexpr Size BOX{300, 84};
	constexpr float LINE = 14;
	const auto words = std::make_shared<Node>();
	words->setSize(BOX);
	words->addNew<Panel>("common_tipskuang.png", BOX).setPosition(BOX.width / 2, BOX.height / 2);
	auto &next = words->addNew<Label>("", TextStyle{.size = 16});
	next.setPosition(BOX.width / 2, BOX.height / 2 + LINE);
	countDown(next, war().get_campwar_data().nextCard,
			  [](double left) { return text("campwar.command_card_recover_tips_1", format_time(left)); });
	words
		->addNew<Label>(text("campwar.command_card_recover_tips_2", war().get_campwar_data().command_card_buy_times),
						TextStyle{.size = 16})
		.setPosition(BOX.width / 2, BOX.height / 2 - LINE);
	the<TipsManager>().showTips(TipsType::eCustom, words, node("btnCommandCard"));
}

// ---------------------------------------------------------------- the pages

void CampWarUI::renderPage(ListItem &cell, const CampWarPage &page)
{
	switch(page.kind) {
	case CampWarPage::main: return renderMainPage(cell.load("ui/gongchengluedi_main"));
	case CampWarPage::exploit: return renderVeinPage(cell.load("ui/gongchengluedi_exploit"), page.resource);
	case CampWarPage::rob: return renderTargetPage(cell.load("ui/gongchengluedi_rob"));
	default: renderRewardPage(cell.load("ui/gongchengluedi_rewards"), page);
	}
}

void CampWarUI::renderMainPage(Layout &form)
{
	addMiners(form);
	addEffect(form, "nodeExploitEffect", HAMMER);
	addEffect(form, "nodeSearchEffect", LENS);
	onClick(form, "menuItemExploit", [] { CampWarResUI::showDlg(); });
	initSearchButton(form);
}

void CampWarUI::initSearchButton(Layout &form)
{
	form.node<Label>("ttfSearchCost").setText(std::to_string(war().get_campwar_data().search_cost));
	onClick(form, "menuItemSearchTarget", [this] { askToSearch(); });
}

void CampWarUI::renderVeinPage(Layout &form, int resource)
{
	showResource(form, resource);
	addMiners(form);
	addEffect(form, "nodeTool", HAMMER);
	const auto &veins = war().get_campwar_data().veins;
	const auto vein = veins.find(resource);
	showHelpers(form, vein == veins.end() ? std::vector<DATA_CAMP_WAR_PLAYER_INFO>() : vein->second.info.assistors, {});
	onClick(form, "menuItemInvite", [=] { CampWarInviteUI::showDlg(resource); });
	const CampWarResourceRow *row = the<CampWarCfg>().get(resource);
	if(!row || vein == veins.end())
		return;
	form.node<Label>("ttfBasicRewards")
		.setText(text("campwar.exploit_basic_rewards",
					  sumRewardsOfType(rewardsStrToRewardItems(row->basic_rewards), RewardType::eCoin)));
	const TimeLeft left = vein->second.miningTimeLeft;
	countDown(form.node<Label>("ttfExploitLeftTime"), left, format_time);
	form.node<Label>("ttfExploitRewards")
		.setText(std::to_string(
			sumRewardsOfType(calculateYield(*row, row->required_time - left.seconds()), RewardType::eCoin)));
}

void CampWarUI::renderTargetPage(Layout &form)
{
	const auto &target = war().get_campwar_data().target;
	if(!target)
		return;
	showResource(form, target->resource_id);
	showHelpers(form, target->assistors, "campwar.assistor_prefix");
	addEffect(form, "nodeMark", HINT);
	form.node<Label>("ttfOwner").setText(text("campwar.resource_owner", target->name));
	form.node<Label>("ttfTargetRewards")
		.setText(std::to_string(sumRewardsOfType(target->target_rewards, RewardType::eCoin)));
	for(const char *words : {"ttfAttackCaption", "ttfAttackLeftTime"})
		form.node(words).setVisible(!target->hasNoTimeLimit());
	if(!target->hasNoTimeLimit())
		countDown(form.node<Label>("ttfAttackLeftTime"), target->attackTimeLeft, format_time);
	initSearchButton(form);
	onClick(form, "menuItemRob", [this] { askToRob(); });
}

void CampWarUI::renderRewardPage(Layout &form, const CampWarPage &page)
{
	const auto &data = war().get_campwar_data();
	const auto vein = data.veins.find(page.resource);
	const bool robbed = page.kind == CampWarPage::robReward;
	const RewardItems waiting = robbed					   ? RewardItems(data.rob_rewards)
								: vein == data.veins.end() ? RewardItems()
														   : RewardItems(vein->second.info.exploit_rewards);
	addEffect(form, "nodeRays", RAYS);
	addEffect(form, "nodeHint", HINT);
	for(auto [place, effect] : {std::pair("nodeCoinEffect", COINS), {"nodeGoldEffect", GOLD}})
		form.node(place).add(SceneEffect::create(effect, {.removes = false, .startsHidden = true}));
	form.node("nodeGoldEffect").setVisible(sumRewardsOfType(waiting, RewardType::eGold) > 0);
	onClick(form, "menuItemTakeRewards",
			[page, robbed] { robbed ? war().take_rob_rewards() : war().take_exploit_rewards(page.resource); });
}

// The collected coins and gold fly up with their amounts. Then the page disappears.
void CampWarUI::onRewardsTaken(const RewardItems &rewards, const CampWarPage &from)
{
	constexpr double LASTS = 1.6;
	const CampWarPage *shown = currentPage();
	ListItem *cell = shown && *shown == from ? pages->get_item(pages->get_cur_page()) : nullptr;
	if(!cell)
		return refresh();
	for(const char *done : {"btnTake", "nodeHint"})
		cell->layout().node(done).setVisible(false);
	const auto fly = [&](const char *place, const char *movement, int type) {
		for(Node *child : cell->layout().node(place).children()) {
			auto &effect = dynamic_cast<SceneEffect &>(*child);
			Armature *figure = effect.getArmature();
			const int sum = sumRewardsOfType(rewards, type);
			if(!figure || !sum)
				continue;
			figure->attachNode("mun_txt", createCentredDigitImages("common_zhandouli", sum));
			effect.setVisible(true);
			figure->play(movement);
		}
	};
	fly("nodeCoinEffect", "effect1", RewardType::eCoin);
	fly("nodeGoldEffect", "effect2", RewardType::eGold);
	node("nodeContent").run(sequence(wait(LASTS), call([this] { refresh(); })));
}

// ---------------------------------------------------------------- searching and robbing

void CampWarUI::askToSearch()
{
	if(!war().get_campwar_data().rob_rewards.empty())
		return showFailMsg(text("campwar.search_target_ret_3"));
	showAlert(AlertOKCancel{.content = text("campwar.search_target_confirm", war().get_campwar_data().search_cost),
							.okCallback = whileAlive(*this, [this] {
								searchResult.reset();
								node("nodeContent").setVisible(false);
								moveCurtain("close_1", [this] { waitForSearchResult(0); });
								war().search_target();
							})});
}

// Shows the search for at least two seconds, and ends it after a timeout.
void CampWarUI::waitForSearchResult(double secondsWaited)
{
	constexpr double A_LOOK = 2, PATIENCE = 10;
	Node &curtain = node("nodeCurtain");
	if(!searchEffect.lock()) {
		const auto looking = std::make_shared<Node>();
		const auto effect = SceneEffect::create(LENS, {.removes = false});
		effect->setScale(3);
		looking->add(effect);
		auto &words = looking->addNew<Label>(text("campwar.searching"), TextStyle{.size = 36, .outline = 3});
		words.setY(-190);
		searchEffect = looking;
		curtain.add(looking, 1);
	}
	curtain.run(sequence(wait(A_LOOK), call([=, this] {
							 if(!searchResult && secondsWaited < PATIENCE)
								 return waitForSearchResult(secondsWaited + A_LOOK);
							 if(const auto effect = searchEffect.lock())
								 effect->remove();
							 if(!closing)
								 onSearchFinished(searchResult.value_or(-1));
						 })));
}

void CampWarUI::onSearchFinished(int result)
{
	constexpr int NOBODY_ANSWERED = -1, FAILED = 5;
	searchResult.reset();
	refresh();
	if(result == 0)
		turnToPage({CampWarPage::rob});
	moveCurtain(result == 0 ? "open_2" : "open_1", [=, this] {
		node("nodeContent").setVisible(true);
		if(result)
			showFailMsg(
				text("campwar.search_target_ret_" + std::to_string(result == NOBODY_ANSWERED ? FAILED : result)));
	});
}

void CampWarUI::askToRob() const
{
	constexpr float LINE = 26;
	const auto &target = war().get_campwar_data().target;
	if(!target)
		return;
	const auto what = std::make_shared<Node>();
	const std::string lines[] = {
		text("campwar.target_info_name", target->name), text("campwar.target_info_lv", target->level),
		text("campwar.target_info_power", target->power),
		text("campwar.target_info_assitor_num_" + std::to_string(std::min<size_t>(target->assistors.size(), HELPERS))),
		text("campwar.rob_confirm")};
	float y = LINE * 2;
	for(auto &line : lines) {
		auto &label = what->addNew<Label>(line, TextStyle{.size = 18});
		label.setColor(INK);
		label.setY(y);
		y -= LINE;
	}
	showAlert(AlertOKCancel{.nodeContent = what, .okCallback = [] {
								the<UpdateController>().check_sacred_weapon_skill_armature([] { war().do_rob(); });
							}});
}

// Once the curtain is open, it fades out, since it would cover the buttons at the sides.
void CampWarUI::moveCurtain(const std::string &movement, std::function<void()> onDone)
{
	constexpr float WIDE = 980, HIGH = 650; // size of both halves together
	constexpr double FADES = 0.2;
	Node &place = node("nodeCurtain");
	place.removeChildren();
	const Size window = the<Theatre>().visibleSize();
	place.setScale(std::max({1.f, window.width / WIDE, window.height / HIGH}));
	const auto moved = [&place, opens = movement.starts_with("open"), onDone = std::move(onDone)] {
		if(opens)
			for(Node *cloth : place.children())
				cloth->run(sequence(fadeOut(FADES), removeSelf()));
		onDone();
	};
	const auto curtain = std::make_shared<SceneEffect>(
		CURTAIN, SceneEffectOptions{.removes = false, .onEnded = whileAlive(*this, moved), .movement = movement});
	curtain->loadNow(); // otherwise the pages would be visible until it has loaded
	place.add(curtain);
}

void CampWarUI::closeWithCurtain()
{
	if(std::exchange(closing, true))
		return;
	node("nodeContent").setVisible(false);
	const CampWarPage *shown = currentPage();
	moveCurtain(shown && shown->kind == CampWarPage::rob ? "close_2" : "close_1", [this] { hideDlg(); });
}
