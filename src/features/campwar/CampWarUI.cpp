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
enum Effect {
	RAYS_EFFECT = 36,
	HINT_EFFECT = 203,
	COINS_EFFECT = 501,
	GOLD_EFFECT = 506,
	CURTAIN_EFFECT = 1701,
	HAMMER_EFFECT = 1702,
	MAGNIFYING_GLASS_EFFECT = 1703
};
constexpr int MAX_HELPERS = 2; // for each vein

// Movements of the curtain. It is painted for the night if it opens or closes over the page of a target.
constexpr const char *OPEN_DAY = "open_1", *CLOSE_DAY = "close_1", *OPEN_NIGHT = "open_2", *CLOSE_NIGHT = "close_2";

CampWarController &war()
{
	return the<CampWarController>();
}

void addEffect(Layout &form, const char *parent, int effect)
{
	form.node(parent).add(SceneEffect::create(effect, {.removes = false}));
}

// Adds two miners who face each other.
void addMiners(Layout &form)
{
	constexpr int MINER_RESOURCE = 42990203;
	const auto leftMiner = RoleGraph::create(MINER_RESOURCE);
	form.node("nodeWorker1").add(leftMiner);

	const auto rightMiner = RoleGraph::create(MINER_RESOURCE);
	rightMiner->turnLeft();
	form.node("nodeWorker2").add(rightMiner);
}

