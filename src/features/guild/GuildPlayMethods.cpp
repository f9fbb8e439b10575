/*
 * Shows the guild's activities as a list of pictures in pages, and opens the screen or the rules
 * of the one that is tapped. The constructor fills the list from the config, and METHODS links
 * each known id to its screen and to a check of whether the activity is open now.
 * updateOpenActivities() has to be called again to notice changes; it keeps the result in
 * openActivities, from which the cells take their glow. It also refreshes the rules of the assault
 * while they are shown.
 */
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
constexpr int ACTIVITIES_PER_PAGE = 3;

// Ids must match those in the config. A null isOpen means that the activity has no opening times
// and is never marked as open.
constexpr struct PlayMethod {
	int id; // of the GuildPlayMethodRow
	const char *screen; // null for the assault: a tap on its picture shows its rules
	bool (*isOpen)();
} METHODS[] = {
	{1, "UnionGfUI", nullptr},
	{2, "GuildBossUI", nullptr},
	{3, "GuildBattleEntry", [] { return the<Functions>().hasLiveEvent(FunctionIDS::GuildBattle); }},
	{4, nullptr, [] { return the<GuildSavageAssaultController>().isOpen(); }},
};

// Null for an id that the config has but this table doesn't. The pointer refers to the constant
// table, so it stays valid.
const PlayMethod *findMethod(int id)
{
	const auto it = std::ranges::find(METHODS, id, &PlayMethod::id);
	return it == std::end(METHODS) ? nullptr : it;
}

RulesOptions assaultButtonOptions()
{
	// Read once, so that the button's title and its enabled state always agree.
	const bool isOpen = the<GuildSavageAssaultController>().isOpen();
	return {.title = text("union.savage_assault"),
			.onMenuItem = [] { the<GuildSavageAssaultController>().enterSavageAssault(); },
			.menuItemTitle = text(isOpen ? "common.enter" : "union.savage_assault_not_open"),
			.isEnabled = isOpen};
}
}

GuildPlayMethods::GuildPlayMethods(Node &parent)
	: activityList(List<GuildPlayMethodRow>::createIn(parent, {.repeat_x = ACTIVITIES_PER_PAGE, .align_page = true}))
{
	hidePageArrows(activityList);
	// Set before set_data(), so that the handler is in place when the list gets its rows. It
	// captures this, so the list must not draw cells after this object is gone.
	activityList.renderItemHandler = [this](ListItem &cell, const GuildPlayMethodRow &row) {
		renderActivity(cell, row);
	};

	std::vector<GuildPlayMethodRow> rows;
	for(auto &[id, row] : the<GuildCfg>().getPlayMethods())
		rows.push_back(row);
	activityList.set_data(std::move(rows));
}

void GuildPlayMethods::renderActivity(ListItem &cell, const GuildPlayMethodRow &row)
{
	constexpr Rgb LOCKED_COLOR{120, 120, 120};
	constexpr int GLOW_EFFECT = 37;
	// The tap handler copies the id rather than referring to the row, because it runs long after
	// this call.
	Layout &form = cell.load("ui/union/guildPlayMethodItem",
							 {{"onMenuItemClick", [this, id = row.id](int, Node &) { openActivity(id); }}});

	const bool isUnlocked = the<GuildController>().getPlayerUnionInfo().guild_lv >= row.open_lv;
	auto &picture = form.node<Sprite>("sprBg");
	picture.setFrame(fillPlaceholders("ui/lianmeng_%s.jpg", {row.bg_img}));
	// Fits the picture to its parent's width: a parent of 300 and a picture of 600 give a scale of
	// 0.5. The frame must be set first, since the size depends on it.
	picture.setScale(picture.parent()->size().width / picture.size().width);
	picture.setColor(isUnlocked ? Color::WHITE : LOCKED_COLOR);
	form.node<Label>("labelTitle").setText(row.name);
	form.node<MenuItem>("menuItem").setEnabled(isUnlocked);
	form.node<Label>("labelOpenLv").setText(isUnlocked ? "" : text("union.play_method_open_lv", row.open_lv));

	// Uses the stored set instead of asking isOpen() again, so the cells match what
	// updateOpenActivities() last found.
	if(!openActivities.contains(row.id))
		return;
	const auto glow = SceneEffect::create(GLOW_EFFECT, {.removes = false});
	glow->setScale(0.92f, 1.28f);
	form.node("nodeGlow").add(glow);
	form.node<Sprite>("sprSign").setFrame("guild_sign_on.png");
}

void GuildPlayMethods::openActivity(int id)
{
	the<SoundManager>().playButtonClickEffect();
	const auto *method = findMethod(id);
	if(!method)
		return;
	if(method->screen)
		return the<Screens>().show(method->screen);

	ActivityAboutUI::showDlg(text("about_savage_assault"), assaultButtonOptions());
	// The dialog can show other rules too. The weak reference lets updateAssaultRules() recognise
	// this one later without keeping it alive.
	if(auto *rules = ActivityAboutUI::getInstance())
		assaultRules = rules->weak_from_this();
}

// Marks the open activities. Turns to the page of an activity that has just opened.
void GuildPlayMethods::updateOpenActivities()
{
	// A copy, taken before the loop changes the set, to tell afterwards whether a redraw is
	// needed.
	const auto oldOpenActivities = openActivities;
	const auto rows = activityList.get_data();
	for(size_t i = 0; i < rows.size(); i++) {
		const int id = rows[i].id;
		const auto *method = findMethod(id);
		const bool isOpen = method && method->isOpen && method->isOpen();
		if(!isOpen) {
			openActivities.erase(id);
		} else if(!openActivities.contains(id)) {
			openActivities.insert(id);
			// Pages count from 1 and rows from 0: row 4 gives 4 / 3 + 1 = page 2. If several
			// activities open at once, the last one in the list decides the page. One that was
			// already open doesn't turn the page again.
			activityList.set_page(i / ACTIVITIES_PER_PAGE + 1);
		}
	}
	if(openActivities != oldOpenActivities) // don't redraw needlessly: the player may be pressing a picture
		activityList.refresh();
	updateAssaultRules();
}

void GuildPlayMethods::updateAssaultRules()
{
	const auto rules = assaultRules.lock();
	// The lock fails once the dialog is destroyed. The comparison also rules out that a different
	// dialog is on screen now, whose text and button would be overwritten by those of the assault.
	const bool showsAssaultRules = rules && rules.get() == ActivityAboutUI::getBuiltInstance();
	if(showsAssaultRules)
		ActivityAboutUI::getBuiltInstance()->update(text("about_savage_assault"), assaultButtonOptions());
}

void GuildPlayMethods::showNextPage()
{
	// Using >= also covers a list without pages, where the current page may exceed the total.
	if(activityList.get_cur_page() >= activityList.get_total_page())
		return showFailMsg(text("common.the_last_page"));
	activityList.next_page();
}

void GuildPlayMethods::showPreviousPage()
{
	if(activityList.get_cur_page() <= 1)
		return showFailMsg(text("common.the_first_page"));
	activityList.prev_page();
}
