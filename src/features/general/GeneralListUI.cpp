#include "features/general/GeneralListUI.h"
#include "config/tables/GeneralCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Gauge.h"
#include "engine/Label.h"
#include "engine/ScrollView.h"
#include "features/general/GeneralDetailUI.h"
#include "features/role/RoleEvents.h"
#include "hud/NoticeEvents.h"
#include "ui/CombatPower.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int COLUMNS = 2, ALL_ATTRIBUTES = 8;
constexpr int WON = 227, OTHERS = 228, SEPARATOR = 229; // tags of the list's parts
constexpr Size CELL{328, 160};
constexpr float SEPARATOR_HEIGHT = 28, SEPARATOR_X = 330, FACE_SIZE = 96;
}

void GeneralListUI::initUI()
{
	view = &node("nodeGeneralList").addNew<ScrollView>(node("nodeGeneralList").size());
	const auto group = [this](int tag) {
		const auto made = std::make_shared<Node>();
		view->container().add(made, 0, tag);
		return made.get();
	};
	won = group(WON);
	others = group(OTHERS);
	separator = group(SEPARATOR);
	buildSeparator();
	attributes = &makeAttributeList(node("nodeAttrList"), ALL_ATTRIBUTES);
	// ON_CHECK_NOTICE_UPDATE also reports changes of the bag.
	for(auto *changed : {&ON_GENERAL_INFO_UPDATE, &ON_CHECK_NOTICE_UPDATE})
		keepSubscription(the<Event>().Register(*changed, [this] { refresh(); }));
}

void GeneralListUI::buildSeparator()
{
	constexpr float BESIDE = 170;
	auto &word = separator->addNew<Label>(text("general.seperator"), 18);
	word.setAnchor({0.5f, 0.5f});
	word.setColor({0x6E, 0x4A, 0x31});
	for(const int side : {-1, 1}) {
		auto &line = separator->addNew<Sprite>("common_1_fengexianxin.png");
		line.setPosition(side * BESIDE, 0);
		line.setMirrored(side < 0);
	}
}

void GeneralListUI::refresh()
{
	const auto &controller = the<GeneralController>();
	const bool opens = cells.empty();
	const float fromTop = view->offset().y - view->minOffset().y;
	arrangeCells();
	view->setOffset({0, opens ? view->minOffset().y : std::min(0.f, view->minOffset().y + fromTop)});
	attributes->set_data(sortAttributes(parse_ba_list(controller.get_general_data().total_add_ba)));
	showCombatPower(node("nodeSysAddPower"), controller.get_general_data().total_add_power);
	node<Label>("ttfGeneralNum")
		.setText(
			fillPlaceholders("%d/%d", {controller.get_activated_general_num(), the<GeneralCfg>().get_general_count()}));
}

// From the bottom up: the generals the player doesn't have, the separator, the player's generals.
void GeneralListUI::arrangeCells()
{
	std::vector<const GeneralRow *> here, away;
	for(const GeneralRow *general : the<GeneralCfg>().get_all_base_generals())
		(the<GeneralController>().get_general_info(general->id) ? here : away).push_back(general);
	const float half = SEPARATOR_HEIGHT / 2 + 5;
	float y = placeGroupAndGetTop(*others, away, 0);
	separator->setPosition(SEPARATOR_X, y + half);
	separator->setVisible(!away.empty());
	y = placeGroupAndGetTop(*won, here, away.empty() ? y : y + 2 * half);
	const float room = view->viewSize().height;
	view->setContentSize({CELL.width * COLUMNS, std::max(y, room)});
	for(Node *group : {won, others, separator}) // align a short list with the top
		group->setY(group->position().y + std::max(0.f, room - y));
}

float GeneralListUI::placeGroupAndGetTop(Node &group, const std::vector<const GeneralRow *> &generals, float bottom)
{
	const int rows = (generals.size() + COLUMNS - 1) / COLUMNS;
	group.setPosition(0, bottom);
	group.setSize({CELL.width * COLUMNS, CELL.height * rows});
	for(int k = 0; k < std::ssize(generals); k++) {
		Node &cell = getOrCreateCell(*generals[k]);
		if(cell.parent() != &group)
			cell.moveInto(group);
		cell.setPosition(CELL.width * (k % COLUMNS), CELL.height * (rows - k / COLUMNS - 1));
		fillCell(cell, *generals[k]);
	}
	return bottom + group.size().height;
}

Node &GeneralListUI::getOrCreateCell(const GeneralRow &general)
{
	Node *&cell = cells[general.id];
	if(!cell) {
		const auto made = std::make_shared<Node>();
		made->setSize(CELL);
		made->name = "general" + std::to_string(general.id);
		others->add(made, 0, general.id);
		cell = made.get();
		Button::addCardClickHandler(*cell, [&general] {
			the<SoundManager>().playButtonClickEffect();
			GeneralDetailUI::showDlg(general);
		});
	}
	return *cell;
}

void GeneralListUI::fillCell(Node &cell, const GeneralRow &general)
{
	const auto &controller = the<GeneralController>();
	const GeneralInfo *info = controller.get_general_info(general.id);
	const bool can = controller.isGeneralCanUpStar(general.id) || controller.isGeneralCanUpLv(general.id);
	cell.removeChildren();
	const auto form = Layout::load("ui/mingjiang_tujian_item", {}, CELL);
	cell.add(form->root());
	writeInQualityColor(form->node<Label>("ttfName"), general.name, general.color);
	form->node<Label>("ttfLv").setText(std::to_string(info ? info->lv : 1));
	form->node<Label>("ttfPower").setText(std::to_string(info ? info->power : 0));
	form->node<Sprite>("careerIcon").setFrame(get_career_icon_res(general.career));
	form->node("sprActivated").setVisible(info);
	form->node("sprInActivated").setVisible(!info);
	form->node("sprNote").setVisible(info && can);
	form->node("nodeActivatable").setVisible(!info && can);
	if(const auto head = createGeneralPortrait(general, FACE_SIZE)) {
		form->node("nodeHead").add(head);
		if(!info)
			head->setColor({0x60, 0x50, 0x48});
	}
	showSpirits(form->node<Gauge>("nodeSpiritProgress"), form->node<Label>("ttfSpiritProgress"), general, info);
	render_general_starlv(form->node("nodeStars"), getGeneralStarLevel(general, info));
}
