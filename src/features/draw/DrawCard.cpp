#include "features/draw/DrawCard.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "features/pack/PackController.h"
#include "ui/Formats.h"
#include "ui/NodeTools.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/CountDown.h"

struct DrawCard::NodeNames {
	const char *layout;
	const char *onShow, *onHide;
	const char *btnOnce, *onOnce;
	const char *btnTen, *onTen;
};

namespace {
DrawKind getTenDraw(DrawKind pool)
{
	return DrawKind(int(pool) + 1); // DrawKind lists the draw of ten after the pool's single draw
}

std::string getTimeToFreeText(double seconds)
{
	const auto time = seconds_to_HMS(seconds);
	return text("draw.time_remain", time.hours, time.minutes, int(time.seconds));
}
}

std::string discountText(int pricePercent)
{
	// The text names the price in tenths of the full price.
	return text("draw.discount", numberToText(pricePercent / 10.0));
}

int countTenDrawTickets()
{
	return the<PackController>().get_good_num_by_base_good_id(DRAW_BREEZE10_GOODS_ID);
}

// clang-format off
const DrawCard::NodeNames &DrawCard::getNodeNames(DrawKind pool)
{
	static constexpr NodeNames
		BREEZE{"ui/mail/drawBreezeNode", "onShowBreeze", "onHideBreeze", "btnDrawBreezeOnce", "onBreezeOnce", "btnDrawBreezeTen", "onBreezeTen"},
		GOLDEN{"ui/mail/drawGoldenNode", "onShowGolden", "onHideGolden", "btnGoldenOnce", "onGoldenOnce", "btnGoldenTen", "onGoldenTen"},
		SECOND{"ui/mail/drawGoldenNode2", "onShowGolden", "onHideGolden", "btnGoldenOnce", "onGoldenOnce", "btnGoldenTen", "onGoldenTen"};
	switch(pool) {
	case DrawKind::breeze: return BREEZE;
	case DrawKind::golden: return GOLDEN;
	default: return SECOND;
	}
}
// clang-format on

DrawCard::DrawCard(Node &parent, DrawKind pool) : pool(pool), names(getNodeNames(pool))
{
	card = Layout::load(names.layout,
						{{names.onShow, withClickSound([this] { slideButtons(true); })},
						 {names.onHide, withClickSound([this] { slideButtons(false); })},
						 {names.onOnce, withClickSound([this] { requestDraw(this->pool); })},
						 {names.onTen, withClickSound([this] { requestDraw(getTenDraw(this->pool)); })}},
						parent.size());
	parent.add(card->root());
}

MenuItem &DrawCard::getDrawButton(DrawKind kind) const
{
	return card->node<MenuItem>(kind == pool ? names.btnOnce : names.btnTen);
}

void DrawCard::enableDraws()
{
	getDrawButton(pool).setEnabled(true);
	getDrawButton(getTenDraw(pool)).setEnabled(true);
}

void DrawCard::setDrawEnabled(DrawKind kind, bool isEnabled)
{
	if(kind == pool || kind == getTenDraw(pool))
		getDrawButton(kind).setEnabled(isEnabled);
}

void DrawCard::slideButtons(bool isUp)
{
	constexpr double SLIDE_SECONDS = 0.5;
	if(areButtonsUp == isUp)
		return;
	areButtonsUp = isUp;
	ignoreDoubleTap(*card->root()); // one of the draw buttons slides under the finger

	Node &faces = card->node("nodeFaces"), &offers = card->node("nodeOffers");
	const float height = faces.parent()->size().height;
	const Vec2 destination{faces.position().x, isUp ? height : 0};
	offers.setVisible(true);
	faces.stopActions();
	faces.run(sequence(ease(Ease::out, moveTo(SLIDE_SECONDS, destination), 3),
					   call([this, &offers] { offers.setVisible(areButtonsUp); })));
}

void DrawCard::requestDraw(DrawKind kind)
{
	getDrawButton(kind).setEnabled(false);
	the<DrawController>().draw(kind);
}

bool DrawCard::isSingleDrawFree() const
{
	const auto &draws = the<DrawController>();
	const bool isLimitReached = pool == DrawKind::breeze && draws.getDrawInfo().remain_free_draw_breeze_limit <= 0;
	return !isLimitReached && draws.getTimeToFreeDraw(pool).seconds() == 0;
}

void DrawCard::refresh()
{
	if(pool == DrawKind::breeze)
		refreshBreezePool();
	else
		refreshGoldenPool();
}

