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
constexpr int TRAVELLER = 42020102, CART = 42000764; // figure ids
// Points of the road in the picture.
constexpr Vec2 ROAD[] = {{30, 30}, {169, 56}, {310, 30}, {465, 58}, {591, 40}, {658, 62}};

Vec2 pointOnRoad(float share)
{
	constexpr int LAST = std::size(ROAD) - 1;
	const float x = ROAD[0].x + share * (ROAD[LAST].x - ROAD[0].x);
	int part = 0;
	while(part < LAST - 1 && ROAD[part + 1].x < x)
		part++;
	const Vec2 from = ROAD[part], way = ROAD[part + 1] - from;
	return from + way * ((x - from.x) / way.x);
}
}

void CampInvestUI::showDlg(const SCMD45014 &terms)
{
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
	const bool invested = terms.has_invest == 1;
	for(const char *before : {"menuInvest", "btnNextTime"})
		node(before).setVisible(!invested);
	node("menuGetInvestment").setVisible(invested);
	node<Label>("ttfIncomeLeftTime").setText(invested ? format_time(terms.remain_time) : "0");
	if(invested)
		countDown(node<Label>("ttfIncomeLeftTime"), TimeLeft(terms.remain_time), format_time);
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
	const int total = row.final_income * row.income_times;
	const auto write = [this](const char *name, const std::string &words) { node<Label>(name).setText(words); };
	write("ttfInvestment", std::to_string(row.investment));
	write("ttfIncomeTimes", std::to_string(row.income_times) + "次");
	write("ttfIncomeDuration", format_time(row.income_duration));
	const double rate = row.investment ? std::round(100.0 * total / row.investment) / 100 : 0;
	write("ttfRate", numberToText(rate) + "倍");
	write("ttfTotalIncome", std::to_string(total));
	write("ttfIncome", std::to_string(row.final_income));
	write("ttfDueIncome", std::to_string(terms.due_income));
	if(const auto *who = the<CampCfg>().get_base_visitor_by_type_and_color(merchant.type, merchant.color)) {
		write("ttfName", who->name);
		node<Label>("ttfName").setColor(colorOnDarkBackground(getRGBColorByQuality(merchant.color)));
	}
}

// Lights an inn for each payment that the player can collect, and shows the merchant on the way to the next inn.
void CampInvestUI::showMerchantJourney(const CampInvestmentRow &row)
{
	constexpr float SMALL = 0.46f, BESIDE = 64;
	Node &road = node("nodeRoad");
	const int waiting = row.final_income > 0 ? terms.due_income / row.final_income : 0;
	for(int i = 1; i <= row.income_times; i++) {
		auto &inn = road.addNew<Sprite>(i <= waiting ? "barracks_inn_on.png" : "barracks_inn.png");
		inn.setAnchor({0.5f, 0});
		inn.setPosition(pointOnRoad(float(i) / row.income_times));
	}
	const bool travels = terms.has_invest == 1 && terms.remain_time > 0;
	const float done = row.income_duration > 0 ? 1 - float(terms.remain_time) / row.income_duration : 0;
	const float share = !terms.has_invest ? 0 : travels ? (waiting + std::clamp(done, 0.f, 1.f)) / row.income_times : 1;
	const Vec2 at = pointOnRoad(std::clamp(share, 0.04f, 0.86f)) - Vec2{0, 24};
	for(const int who : {CART, TRAVELLER}) {
		const auto figure = RoleGraph::create(who);
		figure->setScale(SMALL);
		figure->setPosition(at + Vec2{who == CART ? 0 : BESIDE, 0});
		figure->runAnimation(travels ? "run" : "stand");
		road.add(figure);
	}
}

// A merchant leaves if the player doesn't invest.
void CampInvestUI::declineUnlessInvested()
{
	if(!terms.has_invest)
		camp().assign_visitor(merchant.id);
	hideDlg();
}