// Shows the helpers who defend a vein. Empty slots have a button to invite somebody. `nameText` is the key of a text
// that contains the name, or null for the name alone.
void showHelpers(Layout &form, const std::vector<DATA_CAMP_WAR_PLAYER_INFO> &helpers, const char *nameText)
{
	for(int slot = 1; slot <= MAX_HELPERS; slot++) {
		const std::string number = std::to_string(slot);
		const bool isFilled = slot <= std::ssize(helpers);
		form.node("nodePlate" + number).setVisible(isFilled);
		if(Node *inviteButton = form.find("btnInvite" + number))
			inviteButton->setVisible(!isFilled);
		if(!isFilled)
			continue;

		const auto &helper = helpers[slot - 1];
		const auto figure =
			RoleGraph::create(the<RoleTpltCfg>().getByCareerGender(helper.career, helper.gender).res_id);
		if(slot == MAX_HELPERS) // the one on the right
			figure->turnLeft();
		form.node("nodeAssistor" + number).add(figure);
		form.node<Label>("ttfAssistorName" + number).setText(nameText ? text(nameText, helper.name) : helper.name);
		form.node<Label>("ttfAssistorPower" + number).setText(text("campwar.power", helper.power));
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

// Returns the rewards that the player can collect on this page.
RewardItems getWaitingRewards(const CampWarPage &page)
{
	const auto &data = war().get_campwar_data();
	if(page.kind == CampWarPage::robReward)
		return RewardItems(data.rob_rewards);
	const auto vein = data.veins.find(page.resource);
	return vein == data.veins.end() ? RewardItems() : RewardItems(vein->second.info.exploit_rewards);
}
}

std::vector<int> CampWarUI::onPullData()
{
	war().query_info();
	return replyCommandNumbers<CampWarOverview>();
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
	Button::registerLongPressHandler(node("btnCommandCard"),
									 {.onHold = [this](bool isHeld) { setCardTipVisible(isHeld); }});
	subscribeToEvents();

	node("nodeContent").setVisible(false);
	const auto firstPage = war().get_pages().front().kind;
	moveCurtain(firstPage == CampWarPage::rob ? OPEN_NIGHT : OPEN_DAY,
				[this] { node("nodeContent").setVisible(true); });
}

// If the window is too narrow to show the command cards beside a page, they move above the page.
void CampWarUI::resizeStage()
{
	DialogUI::resizeStage();
	constexpr float WIDTH_WITH_CARDS = 1108, DISTANCE_FROM_TOP = 132;
	Node &cards = node("nodeCards");
	const Size window = the<Theatre>().visibleSize();
	const float scale = cards.parent()->scaleX();
	if(window.width < WIDTH_WITH_CARDS * scale)
		cards.setY(window.height / scale - DISTANCE_FROM_TOP);
}

void CampWarUI::subscribeToEvents()
{
	auto &events = the<Event>();
	keepSubscription(events.Register(ON_CAMPWAR_START_EXPLOIT, [this](int vein) {
		refresh();
		turnToPage({CampWarPage::exploit}, vein);
	}));
	keepSubscription(events.Register(ON_CAMPWAR_EXPLOIT_INFO_UPDATE, [this] { refresh(); }));
	keepSubscription(events.Register(ON_CAMPWAR_SEARCH_TARGET_CHANGE, [this] { refresh(); }));
	keepSubscription(events.Register(ON_CAMPWAR_COMMAND_CARD_NUM_CHANGE, [this] { showCommandCards(); }));
	keepSubscription(events.Register(ON_CAMPWAR_DEFENSE_LOG_UPDATE, [this] { onPageTurned(); }));

	keepSubscription(events.Register(ON_CAMPWAR_SEARCH_TARGET_RESULT, [this](int result) {
		searchResult = result;
		const bool hasTimedOut = node("nodeContent").visible(); // the search hides the pages while it waits
		if(result == 0 && hasTimedOut) {
			refresh();
			turnToPage({CampWarPage::rob});
		}
	}));

	keepSubscription(
		events.Register(ON_CAMPWAR_REWARD_TAKEN_SUCCESS, [this](const RewardItems &rewards, const CampWarPage &page) {
			onRewardsTaken(rewards, page);
		}));
}

void CampWarUI::refresh()
{
	pages->set_data(war().get_pages());
	pages->refresh();
	if(opensRobPage) {
		opensRobPage = false;
		turnToPage({CampWarPage::rob, CampWarPage::robReward});
	}
	onPageTurned();
	showCommandCards();
}

void CampWarUI::turnToPage(std::initializer_list<CampWarPage::Kind> kinds, int resource)
{
	const auto allPages = pages->get_data();
	for(int number = 1; number <= std::ssize(allPages); number++) {
		const CampWarPage &page = allPages[number - 1];
		const bool isWantedKind = std::ranges::find(kinds, page.kind) != kinds.end();
		const bool isWantedVein = !resource || page.resource == resource;
		if(isWantedKind && isWantedVein)
			pages->set_page(number);
	}
}

const CampWarPage *CampWarUI::currentPage() const
{
	const auto allPages = pages->get_data();
	const int number = pages->get_cur_page();
	return number >= 1 && number <= std::ssize(allPages) ? &allPages[number - 1] : nullptr;
}

bool CampWarUI::isNight() const
{
	const CampWarPage *page = currentPage();
	return page && page->kind == CampWarPage::rob;
}

void CampWarUI::onPageTurned()
{
	showPageControls();
	for(const char *dayNode : {"sprDay", "nodeRed"})
		node(dayNode).setVisible(!isNight());
	for(const char *nightNode : {"sprNight", "nodeBlue"})
		node(nightNode).setVisible(isNight());

	const CampWarPage *page = currentPage();
	const bool hasLogButton = page && (page->kind == CampWarPage::main || page->kind == CampWarPage::exploit);
	node("nodeLog").setVisible(hasLogButton);
	Node &unreadBadge = node("nodeUnread");
	unreadBadge.removeChildren();
	if(war().has_unread_report()) {
		unreadBadge.addNew<Sprite>("common_badge.png");
		unreadBadge.addNew<Label>(std::to_string(war().get_unread_report_num()), TextStyle{.size = 13});
	}
}

// Shows the buttons that turn pages, and a dot for each page.
void CampWarUI::showPageControls()
{
	constexpr int MAX_DOTS = 3;
	constexpr float DOT_DISTANCE = 28;
	const int currentNumber = pages->get_cur_page(), pageCount = pages->get_total_page();
	node("nodeTurn").setVisible(pageCount > 1);
	node("btnPrev").setVisible(currentNumber > 1);
	node("btnNext").setVisible(currentNumber < pageCount);

	const int dotCount = std::min(pageCount, MAX_DOTS);
	Node &dots = node("nodeDots");
	dots.removeChildren();
	for(int number = 1; number <= dotCount; number++) {
		auto &dot = dots.addNew<Sprite>(number == currentNumber ? "campwar_dot_on.png" : "campwar_dot_off.png");
		dot.setX((number - (dotCount + 1) / 2.f) * DOT_DISTANCE);
	}
}

void CampWarUI::showCommandCards()
{
	constexpr float CARD_DISTANCE = 13.6f;
	const int maxCards = CampWarController::MAX_COMMAND_CARD_NUM;
	const int ownCards = war().get_campwar_data().command_card_num;
	node<Label>("ttfCommandCard").setText(std::to_string(ownCards) + "/" + std::to_string(maxCards));

	Node &cardRow = node("nodeOrders");
	cardRow.removeChildren();
	for(int i = 0; i < maxCards; i++) {
		auto &card = cardRow.addNew<Sprite>(i < ownCards ? "campwar_order_on.png" : "campwar_order_off.png");
		card.setPosition(i * CARD_DISTANCE, i % 2 * 5); // every other card is a little higher
	}
}

void CampWarUI::setCardTipVisible(bool visible)
{
	if(!visible)
		return the<TipsManager>().hideTips();

	constexpr Size SIZE{300, 84};
	constexpr Vec2 CENTRE{SIZE.width / 2, SIZE.height / 2};
	constexpr float HALF_LINE = 14;
	const CampWarData &data = war().get_campwar_data();
	const auto tip = std::make_shared<Node>();
	tip->setSize(SIZE);
	tip->addNew<Panel>("common_tipskuang.png", SIZE).setPosition(CENTRE.x, CENTRE.y);

	auto &nextCardTime = tip->addNew<Label>("", TextStyle{.size = 16});
	nextCardTime.setPosition(CENTRE.x, CENTRE.y + HALF_LINE);
	countDown(nextCardTime, data.nextCard,
			  [](double seconds) { return text("campwar.command_card_recover_tips_1", format_time(seconds)); });

	auto &purchases = tip->addNew<Label>(text("campwar.command_card_recover_tips_2", data.command_card_buy_times),
										 TextStyle{.size = 16});
	purchases.setPosition(CENTRE.x, CENTRE.y - HALF_LINE);
	the<TipsManager>().showTips(TipsType::eCustom, tip, node("btnCommandCard"));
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
	addEffect(form, "nodeExploitEffect", HAMMER_EFFECT);
	addEffect(form, "nodeSearchEffect", MAGNIFYING_GLASS_EFFECT);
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
	addEffect(form, "nodeTool", HAMMER_EFFECT);
	onClick(form, "menuItemInvite", [=] { CampWarInviteUI::showDlg(resource); });

	const auto &veins = war().get_campwar_data().veins;
	const auto entry = veins.find(resource);
	if(entry == veins.end())
		return showHelpers(form, {}, nullptr);
	const Vein &vein = entry->second;
	showHelpers(form, vein.info.assistors, nullptr);

	const CampWarResourceRow *row = the<CampWarCfg>().get(resource);
	if(!row)
		return;
	const int coinsPerHour = sumRewardsOfType(rewardsStrToRewardItems(row->basic_rewards), RewardType::eCoin);
	form.node<Label>("ttfBasicRewards").setText(text("campwar.exploit_basic_rewards", coinsPerHour));
	countDown(form.node<Label>("ttfExploitLeftTime"), vein.miningTimeLeft, format_time);

	const double miningSeconds = row->required_time - vein.miningTimeLeft.seconds();
	const int minedCoins = sumRewardsOfType(calculateYield(*row, miningSeconds), RewardType::eCoin);
	form.node<Label>("ttfExploitRewards").setText(std::to_string(minedCoins));
}

void CampWarUI::renderTargetPage(Layout &form)
{
	const auto &target = war().get_campwar_data().target;
	if(!target)
		return;
	showResource(form, target->resource_id);
	showHelpers(form, target->assistors, "campwar.assistor_prefix");
	addEffect(form, "nodeMark", HINT_EFFECT);
	form.node<Label>("ttfOwner").setText(text("campwar.resource_owner", target->name));
	const int coins = sumRewardsOfType(target->target_rewards, RewardType::eCoin);
	form.node<Label>("ttfTargetRewards").setText(std::to_string(coins));

	for(const char *label : {"ttfAttackCaption", "ttfAttackLeftTime"})
		form.node(label).setVisible(!target->hasNoTimeLimit());
	if(!target->hasNoTimeLimit())
		countDown(form.node<Label>("ttfAttackLeftTime"), target->attackTimeLeft, format_time);

	initSearchButton(form);
	onClick(form, "menuItemRob", [this] { askToRob(); });
}

void CampWarUI::renderRewardPage(Layout &form, const CampWarPage &page)
{
	addEffect(form, "nodeRays", RAYS_EFFECT);
	addEffect(form, "nodeHint", HINT_EFFECT);

	// These effects play when the rewards are collected.
	const SceneEffectOptions hidden{.removes = false, .startsHidden = true};
	form.node("nodeCoinEffect").add(SceneEffect::create(COINS_EFFECT, hidden));
	form.node("nodeGoldEffect").add(SceneEffect::create(GOLD_EFFECT, hidden));
	const bool hasGold = sumRewardsOfType(getWaitingRewards(page), RewardType::eGold) > 0;
	form.node("nodeGoldEffect").setVisible(hasGold);

	onClick(form, "menuItemTakeRewards", [page] {
		if(page.kind == CampWarPage::robReward)
			war().take_rob_rewards();
		else
			war().take_exploit_rewards(page.resource);
	});
}

// The collected coins and gold fly up with their amounts. Then the page disappears.
void CampWarUI::onRewardsTaken(const RewardItems &rewards, const CampWarPage &rewardPage)
{
	constexpr double EFFECT_SECONDS = 1.6;
	const CampWarPage *shownPage = currentPage();
	const bool isShown = shownPage && *shownPage == rewardPage;
	ListItem *cell = isShown ? pages->get_item(pages->get_cur_page()) : nullptr;
	if(!cell)
		return refresh();

	for(const char *name : {"btnTake", "nodeHint"})
		cell->layout().node(name).setVisible(false);
	const auto playEffect = [&](const char *parent, const char *movement, int rewardType) {
		for(Node *child : cell->layout().node(parent).children()) {
			auto &effect = dynamic_cast<SceneEffect &>(*child);
			Armature *figure = effect.getArmature();
			const int sum = sumRewardsOfType(rewards, rewardType);
			if(!figure || !sum)
				continue;
			figure->attachNode("mun_txt", createCentredDigitImages("common_zhandouli", sum));
			effect.setVisible(true);
			figure->play(movement);
		}
	};
	playEffect("nodeCoinEffect", "effect1", RewardType::eCoin);
	playEffect("nodeGoldEffect", "effect2", RewardType::eGold);
	node("nodeContent").run(sequence(wait(EFFECT_SECONDS), call([this] { refresh(); })));
}

// ---------------------------------------------------------------- searching and robbing

void CampWarUI::askToSearch()
{
	if(!war().get_campwar_data().rob_rewards.empty())
		return showFailMsg(text("campwar.search_target_ret_3"));

	const auto search = [this] {
		searchResult.reset();
		node("nodeContent").setVisible(false);
		moveCurtain(CLOSE_DAY, [this] { waitForSearchResult(0); });
		war().search_target();
	};
	showAlert(AlertOKCancel{.content = text("campwar.search_target_confirm", war().get_campwar_data().search_cost),
							.okCallback = whileAlive(*this, search)});
}

// Shows the search for at least two seconds, and ends it after a timeout.
void CampWarUI::waitForSearchResult(double secondsWaited)
{
	constexpr double CHECK_INTERVAL = 2, TIMEOUT = 10; // seconds
	constexpr int SEARCH_FAILED = 5;
	if(!searchEffect.lock())
		addSearchEffect();

	const auto checkResult = [=, this] {
		if(!searchResult && secondsWaited < TIMEOUT)
			return waitForSearchResult(secondsWaited + CHECK_INTERVAL);
		if(const auto effect = searchEffect.lock())
			effect->remove();
		if(!closing)
			onSearchFinished(searchResult.value_or(SEARCH_FAILED));
	};
	node("nodeCurtain").run(sequence(wait(CHECK_INTERVAL), call(checkResult)));
}

void CampWarUI::addSearchEffect()
{
	const auto parent = std::make_shared<Node>();
	const auto magnifyingGlass = SceneEffect::create(MAGNIFYING_GLASS_EFFECT, {.removes = false});
	magnifyingGlass->setScale(3);
	parent->add(magnifyingGlass);
	auto &label = parent->addNew<Label>(text("campwar.searching"), TextStyle{.size = 36, .outline = 3});
	label.setY(-190);
	searchEffect = parent;
	node("nodeCurtain").add(parent, 1);
}

void CampWarUI::onSearchFinished(int result)
{
	const bool isFound = result == 0;
	searchResult.reset();
	refresh();
	if(isFound)
		turnToPage({CampWarPage::rob});
	moveCurtain(isFound ? OPEN_NIGHT : OPEN_DAY, [=, this] {
		node("nodeContent").setVisible(true);
		if(!isFound)
			showFailMsg(text("campwar.search_target_ret_" + std::to_string(result)));
	});
}

void CampWarUI::askToRob() const
{
	constexpr float LINE_HEIGHT = 26;
	const auto &target = war().get_campwar_data().target;
	if(!target)
		return;

	const size_t helpers = std::min<size_t>(target->assistors.size(), MAX_HELPERS);
	const std::string lines[] = {
		text("campwar.target_info_name", target->name), text("campwar.target_info_lv", target->level),
		text("campwar.target_info_power", target->power),
		text("campwar.target_info_assitor_num_" + std::to_string(helpers)), text("campwar.rob_confirm")};
	const auto content = std::make_shared<Node>();
	float y = LINE_HEIGHT * 2;
	for(auto &line : lines) {
		auto &label = content->addNew<Label>(line, TextStyle{.size = 18});
		label.setColor(INK);
		label.setY(y);
		y -= LINE_HEIGHT;
	}

	const auto rob = [] { the<UpdateController>().check_sacred_weapon_skill_armature([] { war().do_rob(); }); };
	showAlert(AlertOKCancel{.nodeContent = content, .okCallback = rob});
}

// Once the curtain is open, it fades out, since it would cover the buttons at the sides.
void CampWarUI::moveCurtain(const std::string &movement, std::function<void()> onDone)
{
	constexpr Size CURTAIN_SIZE{980, 650}; // both halves together
	constexpr double FADE_SECONDS = 0.2;
	Node &parent = node("nodeCurtain");
	parent.removeChildren();
	const Size window = the<Theatre>().visibleSize();
	parent.setScale(std::max({1.f, window.width / CURTAIN_SIZE.width, window.height / CURTAIN_SIZE.height}));

	const bool opens = movement == OPEN_DAY || movement == OPEN_NIGHT;
	const auto onMoved = [&parent, opens, onDone = std::move(onDone)] {
		if(opens) {
			for(Node *child : parent.children())
				child->run(sequence(fadeOut(FADE_SECONDS), removeSelf()));
		}
		onDone();
	};
	const auto curtain = std::make_shared<SceneEffect>(
		CURTAIN_EFFECT,
		SceneEffectOptions{.removes = false, .onEnded = whileAlive(*this, onMoved), .movement = movement});
	curtain->loadNow(); // otherwise the pages would be visible until it has loaded
	parent.add(curtain);
}

void CampWarUI::closeWithCurtain()
{
	if(closing)
		return;
	closing = true;
	node("nodeContent").setVisible(false);
	moveCurtain(isNight() ? CLOSE_NIGHT : CLOSE_DAY, [this] { hideDlg(); });
}
