#include "features/guild/GuildPlayMethods.h"
#include "battle/show/SceneEffect.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/guild/GuildController.h"
#include "features/savageassault/GuildSavageAssaultController.h"
#include "ui/ActivityAboutUI.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Screens.h"
#include "ui/widgets/PageList.h"

namespace {
constexpr int A_PAGE = 3;

constexpr struct PlayMethod {
	int id;
	const char *screen; // null: shows the rules of the assault
	bool (*live)();
} METHODS[] = {
	{1, "UnionGfUI", nullptr},
	{2, "GuildBossUI", nullptr},
	{3, "GuildBattleEntry", [] { return the<Functions>().hasLiveEvent(FunctionIDS::GuildBattle); }},
	{4, nullptr, [] { return the<GuildSavageAssaultController>().isOpen(); }},
};

const PlayMethod *methodOf(int id)
{
	const auto it = std::ranges::find(METHODS, id, &PlayMethod::id);
	return it == std::end(METHODS) ? nullptr : it;
}

RulesOptions wayToAssault()
{
	const bool open = the<GuildSavageAssaultController>().isOpen();
	return {.title = text("union.savage_assault"),
			.onMenuItem = [] { the<GuildSavageAssaultController>().enterSavageAssault(); },
			.menuItemTitle = text(open ? "common.enter" : "union.savage_assault_not_open"),
			.isEnabled = open};
}
}

GuildPlayMethods::GuildPlayMethods(Node &place)
	: list(List<GuildPlayMethodRow>::createIn(place, {.repeat_x = A_PAGE, .align_page = true}))
{
	hidePageArrows(list);
	list.renderItemHandler = [this](ListItem &cell, const GuildPlayMethodRow &row) { render(cell, row); };
	std::vector<GuildPlayMethodRow> rows;
	for(auto &[id, row] : the<GuildCfg>().getPlayMethods())
		rows.push_back(row);
	list.set_data(std::move(rows));
}

void GuildPlayMethods::render(ListItem &cell, const GuildPlayMethodRow &row)
{
	constexpr Rgb CLOSED{120, 120, 120};
	constexpr int GLOW = 37; // id of an effect
	Layout &form = cell.load("ui/union/guildPlayMethodItem",
							 {{"onMenuItemClick", [this, id = row.id](int, Node &) { show(id); }}});
	const bool open = the<GuildController>().getPlayerUnionInfo().guild_lv >= row.open_lv;
	auto &picture = form.node<Sprite>("sprBg");
	picture.setFrame(fill("ui/lianmeng_%s.jpg", {row.bg_img}));
	picture.setScale(picture.parent()->size().width / picture.size().width);
	picture.setColor(open ? Color::WHITE : CLOSED);
	form.node<Label>("labelTitle").setText(row.name);
	form.node<MenuItem>("menuItem").setEnabled(open);
	form.node<Label>("labelOpenLv").setText(open ? "" : text("union.play_method_open_lv", row.open_lv));
	if(!live.contains(row.id))
		return;
	const auto glow = SceneEffect::create(GLOW, {.removes = false});
	glow->setScale(0.92f, 1.28f);
	form.node("nodeGlow").add(glow);
	form.node<Sprite>("sprSign").setFrame("guild_sign_on.png");
}

void GuildPlayMethods::show(int id)
{
	the<SoundManager>().playButtonClickEffect();
	const auto *method = methodOf(id);
	if(!method)
		return;
	if(method->screen)
		return the<Screens>().show(method->screen);
	ActivityAboutUI::showDlg(text("about_savage_assault"), wayToAssault());
	if(auto *rules = ActivityAboutUI::getInstance())
		assaultRules = rules->weak_from_this();
}

// Marks the open activities. Turns to the page of an activity that has just opened.
void GuildPlayMethods::showWhatIsLive()
{
	const auto before = live;
	for(auto &row : list.get_data()) {
		const auto *method = methodOf(row.id);
		if(!method || !method->live || !method->live())
			live.erase(row.id);
		else if(live.insert(row.id).second)
			list.set_page((row.id + A_PAGE - 1) / A_PAGE);
	}
	if(live != before) // don't redraw needlessly: the player may be pressing a picture
		list.refresh();
	if(const auto rules = assaultRules.lock(); rules && rules.get() == ActivityAboutUI::getBuiltInstance())
		ActivityAboutUI::getBuiltInstance()->update(text("about_savage_assault"), wayToAssault());
}

void GuildPlayMethods::nextPage()
{
	if(list.get_cur_page() >= list.get_total_page())
		return showFailMsg(text("common.the_last_page"));
	list.next_page();
}

void GuildPlayMethods::prevPage()
{
	if(list.get_cur_page() <= 1)
		return showFailMsg(text("common.the_first_page"));
	list.prev_page();
}
