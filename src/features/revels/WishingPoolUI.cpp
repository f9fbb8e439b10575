/*
 * Runs the wishing pool's screen, whose numbers and treasures come from RevelsController.
 * refresh() keeps its own copy of the treasures, because the controller takes over the new state
 * while the light still runs, and the prize must be looked up among the treasures that the player
 * sees. A single wish goes from makeWish() through wishSuccess() and moveLightTo() to
 * onLightArrived(), while other wishes show their prizes as soon as the reply comes. In both cases
 * the prizes must be shown before refresh() replaces the copy. Wishes, changes and purchases lock
 * the screen until the handler of their reply unlocks it.
 */
#include "features/revels/WishingPoolUI.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Shapes.h"
#include "features/activity/Prizes.h"
#include "features/offers/SmallGift.h"
#include "features/pack/PackController.h"
#include "features/revels/RevelsController.h"
#include "features/revels/WishLight.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int LAMP_GOODS_ID = 91250001;

const WishingPoolState &pool()
{
	return the<RevelsController>().getWishingPool();
}

// Returns a reference into the controller, so the choice made with the box outlasts this screen.
bool &buysLamps()
{
	return the<RevelsController>().buysWishingLamps;
}

bool isTaken(const DATA_WISHING_INFO &treasure)
{
	return treasure.state == 1;
}

std::vector<Markup> formatWishes(const std::vector<DATA_WISHING_RECORD_ITEM> &records)
{
	std::vector<Markup> lines;
	for(auto &record : records) {
		// Each record becomes one entry: a heading, then a line for each reward.
		Markup line = markup("show_activity.wishing_poor_get_rewards_prefix");
		for(auto &reward : record.rewards)
			line += LINE_BREAK + translateRewardItemToHtmlText(reward);
		lines.push_back(line);
	}
	return lines;
}
}

std::vector<int> WishingPoolUI::onPullData()
{
	the<GameSocket>().send(RequestWishingPoolState{});
	return replyCommandNumbers<WishingPoolState>();
}

void WishingPoolUI::initUI()
{
	subscribeToMessages();
	node<Label>("labelActivityOpenTime").setText(formatPeriod(pool().start_time, pool().end_time));
	setUpWishButtons();

	// The first number in other_data is used as the price of a lamp. It must be read before the
	// label below is written.
	const GoodsRow *lamp = the<GoodsCfg>().get(LAMP_GOODS_ID);
	if(lamp && !lamp->other_data.empty())
		m_price = lamp->other_data.front();
	node<Label>("labelAutoBuy").setText(text("show_activity.wishing_poor_auto_buy", m_price));
	initPanels();
	animateWater();
}

void WishingPoolUI::subscribeToMessages()
{
	refreshOnReplies<WishesChanged, WishingToolsBought>();
	auto &socket = the<GameSocket>();
	keepSubscription(socket.subscribeTo<WishMade>([this](const WishMade &wish) { wishSuccess(wish); }));
	keepSubscription(socket.subscribeTo<WishesChanged>([this](const WishesChanged &fresh) {
		hold.unlockScreen();
		if(fresh.ret != 0)
			return;
		ignoreImpatientTap(*dialog()); // a late second tap would pay again and replace the new treasures
		// The light still frames the last prize, a place that now holds a new treasure.
		removeLight();
	}));
	keepSubscription(socket.subscribeTo<WishingToolsBought>([this](const WishingToolsBought &bought) {
		hold.unlockScreen();
		if(bought.ret == 0)
			node("nodeBuy").setVisible(false);
	}));
}

void WishingPoolUI::setUpWishButtons()
{
	onButton("onBtnMakeAWish", [this] { makeWish(ONE); });
	onButton("onBtnMakeWishes", [this, taps = DoubleTapFilter()] {
		if(taps.acceptTap())
			makeWish(ALL);
	});
	onButton("onBtnRefresh", [this, taps = DoubleTapFilter()] {
		if(!taps.acceptTap())
			return;
		hold.lockScreenUntilReply();
		the<GameSocket>().send(ChangeWishes{buysLamps()});
	});
	onButton("onBtnAutoBuyState", [this] {
		buysLamps() = !buysLamps();
		updateAutoBuyBox();
	});
	updateAutoBuyBox();
}

