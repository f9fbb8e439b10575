/*
 * Lists the guild's technologies as manuals and counts down the time on those the player has
 * studied. Each redraw builds new rows by joining the skills in the guild record with the config
 * table, and adds the player's own study times. A timer lowers the times in the record every
 * second, then compares a new list with the shown one to choose between changing a label and
 * redrawing everything.
 */
#include "features/guild/UnionTechUI.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "features/guild/GuildController.h"
#include "features/guild/GuildLook.h"
#include "features/guild/UnionTechDialogs.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/NodeTools.h"

namespace {
constexpr int TOP_LEVEL = 5;

// A skill without a config row for its level is left out. Sorting by row id gives two calls the
// same order, so their results can be compared index by index.
std::vector<GuildTech> listTechs()
{
	const GuildRecord &record = guild().getPlayerUnionInfo();
	std::vector<GuildTech> techs;
	for(auto &skill : record.guild_skills) {
		if(const auto *row = the<GuildCfg>().getSkill(skill.skill_id, skill.skill_lv))
			techs.push_back({*row, skill.skill_lv, {}});
	}

	// A time of 0 or less leaves the optional empty, so an expired study looks like one that never
	// began.
	for(auto &studiedSkill : record.player_skills) {
		for(auto &tech : techs) {
			if(tech.skill_id == studiedSkill.skill_id && studiedSkill.skill_remain_time > 0)
				tech.skill_remain_time = studiedSkill.skill_remain_time;
		}
	}
	std::ranges::sort(techs, {}, &GuildTech::id);
	return techs;
}

void showTime(const Layout &form, int seconds)
{
	if(auto *label = form.find<Label>("ttfTime"))
		label->setText(text("union.study_skill_time") + format_time(seconds));
}

void renderTech(ListItem &cell, const GuildTech &tech)
{
	const auto whenUnlocked = [&](auto action) { // makes a handler that does nothing while the technology is locked
		// Capturing by value gives the handler its own copy of the technology, because it runs
		// after renderTech has returned.
		return withClickSound([=] {
			if(tech.cur_level > 0)
				action(tech);
		});
	};
	const auto openUpgrade = [](const GuildTech &upgradedTech) {
		if(canUpgradeTech(upgradedTech))
			UnionTechUpgradeUI::showDlg(upgradedTech);
	};
	Layout &form = cell.load("ui/union/unionTechItem",
							 {{"onAdd", whenUnlocked(openUpgrade)},
							  {"onGet", whenUnlocked([](const GuildTech &it) { guild().study_skill(it.skill_id); })},
							  {"onShow", whenUnlocked([](const GuildTech &it) { UnionTechDescUI::showDlg(it); })}});

	const bool isUnlocked = tech.cur_level > 0;
	form.node("nodeOpen").setVisible(isUnlocked);
	form.node("nodeClosed").setVisible(!isUnlocked);
	form.node<Label>("ttfName").setText(tech.skill_name);
	form.node<Label>("ttfClosedName").setText(tech.skill_name);
	form.node<Label>("ttfLevel").setText(levelText(tech.cur_level));
	form.node<Label>("ttfCost").setText(std::to_string(tech.study_required_donate));
	form.node<Label>("ttfNotOpen").setText(text("union.tech_open_tip", tech.upgrade_required_lv));
	for(const char *icon : {"sprIcon", "sprClosedIcon"})
		form.node<Sprite>(icon).setFrame(getUnionTechIconSpriteFrameName(tech.skill_id));
	// Only the chief sees this button. It stays visible but disabled while the technology is
	// locked or at the top level.
	form.node("btnAdd").setVisible(guild().isPlayerChief());
	form.node<MenuItem>("btnAdd").setEnabled(canUpgradeTech(tech));

	const bool isStudied = tech.skill_remain_time.has_value();
	form.node("nodeStudied").setVisible(isStudied);
	form.node("nodeStudy").setVisible(!isStudied);
	if(isStudied)
		showTime(form, *tech.skill_remain_time);
	form.node<Label>("ttfNotStudied").setText(text("union.not_study_skill"));
}
}

bool canUpgradeTech(const GuildTech &tech)
{
	// Levels 1 to 4 pass. Level 0 is locked and 5 is the top.
	return tech.cur_level > 0 && tech.cur_level < TOP_LEVEL;
}

std::vector<int> UnionTechUI::onPullData()
{
	guild().query_guild_skill();
	return replyCommandNumbers<GuildTechnologies>();
}

void UnionTechUI::initUI()
{
	manuals =
		&List<GuildTech>::createIn(node("nodeList"), {.repeat_x = 4, .enable_scroll = false, .enable_click = false});
	manuals->renderItemHandler = renderTech;
	// The wait comes first, so the first second is subtracted after it has passed.
	manuals->run(forever(sequence(wait(1), call([this] { countDownOneSecond(); }))));
	onButton("onBtnDonate", [] { the<Screens>().show("UnionDonateUI"); });
	onButton("onBtnShow", [] { UnionTechAbout::showDlg(); });
	addCurrencyEffect(node("nodeDonate"), CurrencyType::eGuildDonate);
	refreshOnReplies<CoinsDonatedToGuild, GoldDonatedToGuild, GuildTechnologyUpgraded, GuildTechnologyLearned>();
}

void UnionTechUI::refresh()
{
	manuals->set_data(listTechs());
	node<Label>("ttfWealth").setText(std::to_string(guild().getPlayerUnionInfo().wealth));
	node<Label>("ttfDonate").setText(std::to_string(guild().getPlayerUnionInfo().current_donate));
}

// Nothing counts down the stored times while this screen is closed, but it requests them again when it opens. The
// manuals are only redrawn when a time has expired, because redrawing interrupts a player who is pressing a button.
void UnionTechUI::countDownOneSecond()
{
	guild().reduceStudyTimeLeft(1);
	// Must follow the subtraction, so that an expired time is missing from the new list. With 1
	// second left, the time becomes 0, the new entry has no time while the shown one still has,
	// and the screen is redrawn.
	const auto techs = listTechs();
	const auto shownTechs = manuals->get_data(); // also from listTechs, so in the same order
	// The lists can differ in length if the record has changed since the last redraw, so the loop
	// stops at the shorter one.
	for(size_t i = 0; i < std::min(techs.size(), shownTechs.size()); i++) {
		const auto &remainingTime = techs[i].skill_remain_time;
		if(remainingTime.has_value() != shownTechs[i].skill_remain_time.has_value())
			return refresh();
		// Items are counted from 1, data from 0.
		const ListItem *cell = manuals->get_item(i + 1);
		if(cell && remainingTime)
			showTime(cell->layout(), *remainingTime);
	}
}
