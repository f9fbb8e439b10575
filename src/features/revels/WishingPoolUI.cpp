#include "features/revels/WishingPoolUI.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Shapes.h"
#include "engine/Touch.h"
#include "features/activity/ActivityController.h"
#include "features/offers/SmallGift.h"
#include "features/pack/PackController.h"
#include "features/revels/WishLight.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/NodeTools.h"
#include "ui/SecondTap.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int LAMP = 91250001, TAKEN = 1;

const WishingPool &pool()
{
	return the<ActivityController>().latestReply<WishingPool>();
}

bool &buysLamps()
{
	return the<ActivityController>().buysWishingLamps;
}

std::vector<Markup> winsOf(const std::vector<DATA_WISHING_RECORD_ITEM> &records)
{
	std::vector<Markup> lines;
	for(auto &record : records) {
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
	the<GameSocket>().send(AskWishingPool{});
	return replyCommandNumbers<WishingPool>();
}

void WishingPoolUI::initUI()
{
	refreshOnReplies<WishesChanged, WishingToolsBought>();
	auto &socket = the<GameSocket>();
	keepSubscription(socket.subscribeTo<WishMade>([this](const WishMade &wish) { wishSuccess(wish); }));
	keepSubscription(socket.subscribeTo<WishesChanged>([this](const WishesChanged &fresh) {
		hold.unlockScreen();
		if(fresh.ret != 0)
			return;
		ignoreTapAfterReply(*dialog()); // a late second tap would pay again and replace the new treasures
		removeLight();
	}));
	keepSubscription(socket.subscribeTo<WishingToolsBought>([this](const WishingToolsBought &bought) {
		hold.unlockScreen();
		if(bought.ret == 0)
			node("nodeBuy").setVisible(false);
	}));
	node<Label>("labelActivityOpenTime").setText(formatPeriod(pool().start_time, pool().end_time));
	onButton("onBtnMakeAWish", [this] { makeWish(ONE); });
	onButton("onBtnMakeWishes", [this, taps = SecondTap()] {
		if(!taps.isSecondTap())
			makeWish(ALL);
	});
	onButton("onBtnRefresh", [this, taps = SecondTap()] {
		if(taps.isSecondTap())
			return;
		hold.lockScreenUntilReply();
		the<GameSocket>().send(ChangeWishes{buysLamps()});
	});
	onButton("onBtnAutoBuyState", [this] {
		buysLamps() = !buysLamps();
		updateAutoBuyBox();
	});
	updateAutoBuyBox();
	if(const GoodsRow *lamp = the<GoodsCfg>().get(LAMP); lamp && !lamp->other_data.empty())
		m_price = lamp->other_data.front();
	node<Label>("labelAutoBuy").setText(text("show_activity.wishing_poor_auto_buy", m_price));
	initPanels();
	animateWater();
}

void WishingPoolUI::refresh()
{
	if(lightTimer.isRunning())
		return; // moveLightTo() refreshes the screen at its end
	const auto &now = pool();
	shownTreasures = now.cur_wishing;
	const auto left = std::ranges::count_if(shownTreasures, [](auto &it) { return it.state != TAKEN; });
	node<Label>("labelToolsNum").setText(std::to_string(now.tools_num));
	node<Label>("labelMakeAWishConsume").setText(std::to_string(now.wishing_req));
	node<Label>("labelMakeWishesConsume").setText(std::to_string(now.wishing_req * left));
	node<Label>("labelRefreshConsume").setText(std::to_string(now.fresh_req));
	node<Label>("labelWishingRemainTimes").setText(std::to_string(now.wishing_remain_times));
	node<Label>("labelRefreshRemainTimes").setText(std::to_string(now.fresh_remain_times));
	for(int place = 1; place <= WishLight::PLACES && place <= std::ssize(shownTreasures); place++)
		showTreasure(place, shownTreasures[place - 1]);
	showPrizeRecords(node("nodeRecordList"), winsOf(now.wishing_record));
}

void WishingPoolUI::destroy(bool)
{
	lightTimer.stop();
	hold.unlockScreen();
}

void WishingPoolUI::showTreasure(int place, const DATA_WISHING_INFO &treasure)
{
	constexpr int RARE = 2000, SHADE = 150;
	Node &slot = node("nodeWishPoor").requireChild<Node>(place);
	const Size size = slot.size();
	slot.removeChildren();
	auto &icon = slot.addNew<Node>();
	icon.setPosition(size.width / 2, size.height / 2);
	for(Node *made : showGoodTips({treasure.goods_info}, icon))
		if(treasure.goods_index < RARE) {
			const GoodsRow *row = the<GoodsCfg>().get(adaptToPlayerCareer(treasure.goods_info).goods_id);
			addGlow(static_cast<Icon &>(*made->children().front()), row ? row->color : GoodQuality::GOLDEN);
		}
	if(treasure.state != TAKEN)
		return;
	slot.addNew<Fill>(size, Rgb{0, 0, 0}, SHADE);
	auto &stamp = slot.addNew<Sprite>("common_yilingqu.png");
	stamp.setScale(0.5f);
	stamp.setPosition(size.width - stamp.size().width / 4, size.height - stamp.size().height / 4);
}

// Rings spread in the water, and the lamps over it sway.
void WishingPoolUI::animateWater()
{
	constexpr double SPREADS = 4, SWAYS = 2.6;
	const auto rings = node("nodeRings").children();
	for(size_t i = 0; i < rings.size(); i++) {
		Node &ring = *rings[i];
		const auto begin = [&ring] {
			ring.setScale(0.2f);
			ring.setOpacity(200);
		};
		begin();
		ring.setOpacity(0);
		ring.run(sequence(wait(SPREADS * i / rings.size()),
						  forever(sequence(call(begin), parallel(scaleTo(SPREADS, 2.4f), fadeOut(SPREADS))))));
	}
	const auto swaying = node("nodeSky").children();
	for(size_t i = 0; i < swaying.size(); i++)
		startSwaying(*swaying[i], {6, 16}, SWAYS + 0.4 * i);
}

// ---------------------------------------------------------------- a wish

void WishingPoolUI::makeWish(Wish type)
{
	hold.lockScreenUntilReply();
	the<GameSocket>().send(MakeWish{type, buysLamps()});
	playRisingLamps(type);
	the<SoundManager>().playEffect("sound/ui/draw_lamp.mp3");
}

// Lets a single lamp rise from the middle, or one from each treasure that is left.
void WishingPoolUI::playRisingLamps(Wish type)
{
	constexpr double RISES = 2.4;
	const auto rise = [this](Vec2 from) {
		auto &lamp = node("nodeRising").addNew<Sprite>("revels_skylamp.png");
		lamp.setPosition(from);
		lamp.run(sequence(parallel(ease(Ease::in, moveBy(RISES, {0, 420})), ease(Ease::in, fadeOut(RISES), 4)),
						  removeSelf()));
	};
	if(type == ONE)
		return rise({});
	for(int i = 0; i < std::ssize(shownTreasures); i++)
		if(shownTreasures[i].state != TAKEN)
			rise(node("nodeWishPoor").requireChild<Node>(i + 1).position());
}

void WishingPoolUI::wishSuccess(const WishMade &won)
{
	hold.unlockScreen();
	if(won.ret != 0)
		return node("nodeRising").removeChildren(); // the wish was refused
	if(won.type != ONE || won.get_goods_index.size() != 1) {
		// The player may tap again before the new state is visible, although no treasure may be left.
		ignoreTapAfterReply(*dialog());
		removeLight();
		showWonTreasures(won.get_goods_index);
		return refresh();
	}
	int place = 1;
	for(size_t i = 0; i < shownTreasures.size(); i++)
		if(shownTreasures[i].goods_index == won.get_goods_index.front())
			place = i + 1;
	moveLightTo(place);
}

void WishingPoolUI::moveLightTo(int target)
{
	constexpr int MARKER = 1403;
	constexpr double REVEALS = 0.3;
	constexpr Size FRAME{100, 100};
	constexpr Vec2 CORNER{-26, -26}; // lower left, because the upper right corner has the stamp
	hold.lockScreenForAnimation();
	if(!light) {
		light = &node("nodeWishPoor").addNew<Node>();
		light->addNew<Panel>("common_xuanzhongkuang.png", FRAME);
		const auto marker = SceneEffect::create(MARKER, {.removes = false, .movement = "stand"});
		marker->setScale(0.45f, 0.5f);
		marker->setPosition(CORNER);
		light->add(marker);
	}
	const auto put = [this](int prizePlace) {
		light->setPosition(node("nodeWishPoor").requireChild<Node>(prizePlace).position());
		playTickSound(node("nodeRings"));
	};
	put(1);
	lightTimer = the<Timers>().every(0.01, [=, this, way = WishLight(target)](double seconds) mutable {
		const auto step = way.tick(seconds);
		if(step != WishLight::rests)
			put(way.getCurrentPlace());
		if(step != WishLight::stays)
			return;
		lightTimer.stop();
		light->run(sequence(wait(REVEALS), call([this, target] {
								hold.unlockScreen();
								if(target <= std::ssize(shownTreasures))
									showWonTreasures({shownTreasures[target - 1].goods_index});
								refresh();
							})));
	});
}

void WishingPoolUI::removeLight()
{
	lightTimer.stop();
	if(light)
		std::exchange(light, nullptr)->remove();
}

void WishingPoolUI::showWonTreasures(const std::vector<int> &goodsIndexes)
{
	RewardItems goods;
	for(const int index : goodsIndexes)
		if(const auto it = std::ranges::find(shownTreasures, index, &DATA_WISHING_INFO::goods_index);
		   it != shownTreasures.end())
			goods.push_back(it->goods_info);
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
		panel->addTouchListener({.began = [panel](const Touch &) { return panel->visibleInTree(); }});
		panel->setVisible(false);
	}
	node<Label>("labelRules").setText(text("about_wishing_pool_activity"));
	onButton("onBtnShowRules", [this] { node("nodeRules").setVisible(true); });
	onButton("onBtnCloseRules", [this] { node("nodeRules").setVisible(false); });
	onButton("onBtnShowBuyTools", [this] { openLampShop(); });
	onButton("onBtnCloseBuyTools", [this] { node("nodeBuy").setVisible(false); });
	onButton("onSubBuyToolsNum", [this] { setLampsToBuy(std::max(1, m_buyNum - 1)); });
	onButton("onAddBuyToolsNum", [this] {
		if(int64_t(m_buyNum + 1) * m_price <= the<RoleController>().get_gold())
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
	const GoodsRow *lamp = the<GoodsCfg>().get(LAMP);
	node<MenuItem>("btnAddTools").setEnabled(lamp && !lamp->other_data.empty());
	if(!lamp)
		return;
	Node &place = node("sprGoodsIconBg");
	const Size size = place.size();
	place.removeChildren();
	const auto icon = createGoodIcon(LAMP, {.size = {size.width - 2, size.height - 2}});
	icon->setPosition(size.width / 2, size.height / 2);
	place.add(icon);
	writeInQualityColor(node<Label>("labelGoodsName"), lamp->goods_name, lamp->color);
	node<Label>("labelOwnNum").setText(std::to_string(the<PackController>().get_good_num_by_base_good_id(LAMP)));
	node<Label>("labelDesc").setText(lamp->intro);
	setLampsToBuy(1);
}

void WishingPoolUI::setLampsToBuy(int count)
{
	m_buyNum = count;
	node<Label>("labelBuyToolsNum").setText(std::to_string(m_buyNum));
	node<Label>("labelTotalPrice").setText(std::to_string(int64_t(m_price) * m_buyNum));
	const auto lit = node("nodeLamps").children();
	for(int i = 0; i < std::ssize(lit); i++)
		lit[i]->setVisible(i < m_buyNum);
}