void WishingPoolUI::refresh()
{
	// A refresh now would mark the prize as taken before the light gets there, and would replace
	// the copy in which onLightArrived() looks it up.
	if(lightTimer.isRunning())
		return; // moveLightTo() refreshes the screen at its end

	const WishingPoolState &state = pool();
	shownTreasures = state.cur_wishing;
	const int treasuresLeft = std::ranges::count_if(shownTreasures, std::not_fn(isTaken));
	const auto setNumber = [this](const char *name, int number) { node<Label>(name).setText(std::to_string(number)); };
	setNumber("labelToolsNum", state.tools_num);
	setNumber("labelMakeAWishConsume", state.wishing_req);
	// At 2 lamps a wish and 5 treasures left, the wish for all costs 10.
	setNumber("labelMakeWishesConsume", state.wishing_req * treasuresLeft);
	setNumber("labelRefreshConsume", state.fresh_req);
	setNumber("labelWishingRemainTimes", state.wishing_remain_times);
	setNumber("labelRefreshRemainTimes", state.fresh_remain_times);

	// Places count from 1, the list from 0. The second condition covers a list that is shorter
	// than the eight places, such as an empty one.
	for(int place = 1; place <= WishLight::PLACES && place <= std::ssize(shownTreasures); place++)
		showTreasure(place, shownTreasures[place - 1]);
	showPrizeRecords(node("nodeRecordList"), formatWishes(state.wishing_record));
}

void WishingPoolUI::destroy(bool)
{
	// The timer's callback uses this screen and its nodes, so it must not fire after closing.
	lightTimer.stop();
	hold.unlockScreen();
}

void WishingPoolUI::showTreasure(int place, const DATA_WISHING_INFO &treasure)
{
	constexpr int FIRST_INDEX_WITHOUT_GLOW = 2000;
	Node &slot = node("nodeWishPoor").requireChild<Node>(place);
	const Size size = slot.size();
	// Runs on each refresh, so the old icon, glow and stamp must go first.
	slot.removeChildren();

	auto &iconNode = slot.addNew<Node>();
	iconNode.setPosition(size.width / 2, size.height / 2);
	for(Node *rewardNode : showGoodTips({treasure.goods_info}, iconNode)) {
		if(treasure.goods_index >= FIRST_INDEX_WITHOUT_GLOW)
			continue;
		// The glow takes its colour from the goods as adapted to the player's career, or is golden
		// if they have no row in the table.
		const GoodsRow *goods = the<GoodsCfg>().get(adaptToPlayerCareer(treasure.goods_info).goods_id);
		addRewardGlow(*rewardNode, goods ? goods->color : GoodQuality::GOLDEN);
	}
	if(isTaken(treasure))
		addTakenStamp(slot);
}

void WishingPoolUI::addTakenStamp(Node &slot)
{
	constexpr int DARKNESS = 150;
	const Size size = slot.size();
	slot.addNew<Fill>(size, Rgb{0, 0, 0}, DARKNESS);
	auto &stamp = slot.addNew<Sprite>("common_yilingqu.png");
	stamp.setScale(0.5f);
	// The stamp is drawn at half size, so a quarter of its full width is half of the visible one:
	// a stamp 80 wide appears 40 wide, and its middle lies 20 from the edge. This fits it right
	// into the corner.
	stamp.setPosition(size.width - stamp.size().width / 4, size.height - stamp.size().height / 4);
}

// Rings spread in the water, and the lamps over it sway.
void WishingPoolUI::animateWater()
{
	constexpr double SWAY_SECONDS = 2.6, EXTRA_SECONDS_PER_LAMP = 0.4;
	animateRings();
	const auto lamps = node("nodeSky").children();
	// The first lamp takes 2.6 seconds each way and the third 3.4, so they don't sway in step.
	for(size_t i = 0; i < lamps.size(); i++)
		startSwaying(*lamps[i], {6, 16}, SWAY_SECONDS + EXTRA_SECONDS_PER_LAMP * i);
}

void WishingPoolUI::animateRings()
{
	constexpr double SPREAD_SECONDS = 4;
	constexpr float FIRST_SCALE = 0.2f, LAST_SCALE = 2.4f;
	const auto rings = node("nodeRings").children();
	for(size_t i = 0; i < rings.size(); i++) {
		Node &ring = *rings[i];
		// Each round must begin with this, because the previous one leaves the ring large and
		// invisible.
		const auto restart = [&ring] {
			ring.setScale(FIRST_SCALE);
			ring.setOpacity(200);
		};
		restart();
		ring.setOpacity(0); // invisible until its first turn

		// Spreads the starts evenly over one round: four rings begin after 0, 1, 2 and 3 seconds.
		const double delay = SPREAD_SECONDS * i / rings.size();
		auto spread = parallel(scaleTo(SPREAD_SECONDS, LAST_SCALE), fadeOut(SPREAD_SECONDS));
		ring.run(sequence(wait(delay), forever(sequence(call(restart), std::move(spread)))));
	}
}

