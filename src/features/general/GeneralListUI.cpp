/*
 * Shows all generals of the table in one scrolling list, the player's own above the others, with
 * the total bonus and the number owned. Each refresh sorts the generals into two groups, places
 * these from the bottom up and fills their cells again. The cell nodes themselves are kept in
 * `cells` by general id, so a general who is won just moves to the other group.
 */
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
constexpr int GENERAL_COLUMNS = 2;
constexpr Size GENERAL_CELL{328, 160};
}

void GeneralListUI::initUI()
{
	view = &node("nodeGeneralList").addNew<ScrollView>(node("nodeGeneralList").size());
	won = &view->container().addNew<Node>();
	others = &view->container().addNew<Node>();
	separator = &view->container().addNew<Node>();
	won->tag = 227;
	others->tag = 228;
	separator->tag = 229;
	buildSeparator();

	constexpr int ATTRIBUTES = 8;
	attributes = &makeAttributeList(node("nodeAttrList"), ATTRIBUTES);

	// ON_CHECK_NOTICE_UPDATE also reports changes of the bag.
	for(auto *changed : {&ON_GENERAL_INFO_UPDATE, &ON_CHECK_NOTICE_UPDATE})
		keepSubscription(the<Event>().Register(*changed, [this] { refresh(); }));
}

void GeneralListUI::buildSeparator()
{
	constexpr float LINE_DISTANCE = 170;
	auto &title = separator->addNew<Label>(text("general.seperator"), 18);
	title.setAnchor({0.5f, 0.5f});
	title.setColor({0x6E, 0x4A, 0x31});
	// The lines stand at -170 and 170 around the title, and the left one is mirrored.
	for(const int side : {-1, 1}) {
		auto &line = separator->addNew<Sprite>("common_1_fengexianxin.png");
		line.setPosition(side * LINE_DISTANCE, 0);
		line.setMirrored(side < 0);
	}
}

void GeneralListUI::refresh()
{
	// Keep the distance from the top of the list, which a new list shows first.
	const bool isNewList = cells.empty();
	const float distanceFromTop = view->offset().y - view->minOffset().y;
	// This fills `cells` and changes the content height. The two values above must therefore be
	// read before it, and the top offset again after it.
	arrangeCells();
	const float topOffset = view->minOffset().y;
	// If the top was at -300 and the view at -200, the distance is 100. With a new top at -340 the
	// view goes to -240; with a top at -50 it would go to 50 and is held at 0.
	view->setOffset({0, isNewList ? topOffset : std::min(0.f, topOffset + distanceFromTop)});

	const auto &controller = the<GeneralController>();
	const auto &data = controller.get_general_data();
	attributes->set_data(sortAttributes(parse_ba_list(data.total_add_ba)));
	showCombatPower(node("nodeSysAddPower"), data.total_add_power);
	const int ownedGenerals = controller.get_activated_general_num();
	const int allGenerals = the<GeneralCfg>().get_general_count();
	node<Label>("ttfGeneralNum").setText(fillPlaceholders("%d/%d", {ownedGenerals, allGenerals}));
}

// From the bottom up: the generals the player doesn't have, the separator, the player's generals.
void GeneralListUI::arrangeCells()
{
	std::vector<const GeneralRow *> ownedGenerals, otherGenerals;
	for(const GeneralRow *general : the<GeneralCfg>().get_all_base_generals())
		if(the<GeneralController>().get_general_info(general->id))
			ownedGenerals.push_back(general);
		else
			otherGenerals.push_back(general);

	constexpr float SEPARATOR_X = 330, SEPARATOR_HEIGHT = 38;
	const bool hasSeparator = !otherGenerals.empty();
	// With 5 other and 3 owned generals, the others take 3 rows up to 480, the separator reaches
	// 518, and the owned ones end at 838.
	float top = placeGroupAndGetTop(*others, otherGenerals, 0);
	separator->setPosition(SEPARATOR_X, top + SEPARATOR_HEIGHT / 2);
	separator->setVisible(hasSeparator);
	if(hasSeparator)
		top += SEPARATOR_HEIGHT;
	top = placeGroupAndGetTop(*won, ownedGenerals, top);

	const float viewHeight = view->viewSize().height;
	view->setContentSize({GENERAL_CELL.width * GENERAL_COLUMNS, std::max(top, viewHeight)});
	// If the content is 320 high in a view of 500, all parts move up by 180. Their positions were
	// set afresh above, so the shifts don't add up over several refreshes.
	for(Node *part : {won, others, separator}) // align a short list with the top
		part->setY(part->position().y + std::max(0.f, viewHeight - top));
}

