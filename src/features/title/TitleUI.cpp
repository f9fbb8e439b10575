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

namespace {
constexpr int STAND = 54; // resource id of the effect below the hero
}

std::vector<int> TitleUI::onPullData()
{
	the<TitleController>().requestTitleInfo();
	return replyCommandNumbers<SCMD28011>();
}

void TitleUI::initUI()
{
	titles =
		&List<Entry>::createIn(node("nodeList"), {.repeat_y = 6, .direction = DIRECTION_VERTICAL, .extra_height = 20});
	titles->renderItemHandler = [this](ListItem &cell, const Entry &title) { renderTitle(cell, title); };
	titles->clickItemHandler = [this](const Entry &title, ListTap) {
		the<SoundManager>().playButtonClickEffect();
		selectTitle(title);
	};
	onButton("onWearTitle", [this] { the<TitleController>().wearTitle(selectedTitle); });
	node("nodeStand").add(SceneEffect::create(STAND, {.removes = false}));
	node("nodeHero").add(createHeroFigure());
}

void TitleUI::refresh()
{
	fillTitleList();
	titles->click_item(std::max(1, titles->get_selectedIndex()));
}

// The remaining times start to run here, as the list has just arrived. Titles that only a newer server knows are left
// out, since this client has no names for them.
void TitleUI::fillTitleList()
{
	std::vector<Entry> entries;
	for(auto &item : the<TitleController>().getTitleInfos())
		if(the<TitleCfg>().get(item.id))
			entries.push_back({item, TimeLeft(item.remain_time)});
	titles->set_data(std::move(entries));
}

void TitleUI::renderTitle(ListItem &cell, const Entry &title)
{
	const TitleRow *row = the<TitleCfg>().get(title.item.id);
	Layout &form = cell.load("ui/titleItem");
	auto &name = form.node<Label>("ttfName");
	name.setText(row ? row->name : "");
	const bool lacks = title.item.state == TitleState::NOT_HAVE;
	name.setColor(colorOnDarkBackground(lacks ? Color::GRAY : getRGBColorByQuality(row ? row->level : 0)));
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
	const int state = title.item.state;
	auto &time = node<Label>("ttfTime");
	time.setText(row->duration == UNLIMITED_DURATION ? text("title.duration_forever") : "");
	if(row->duration != UNLIMITED_DURATION && state == TitleState::NOT_HAVE)
		time.setText(formatRemainingTime(row->duration));
	else if(row->duration != UNLIMITED_DURATION)
		countDown(time, title.left, formatRemainingTime);

	node("btnWear").setVisible(state == TitleState::HAD);
	auto &words = node<Label>("ttfState");
	words.setText(text("title.btn_title_" + std::to_string(state)));
	words.setVisible(state != TitleState::HAD);
	words.setColor(colorOnLightBackground(state == TitleState::NOT_HAVE ? Color::RED : Color::GREEN));

	const FramePtr frame = the<Frames>().find(std::to_string(row->res_id) + ".png");
	if(!picture)
		picture = &node("nodeTitle").addNew<Sprite>();
	if(frame)
		picture->setFrame(frame);
}

void TitleUI::showAttributes(int titleId)
{
	constexpr float COLUMN = 236, VALUE = 196, ROW = 36;
	Node &place = node("nodeGains");
	place.removeChildren();
	const auto &gains = the<TitleCfg>().get(titleId)->attr_list;
	for(size_t i = 0; i < gains.size(); i++) {
		const Vec2 at{COLUMN * (i % 2), -ROW * (i / 2)};
		auto &name = place.addNew<Label>(getBaTypeStr(gains[i].type), 18);
		name.setColor(the<LayoutStyles>().color("umber"));
		name.setAnchor({0, 0.5f});
		name.setPosition(at);
		auto &value = place.addNew<Label>(std::to_string(gains[i].value), 20);
		value.setColor(colorOnLightBackground(Color::GREEN));
		value.setAnchor({1, 0.5f});
		value.setPosition(at.x + VALUE, at.y);
	}
}

// Updates only the titles' states: the player may have selected another title, and the remaining times keep running.
void TitleUI::wearTitleSuccess()
{
	for(Entry &title : titles->get_data())
		if(const auto *now = the<TitleController>().getTitleInfoById(title.item.id))
			title.item = *now;
	titles->refresh();
	titles->click_item(std::max(1, titles->get_selectedIndex()));
}