// ---------------------------------------------------------------- a wish

void WishingPoolUI::makeWish(Wish type)
{
	hold.lockScreenUntilReply();
	the<GameSocket>().send(MakeWish{type, buysLamps()});
	// The lamps rise without waiting for the reply. If the wish is refused, wishSuccess() removes
	// them.
	playRisingLamps(type);
	the<SoundManager>().playEffect("sound/ui/draw_lamp.mp3");
}

// Lets a single lamp rise from the middle, or one from each treasure that is left.
void WishingPoolUI::playRisingLamps(Wish type)
{
	constexpr double RISE_SECONDS = 2.4;
	constexpr float RISE_HEIGHT = 420;
	const auto addRisingLamp = [this](Vec2 startPosition) {
		auto &lamp = node("nodeRising").addNew<Sprite>("revels_skylamp.png");
		lamp.setPosition(startPosition);
		lamp.run(sequence(
			parallel(ease(Ease::in, moveBy(RISE_SECONDS, {0, RISE_HEIGHT})), ease(Ease::in, fadeOut(RISE_SECONDS), 4)),
			removeSelf()));
	};

	if(type == ONE)
		return addRisingLamp({});
	for(int i = 0; i < std::ssize(shownTreasures); i++)
		if(!isTaken(shownTreasures[i]))
			addRisingLamp(node("nodeWishPoor").requireChild<Node>(i + 1).position());
}

void WishingPoolUI::wishSuccess(const WishMade &wish)
{
	hold.unlockScreen();
	if(wish.ret != 0)
		return node("nodeRising").removeChildren(); // the wish was refused

	// A wish of type ONE whose reply doesn't name exactly one prize also takes the path without
	// the light.
	const bool isSinglePrize = wish.type == ONE && wish.get_goods_index.size() == 1;
	if(!isSinglePrize) {
		// The player may tap again before the new state is visible, although no treasure may be left.
		ignoreImpatientTap(*dialog());
		// This also stops the light's timer, and refresh() does nothing while that runs.
		removeLight();
		showWonTreasures(wish.get_goods_index);
		return refresh();
	}

	// Stays at the first place if the prize isn't among the shown treasures.
	int prizePlace = 1;
	for(size_t i = 0; i < shownTreasures.size(); i++)
		if(shownTreasures[i].goods_index == wish.get_goods_index.front())
			prizePlace = i + 1;
	moveLightTo(prizePlace);
}

void WishingPoolUI::moveLightTo(int prizePlace)
{
	constexpr double TICK_SECONDS = 0.01, SECONDS_UNTIL_RESULT = 0.3;
	hold.lockScreenForAnimation();
	if(!light)
		createLight();
	// WishLight starts at place 1 too, so its first hop leads to the neighbouring place 2.
	setLightPlace(1);
	lightTimer = the<Timers>().every(TICK_SECONDS, [=, this, motion = WishLight(prizePlace)](double seconds) mutable {
		const auto step = motion.tick(seconds);
		// The final `stays` is a hop as well, so the light must be moved for it too. Moving it
		// just on hops also keeps the tick sound in time with them.
		if(step != WishLight::rests)
			setLightPlace(motion.getCurrentPlace());
		if(step != WishLight::stays)
			return;
		// Must happen before onLightArrived(), whose refresh() returns at once while the timer
		// runs.
		lightTimer.stop();
		light->run(sequence(wait(SECONDS_UNTIL_RESULT), call([=, this] { onLightArrived(prizePlace); })));
	});
}

void WishingPoolUI::createLight()
{
	constexpr int MARKER_EFFECT = 1403;
	constexpr Size FRAME_SIZE{100, 100};
	constexpr Vec2 LOWER_LEFT_CORNER{-26, -26}; // the upper right corner has the stamp
	// A child of the slots' parent, so that setLightPlace() can use a slot's position without
	// converting it.
	light = &node("nodeWishPoor").addNew<Node>();
	light->addNew<Panel>("common_xuanzhongkuang.png", FRAME_SIZE);
	const auto marker = SceneEffect::create(MARKER_EFFECT, {.removes = false, .movement = "stand"});
	marker->setScale(0.45f, 0.5f);
	marker->setPosition(LOWER_LEFT_CORNER);
	light->add(marker);
}

void WishingPoolUI::setLightPlace(int place)
{
	light->setPosition(node("nodeWishPoor").requireChild<Node>(place).position());
	// The node of the rings runs no actions itself, just its children do, so it can measure the
	// pause between clicks.
	playTickSound(node("nodeRings"));
}