float GeneralListUI::placeGroupAndGetTop(Node &group, const std::vector<const GeneralRow *> &generals, float bottom)
{
	// Rounds up, so 5 generals need 3 rows and an empty group has none.
	const int rows = (generals.size() + GENERAL_COLUMNS - 1) / GENERAL_COLUMNS;
	group.setPosition(0, bottom);
	group.setSize({GENERAL_CELL.width * GENERAL_COLUMNS, GENERAL_CELL.height * rows});
	for(int index = 0; index < std::ssize(generals); index++) {
		const int column = index % GENERAL_COLUMNS, row = index / GENERAL_COLUMNS;
		Node &cell = getOrCreateCell(*generals[index]);
		if(cell.parent() != &group)
			cell.moveInto(group);
		// The first row must be the highest: in a group of 3 rows, index 0 lies at y 320 and index
		// 3, in the second column, at y 160.
		cell.setPosition(GENERAL_CELL.width * column, GENERAL_CELL.height * (rows - row - 1));
		fillCell(cell, *generals[index]);
	}
	return bottom + group.size().height;
}

Node &GeneralListUI::getOrCreateCell(const GeneralRow &general)
{
	// A reference to the map's entry, which is null for a new id, so that the assignment below
	// stores the new cell.
	Node *&cell = cells[general.id];
	if(cell)
		return *cell;

	const auto newCell = std::make_shared<Node>();
	newCell->setSize(GENERAL_CELL);
	newCell->name = "general" + std::to_string(general.id);
	// The group takes the cell over, as `cells` holds only a plain pointer. New cells start among
	// the others, and placeGroupAndGetTop moves them if the general is owned.
	others->add(newCell, 0, general.id);
	cell = newCell.get();
	// Added only once per cell. It keeps a reference to the table row, which must outlive the
	// cell.
	Button::addCardClickHandler(*cell, [&general] {
		the<SoundManager>().playButtonClickEffect();
		GeneralDetailUI::showDlg(general);
	});
	return *cell;
}

void GeneralListUI::fillCell(Node &cell, const GeneralRow &general)
{
	const auto &controller = the<GeneralController>();
	const GeneralInfo *info = controller.get_general_info(general.id);
	const bool isOwned = info != nullptr;
	// For a general the player lacks, the level check is false, so this then means that the
	// general can be activated.
	const bool canUpgrade = controller.isGeneralCanUpStar(general.id) || controller.isGeneralCanUpLv(general.id);
	// The contents are built anew each time, while the cell itself stays in place.
	cell.removeChildren();
	const auto form = Layout::load("ui/mingjiang_tujian_item", {}, GENERAL_CELL);
	cell.add(form->root());

	writeInQualityColor(form->node<Label>("ttfName"), general.name, general.color);
	// Generals the player lacks appear with level 1 and power 0.
	form->node<Label>("ttfLv").setText(std::to_string(isOwned ? info->lv : 1));
	form->node<Label>("ttfPower").setText(std::to_string(isOwned ? info->power : 0));
	form->node<Sprite>("careerIcon").setFrame(get_career_icon_res(general.career));
	form->node("sprActivated").setVisible(isOwned);
	form->node("sprInActivated").setVisible(!isOwned);
	form->node("sprNote").setVisible(isOwned && canUpgrade);
	form->node("nodeActivatable").setVisible(!isOwned && canUpgrade);

	constexpr float PORTRAIT_SIZE = 96;
	if(const auto portrait = createGeneralPortrait(general, PORTRAIT_SIZE)) {
		form->node("nodeHead").add(portrait);
		if(!isOwned)
			portrait->setColor({0x60, 0x50, 0x48});
	}
	showSpirits(form->node<Gauge>("nodeSpiritProgress"), form->node<Label>("ttfSpiritProgress"), general, info);
	render_general_starlv(form->node("nodeStars"), getGeneralStarLevel(general, info));
}
