/*
 * Shows the titles in a list and the details of the selected one. The list is requested in
 * `onPullData`, the parts are built in `initUI`, and `refresh` fills them from the controller. A
 * click leads to `selectTitle`, which updates attributes, duration, state and picture. Wearing a
 * title is a request to the controller, which calls `wearTitleSuccess` once the server has agreed.
 */
#include "features/title/TitleUI.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/TitleCfg.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/title/TitleController.h"
#include "features/wing/RemainingTime.h"
#include "scene/Dress.h"
#include "ui/CombatPower.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/Palette.h"

std::vector<int> TitleUI::onPullData()
{
	// `refresh` reads the list from the controller, so the request goes out here, and the command
	// number of its reply is returned.
	the<TitleController>().requestTitleInfo();
	return replyCommandNumbers<TitleList>();
}

void TitleUI::initUI()
{
	titles =
		&List<Entry>::createIn(node("nodeList"), {.repeat_y = 6, .direction = DIRECTION_VERTICAL, .extra_height = 20});
	// The handlers are set before `refresh` gives the list its data, since rendering and clicking
	// depend on them.
	titles->renderItemHandler = [this](ListItem &cell, const Entry &title) { renderTitle(cell, title); };
	titles->clickItemHandler = [this](const Entry &title, ListTap) {
		the<SoundManager>().playButtonClickEffect();
		selectTitle(title);
	};
	// Reads `selectedTitle` at the moment of the press, so one handler serves whichever title is
	// selected.
	onButton("onWearTitle", [this] { the<TitleController>().wearTitle(selectedTitle); });

	constexpr int LIGHT_EFFECT = 54; // below the hero
	node("nodeStand").add(SceneEffect::create(LIGHT_EFFECT, {.removes = false}));
	node("nodeHero").add(createHeroFigure());
}

void TitleUI::refresh()
{
	fillTitleList();
	// An index below 1 becomes 1, while 3 stays 3. The click runs `selectTitle`, which fills the
	// details from the new data.
	titles->click_item(std::max(1, titles->get_selectedIndex()));
}

// The remaining times start to run here, as the list has just arrived. Titles that only a newer server knows are left
// out, since this client has no names for them.
void TitleUI::fillTitleList()
{
	std::vector<Entry> entries;
	for(auto &item : the<TitleController>().getTitleInfos()) {
		if(the<TitleCfg>().get(item.id))
			entries.push_back({item, TimeLeft(item.remain_time)});
	}
	titles->set_data(std::move(entries));
}

void TitleUI::renderTitle(ListItem &cell, const Entry &title)
{
	const TitleRow *row = the<TitleCfg>().get(title.item.id);
	Layout &form = cell.load("ui/titleItem");
	const bool isOwned = title.item.state != TitleState::NOT_HAVE;
	const Rgb qualityColor = getRGBColorByQuality(row ? row->level : 0);
	auto &name = form.node<Label>("ttfName");
	name.setText(row ? row->name : "");
	// Titles that the player doesn't own are gray; the others have the color of their quality.
	name.setColor(colorOnDarkBackground(isOwned ? qualityColor : Color::GRAY));

	form.node("imgNew").setVisible(title.item.new_flag == 1);
	form.node("nodeWorn").setVisible(title.item.state == TitleState::WEARING);
}

void TitleUI::selectTitle(const Entry &title)
{
	selectedTitle = title.item.id;
	const TitleRow *row = the<TitleCfg>().get(selectedTitle);
	if(!row)
		return;
	showAttributes(selectedTitle);
	node<Label>("ttfCondition").setText(row->desc);
	showDuration(*row, title);
	showState(title.item.state);

	const FramePtr frame = the<Frames>().find(std::to_string(row->res_id) + ".png");
	// The sprite is created at the first selection and then reused. Adding one each time would
	// stack the pictures on top of each other.
	if(!picture)
		picture = &node("nodeTitle").addNew<Sprite>();
	if(frame)
		picture->setFrame(frame);
}

void TitleUI::showDuration(const TitleRow &row, const Entry &title)
{
	auto &time = node<Label>("ttfTime");
	// There are three cases: a title without a limit, a title not owned yet, which shows the full
	// duration from the table, and an owned one, whose remaining time counts down.
	if(row.duration == UNLIMITED_DURATION) {
		time.setText(text("title.duration_forever"));
	} else if(title.item.state == TitleState::NOT_HAVE) {
		time.setText(formatRemainingTime(row.duration));
	} else {
		// Removes the text of the previously selected title before the countdown takes over the
		// label.
		time.setText("");
		countDown(time, title.timeLeft, formatRemainingTime);
	}
}

// Shows a button to wear the title, or a text for another state.
void TitleUI::showState(int state)
{
	// Only an owned title that isn't worn gets the button. For the other states the label shows
	// the text whose key ends in the state's number, for instance "title.btn_title_2" for a worn
	// title.
	const bool canWear = state == TitleState::HAD;
	node("btnWear").setVisible(canWear);
	auto &label = node<Label>("ttfState");
	label.setText(text("title.btn_title_" + std::to_string(state)));
	label.setVisible(!canWear);
	label.setColor(colorOnLightBackground(state == TitleState::NOT_HAVE ? Color::RED : Color::GREEN));
}

// Lists the attributes that the title raises in two columns.
void TitleUI::showAttributes(int titleId)
{
	// The fourth attribute (i = 3) is in the second column of the second row, at x 236 and y -36.
	// Its value ends at x 432, because it is anchored at its right edge. This leaves 40 between
	// the columns.
	constexpr float COLUMN_DISTANCE = 236, COLUMN_WIDTH = 196, ROW_HEIGHT = 36;
	Node &parent = node("nodeGains");
	// Otherwise the labels of the previous title would remain below the new ones.
	parent.removeChildren();
	// The title must have a row in the table. `selectTitle` checks this before it calls here.
	const auto &attributes = the<TitleCfg>().get(titleId)->attr_list;
	for(size_t i = 0; i < attributes.size(); i++) {
		const Vec2 position{COLUMN_DISTANCE * (i % 2), -ROW_HEIGHT * (i / 2)};
		auto &name = parent.addNew<Label>(getBaTypeStr(attributes[i].type), 18);
		name.setColor(the<LayoutStyles>().color("umber"));
		name.setAnchor({0, 0.5f});
		name.setPosition(position);

		auto &value = parent.addNew<Label>(std::to_string(attributes[i].value), 20);
		value.setColor(colorOnLightBackground(Color::GREEN));
		value.setAnchor({1, 0.5f});
		value.setPosition(position.x + COLUMN_WIDTH, position.y);
	}
}

// Updates only the titles' states: the player may have selected another title, and the remaining times keep running.
void TitleUI::wearTitleSuccess()
{
	// Copies only `item`; `timeLeft` is left alone, because `remain_time` dates from the arrival
	// of the list and would start the countdown anew.
	for(Entry &title : titles->get_data()) {
		if(const auto *newItem = the<TitleController>().getTitleInfoById(title.item.id))
			title.item = *newItem;
	}
	// Redraws the marks in the cells. The click after it updates the details, where the button
	// gives way to the text for a worn title.
	titles->refresh();
	titles->click_item(std::max(1, titles->get_selectedIndex()));
}