void WishingPoolUI::onLightArrived(int prizePlace)
{
	hold.unlockScreen();
	// The place is 1 even if no treasures are shown, so it is checked before the access.
	if(prizePlace <= std::ssize(shownTreasures))
		showWonTreasures({shownTreasures[prizePlace - 1].goods_index});
	refresh();
}

void WishingPoolUI::removeLight()
{
	// The timer's callback uses `light`, so it is stopped first. Clearing the pointer makes the
	// next moveLightTo() create a new light.
	lightTimer.stop();
	if(light)
		std::exchange(light, nullptr)->remove();
}

void WishingPoolUI::showWonTreasures(const std::vector<int> &goodsIndexes)
{
	RewardItems goods;
	for(const int index : goodsIndexes) {
		// An index that isn't among the shown treasures is skipped.
		const auto treasure = std::ranges::find(shownTreasures, index, &DATA_WISHING_INFO::goods_index);
		if(treasure != shownTreasures.end())
			goods.push_back(treasure->goods_info);
	}
	the<SoundManager>().playEffect("sound/ui/lottery_suc.mp3");
	showRewardMsg(goods);
}

// ---------------------------------------------------------------- panels for buying lamps and for the rules

void WishingPoolUI::updateAutoBuyBox()
{
	node<Sprite>("sprAutoBuyState")
		.setFrame(buysLamps() ? "common_duoxuananniu_Selected.png" : "common_duoxuananniu_Normal.png");
}

void WishingPoolUI::initPanels()
{
	for(Node *panel : nodes({"nodeBuy", "nodeRules"})) {
		blockTouchesWhileVisible(*panel);
		panel->setVisible(false);
	}
	node<Label>("labelRules").setText(text("about_wishing_pool_activity"));
	onButton("onBtnShowRules", [this] { node("nodeRules").setVisible(true); });
	onButton("onBtnCloseRules", [this] { node("nodeRules").setVisible(false); });

	onButton("onBtnShowBuyTools", [this] { openLampShop(); });
	onButton("onBtnCloseBuyTools", [this] { node("nodeBuy").setVisible(false); });
	onButton("onSubBuyToolsNum", [this] { setLampsToBuy(std::max(1, m_buyNum - 1)); });
	onButton("onAddBuyToolsNum", [this] {
		// With 250 gold and a price of 100, a count of 2 can't become 3, because 300 is too much.
		// The product is computed in 64 bits, so a large count can't overflow it.
		const int64_t newPrice = int64_t(m_buyNum + 1) * m_price;
		if(newPrice <= the<RoleController>().get_gold())
			setLampsToBuy(m_buyNum + 1);
	});
	onButton("onBtnAddTools", [this] {
		hold.lockScreenUntilReply();
		the<GameSocket>().send(BuyWishingTools{m_buyNum});
	});
}

void WishingPoolUI::openLampShop()
{
	node("nodeBuy").setVisible(true);
	const GoodsRow *lamp = the<GoodsCfg>().get(LAMP_GOODS_ID);
	// Without a price in the table the button is disabled, although the panel still opens.
	node<MenuItem>("btnAddTools").setEnabled(lamp && !lamp->other_data.empty());
	if(!lamp)
		return;

	Node &place = node("sprGoodsIconBg");
	const Size size = place.size();
	// The panel can be opened repeatedly, so the previous icon must go first.
	place.removeChildren();
	const auto icon = createGoodIcon(LAMP_GOODS_ID, {.size = {size.width - 2, size.height - 2}});
	icon->setPosition(size.width / 2, size.height / 2);
	place.add(icon);

	const int ownedLamps = the<PackController>().get_good_num_by_base_good_id(LAMP_GOODS_ID);
	writeInQualityColor(node<Label>("labelGoodsName"), lamp->goods_name, lamp->color);
	node<Label>("labelOwnNum").setText(std::to_string(ownedLamps));
	node<Label>("labelDesc").setText(lamp->intro);
	setLampsToBuy(1);
}

void WishingPoolUI::setLampsToBuy(int count)
{
	m_buyNum = count;
	node<Label>("labelBuyToolsNum").setText(std::to_string(m_buyNum));
	node<Label>("labelTotalPrice").setText(std::to_string(int64_t(m_price) * m_buyNum));
	const auto lamps = node("nodeLamps").children();
	// Shows as many lamps as are to be bought. A count above the number of pictures shows them
	// all.
	for(int i = 0; i < std::ssize(lamps); i++)
		lamps[i]->setVisible(i < m_buyNum);
}
