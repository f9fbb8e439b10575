/*
 * Shows the terms of a merchant's investment and a picture of his journey, and passes the player's
 * decision to the controller. showDlg checks the visitor first, and the screen then works on its
 * own copies of the terms and the visitor. The table row for the merchant's quality gives the
 * amounts and the number of payments, while the terms give the progress. Whether the player has
 * invested decides which buttons are visible and what closing the screen does.
 */
#include "features/camp/CampInvestUI.h"
#include "battle/show/RoleGraph.h"
#include "config/tables/CampCfg.h"
#include "core/Format.h"
#include "core/Log.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "features/camp/CampController.h"
#include "ui/Formats.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/Palette.h"
#include <cmath>

namespace {
constexpr int MERCHANT_FIGURE = 42020102, CART_FIGURE = 42000764;
// Points of the road in the picture.
constexpr Vec2 ROAD[] = {{30, 30}, {169, 56}, {310, 30}, {465, 58}, {591, 40}, {658, 62}};

// `travelledShare` is 0 at the start of the road and 1 at its end.
Vec2 pointOnRoad(float travelledShare)
{
	// The x values of ROAD must rise, because the section is found by x and the division needs a
	// width above zero. A share of 0.5 gives x = 344, which lies in the section from 310 to 465;
	// 34/155 of its rise of 28 gives y of about 36. The limit LAST - 1 keeps a share of 1 in the
	// last section.
	constexpr int LAST = std::size(ROAD) - 1;
	const float x = ROAD[0].x + travelledShare * (ROAD[LAST].x - ROAD[0].x);
	int section = 0;
	while(section < LAST - 1 && ROAD[section + 1].x < x)
		section++;
	const Vec2 start = ROAD[section], way = ROAD[section + 1] - start;
	return start + way * ((x - start.x) / way.x);
}

bool isTravelling(const BarracksInvestment &terms)
{
	return terms.has_invest == 1 && terms.remain_time > 0;
}

// The merchant has passed an inn for each due payment, and is on the way to the next one.
float getTravelledShare(const BarracksInvestment &terms, const CampInvestmentRow &row, int duePayments)
{
	if(!terms.has_invest)
		return 0;
	if(!isTravelling(terms))
		return 1;
	// With 4 payments, 1 of them due, and 900 of 3600 seconds left, the merchant has done 0.75 of
	// the way to the next inn, and the result is (1 + 0.75) / 4 = 0.4375. The clamp keeps him
	// between two inns even if the remaining time is longer than the duration.
	const float shareToNextInn = row.income_duration > 0 ? 1 - float(terms.remain_time) / row.income_duration : 0;
	return (duePayments + std::clamp(shareToNextInn, 0.f, 1.f)) / row.income_times;
}
}

void CampInvestUI::showDlg(const BarracksInvestment &terms)
{
	// The visitor may be gone by the time the terms arrive, and the screen can't be built without
	// his record.
	const DATA_CAMP_VISITOR *merchant = camp().get_visitor_by_id(terms.visitor_id);
	if(!merchant || merchant->type != VisitorType::VISITOR_TYPE_MERCHANT)
		return ccerr("[Camp]: visitor %d is no merchant", terms.visitor_id);
	Screen::showDlg(terms, *merchant);
}

void CampInvestUI::initUI()
{
	if(const CampInvestmentRow *row = the<CampCfg>().get_base_investment_by_color(merchant.color)) {
		showTerms(*row);
		showMerchantJourney(*row);
	} else
		ccerr("[Camp]:Can't find baseInvestment for color %d", merchant.color);

	const bool hasInvested = terms.has_invest == 1;
	node("menuInvest").setVisible(!hasInvested);
	node("btnNextTime").setVisible(!hasInvested);
	node("menuGetInvestment").setVisible(hasInvested);
	auto &timeLabel = node<Label>("ttfIncomeLeftTime");
	timeLabel.setText(hasInvested ? format_time(terms.remain_time) : "0");
	if(hasInvested)
		countDown(timeLabel, TimeLeft(terms.remain_time), format_time);

	// Both ways to close go through the same method, so neither leaves an uninvested merchant
	// waiting.
	onButton("menuItemClose", [this] { declineUnlessInvested(); });
	onButton("onClose", [this] { declineUnlessInvested(); });
	onButton("menuItemInvest", [this] {
		camp().invest(merchant.id);
		hideDlg();
	});
	onButton("menuItemGetInvestment", [this] {
		camp().get_investment_income(merchant.id);
		hideDlg();
	});
}