void DrawCard::refreshBreezePool()
{
	const auto &info = the<DrawController>().getDrawInfo();
	const int freeDrawsToday = info.remain_free_draw_breeze_limit;
	const int tickets = countTenDrawTickets();
	const bool isFree = isSingleDrawFree();

	// Below the chest: the free draws that are left today, and the time until the next one.
	card->node("nodeBreezeFree").setVisible(freeDrawsToday > 0);
	card->node("nodeBreezeNotFree").setVisible(freeDrawsToday <= 0);
	// Beside the draw buttons, visible after they have slid up: whether a draw is free now, or its price.
	card->node("nodeBreezeFreeAfter").setVisible(isFree);
	card->node("nodeBreezeNotFreeAfter").setVisible(!isFree);

	card->node("sprNotice").setVisible(isFree || tickets > 0);
	card->node("sprZhekou").setVisible(false);
	card->node<Label>("ttfBreezeLimit").setText(text("draw.limit_remain", freeDrawsToday));
	showTimeToFreeDraw("ttfBreezeTime", isFree, [] { the<DrawController>().requestDrawInfo(); });

	for(const char *label : {"ttfBreezeCost", "ttfBreezeCostAfter"})
		card->node<Label>(label).setText(std::to_string(info.draw_breeze_need));
	card->node<Label>("ttfBreezeTenCost").setText(std::to_string(info.draw_breeze10_need));
	card->node<Label>("ttfBreezeDrawGoodsNum2").setText(std::to_string(tickets));
}

void DrawCard::refreshGoldenPool()
{
	const auto &info = the<DrawController>().getDrawInfo();
	const bool isFree = isSingleDrawFree();
	showTimeToFreeDraw("ttfCD1", isFree, [] { the<DrawController>().requestDrawInfo(); });
	showTimeToFreeDraw("ttfCD2", isFree);
	card->node("sprNotice").setVisible(isFree);
	card->node("sprZhekou").setVisible(info.discount < FULL_PRICE);
	card->node<Label>("ttfZhekou").setText(discountText(info.discount));
	showEventPointsAndFreeDraws();
	for(const char *label : {"ttfGoldenCost", "ttfGoldenCostAfter"})
		card->node<Label>(label).setText(std::to_string(info.draw_golden_need));
	card->node<Label>("ttfGoldenTenCost").setText(std::to_string(info.draw_golden10_need));
}

void DrawCard::showTimeToFreeDraw(const char *label, bool isFree, std::function<void()> onFree)
{
	auto &timeLabel = card->node<Label>(label);
	timeLabel.setColor(the<LayoutStyles>().color(isFree ? "jadeLit" : "glow"));
	if(isFree) {
		timeLabel.setText(text("draw.free_now"));
		return;
	}

	// If no time is left, because only the daily limit prevents a free draw, countDown doesn't call `onFree`.
	countDown(timeLabel, the<DrawController>().getTimeToFreeDraw(pool), getTimeToFreeText, std::move(onFree));
}

// Shows the texts of two events that may run at the same time: one gives points, the other free draws.
void DrawCard::showEventPointsAndFreeDraws()
{
	const auto &info = the<DrawController>().getDrawInfo();
	// Each flag is 1 while its event runs. With a higher number, the texts of both events are shown.
	const bool showsPoints = info.is_act10_active > 0 || info.is_act30_active > 1;
	const bool showsFreeDraws = info.is_act30_active > 0 || info.is_act10_active > 1;
	const int freeDraws = info.use_mount_point_draw_golden; // the event's free draws, despite the name of the field

	for(const char *side : {"1", "2"}) {
		auto &pointsLabel = card->node<Label>(std::string("ttfPoints") + side);
		auto &freeDrawsLabel = card->node<Label>(std::string("ttfFreeTimes") + side);
		pointsLabel.setVisible(showsPoints);
		pointsLabel.setText(text("draw.cur_points", info.remain_draw_point));
		freeDrawsLabel.setVisible(showsFreeDraws);
		freeDrawsLabel.setText(text("draw.free_times_tip", freeDraws));
	}

	// Both labels have the same place in the layout, so they make room for each other. They needn't move back when an
	// event ends.
	if(showsPoints && showsFreeDraws) {
		card->node("ttfFreeTimes1").setPosition(card->node("nodePosTimes").position());
		card->node("ttfPoints1").setPosition(card->node("nodePosPoints").position());
	}
}