void CampInvestUI::showTerms(const CampInvestmentRow &row)
{
	const int totalIncome = row.final_income * row.income_times;
	double rate = 0;
	// An income of 300 paid 5 times for 800 invested gives 187.5, rounded to 188, and so a rate of
	// 1.88. The factor 100.0 also keeps the division from being done in whole numbers.
	if(row.investment)
		rate = std::round(100.0 * totalIncome / row.investment) / 100; // with at most two decimal places

	const auto setLabel = [this](const char *name, const std::string &text) { node<Label>(name).setText(text); };
	setLabel("ttfInvestment", std::to_string(row.investment));
	setLabel("ttfIncomeTimes", std::to_string(row.income_times) + "次");
	setLabel("ttfIncomeDuration", format_time(row.income_duration));
	setLabel("ttfRate", numberToText(rate) + "倍");
	setLabel("ttfTotalIncome", std::to_string(totalIncome));
	setLabel("ttfIncome", std::to_string(row.final_income));
	setLabel("ttfDueIncome", std::to_string(terms.due_income));
	if(const auto *visitor = the<CampCfg>().get_base_visitor_by_type_and_color(merchant.type, merchant.color)) {
		setLabel("ttfName", visitor->name);
		node<Label>("ttfName").setColor(colorOnDarkBackground(getRGBColorByQuality(merchant.color)));
	}
}

// Lights an inn for each payment that the player can collect, and shows the merchant on the way to the next inn.
void CampInvestUI::showMerchantJourney(const CampInvestmentRow &row)
{
	constexpr float FIGURE_SCALE = 0.46f, BELOW_INNS = 24, CART_TO_MERCHANT = 64;
	// Limits for the cart, so that both figures stand on the road.
	constexpr float FIRST_CART_SHARE = 0.04f, LAST_CART_SHARE = 0.86f;

	Node &road = node("nodeRoad");
	// Whole payments only: 700 due at 300 each lights two inns.
	const int duePayments = row.final_income > 0 ? terms.due_income / row.final_income : 0;
	for(int i = 1; i <= row.income_times; i++) {
		auto &inn = road.addNew<Sprite>(i <= duePayments ? "barracks_inn_on.png" : "barracks_inn.png");
		inn.setAnchor({0.5f, 0});
		// The inns divide the road evenly by x, and the last one stands at its end.
		inn.setPosition(pointOnRoad(float(i) / row.income_times));
	}

	const auto addFigure = [&](int figureId, Vec2 position) {
		const auto figure = RoleGraph::create(figureId);
		figure->setScale(FIGURE_SCALE);
		figure->setPosition(position);
		figure->runAnimation(isTravelling(terms) ? "run" : "stand");
		road.add(figure);
	};
	// Before an investment the share of 0 becomes 0.04, which puts the cart at x = 55. At the far
	// end 0.86 puts it at 570 and the merchant, 64 ahead, at 634, still short of the road's end at
	// 658.
	const float cartShare = std::clamp(getTravelledShare(terms, row, duePayments), FIRST_CART_SHARE, LAST_CART_SHARE);
	const Vec2 cartPosition = pointOnRoad(cartShare) - Vec2{0, BELOW_INNS};
	addFigure(CART_FIGURE, cartPosition);
	addFigure(MERCHANT_FIGURE, cartPosition + Vec2{CART_TO_MERCHANT, 0});
}

// A merchant leaves if the player doesn't invest.
void CampInvestUI::declineUnlessInvested()
{
	if(!terms.has_invest)
		camp().assign_visitor(merchant.id);
	hideDlg();
}
