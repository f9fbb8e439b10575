/*
 * Fills the part of a screen that presents one general, and carries out the buttons for stars and
 * for fighting. show() takes its values from the table row and, for an owned general, from the
 * player's record; it replaces what the previous general left, so generals can follow each other
 * in any order. The panel looks up the screen's nodes by name and keeps a reference to the screen,
 * which must therefore outlive it.
 */
#include "features/general/GeneralPanel.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/SkillCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "engine/Gauge.h"
#include "features/general/GeneralSkillInfoUI.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/CombatPower.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/Portraits.h"
#include "ui/Screen.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr float SPIRIT_ICON_SIZE = 40;
constexpr float CAREER_ICON_GAP = 30; // between the general's name and the career icon
constexpr int HERO_POWER_DIVISOR = 8; // one eighth of a general's power is added to the hero's
}

// The attribute list and the stage are placed in nodes of the screen right here, so the screen's
// layout has to be loaded before a panel is constructed.
GeneralPanel::GeneralPanel(const DialogUI &screen, const Places &places)
	: screen(screen), places(places), attributes(makeAttributeList(screen.node(places.attributes), places.rows)),
	  stage(screen.node("roleContainer"), places.scale)
{
}

void GeneralPanel::setLabelText(const char *label, const std::string &text)
{
	screen.node<Label>(label).setText(text);
}

void GeneralPanel::show(const GeneralRow &general, const GeneralInfo *info)
{
	auto &name = screen.node<Label>(places.name);
	name.setText(general.name);
	name.setColor(colorOnLightBackground(getRGBColorByQuality(general.color)));
	auto &careerIcon = screen.node<Sprite>("careerIcon");
	careerIcon.setFrame(get_career_icon_res(general.career));
	// The icon stands right behind the name, so its place can be calculated only after the new
	// text has given the label its width.
	careerIcon.setX(name.position().x + name.size().width + CAREER_ICON_GAP);

	// Pictures are added as children, so without this the previous general's portrait would remain
	// under the new one. It also leaves the node empty if the new general has no portrait.
	screen.node("nodeSpiritIcon").removeChildren();
	if(const auto portrait = createGeneralPortrait(general, SPIRIT_ICON_SIZE))
		screen.node("nodeSpiritIcon").add(portrait);
	showSpirits(screen.node<Gauge>(places.spirits), screen.node<Label>("ttfSpiritProgress"), general, info);

	render_general_starlv(screen.node("nodeStars"), getGeneralStarLevel(general, info));
	showAttributes(general, info);
	// The skill's level is one above the star level: a general with 0 stars shows the skill at
	// level 1, one with 5 stars at level 6.
	showSkill(general, getGeneralStarLevel(general, info) + 1);
	stage.show(general);

	screen.node("sprNoteUpStar").setVisible(the<GeneralController>().isGeneralCanUpStar(general.id));
	screen.node("sprNoteUpLv").setVisible(the<GeneralController>().isGeneralCanUpLv(general.id));
}

void GeneralPanel::showAttributes(const GeneralRow &general, const GeneralInfo *info)
{
	const bool isOwned = info != nullptr;
	const auto sortedAttributes = sortAttributes(isOwned ? parse_ba_list(info->ba) : general.base_attr_list);
	attributes.set_data(sortedAttributes);

	int level = 1;
	int64_t power = 0, addedHeroPower = 0;
	// The record of an owned general already contains its power. For the others it is calculated
	// from the base attributes, at level 1.
	if(isOwned) {
		level = info->lv;
		power = info->power;
		addedHeroPower = info->add_power;
	} else {
		power = count_ba_attr_list_power(sortedAttributes);
		// The division drops the remainder: a power of 1000 adds 125, and 1007 also adds 125.
		addedHeroPower = power / HERO_POWER_DIVISOR;
	}
	setLabelText(places.level, std::to_string(level));
	setLabelText("ttfGeneralPower", std::to_string(power));
	setLabelText("ttfGeneralAddPower", "+" + std::to_string(addedHeroPower));
}

void GeneralPanel::showSkill(const GeneralRow &general, int level)
{
	if(general.active_skill.empty())
		return; // leaves this part of the screen as it is
	// Only the first skill is shown, even if the row lists several.
	const int skillId = general.active_skill.front();
	const SkillLevelRow *skillLevel = the<SkillCfg>().getSkillLevel(skillId, level);
	const SkillRow *skill = the<SkillCfg>().get(skillId);

	setLabelText("ttfSkillName", skill ? skill->name : "");
	setLabelText("ttfSkillDesc", skillLevel ? skillLevel->desc : "");
	// Each call replaces the handler, so a tap explains the skill shown last. The captured pointer
	// is null if the skill has no row for this level; then a tap only makes its sound.
	screen.node<MenuItem>("btnSkillTips").onTap = [skillLevel](int, MenuItem &) {
		the<SoundManager>().playButtonClickEffect();
		if(skillLevel)
			GeneralSkillInfoUI::showDlg(*skillLevel);
	};

	screen.node("nodeSkillIcon").removeChildren();
	if(const auto icon = getSkillIcon(skillId))
		screen.node("nodeSkillIcon").add(icon);
	else
		cclog("no skillIcon for skill %d", skillId);
}

void GeneralPanel::clear()
{
	for(const char *label : {places.name, places.level, "ttfGeneralPower", "ttfGeneralAddPower", "ttfSpiritProgress"})
		setLabelText(label, "");
	screen.node<Gauge>(places.spirits).setPercent(0);
	attributes.set_data({});
	// Level 0 turns all the stars unlit but leaves them visible.
	render_general_starlv(screen.node("nodeStars"), 0);
	stage.clear();
	screen.node("sprNoteUpStar").setVisible(false);
	screen.node("sprNoteUpLv").setVisible(false);
}

// Sends nothing by itself: the request goes out only when the player accepts the price in the
// alert.
void askGeneralUpStar(const GeneralInfo &info)
{
	// Wait for the reply, since the next star has another price.
	if(the<GameSocket>().isReplyPending(GeneralStarUpgraded::command))
		return;

	const GeneralUpstarRow *nextStar = the<GeneralCfg>().get_base_upstar(info.star_lv + 1);
	// Without a row for the next star there is no price to ask for, so the player gets a message
	// instead of the question.
	if(!nextStar)
		return showFailMsg(text("general.msg_13503_ret_3"));
	const std::string question =
		text("general.general_upstar_confirm", nextStar->spirit_required, nextStar->coin_required);
	// Captures the id by value, because the record behind `info` may have been replaced by the
	// time the player answers.
	showAlert(AlertOKCancel{.content = question,
							.okCallback = [id = info.id] { the<GeneralController>().general_upstar(id); }});
}

// Requests the opposite of the present state. getFightButtonTextKey() uses the same test for the
// button's text, so the two have to stay in step.
void toggleFightingGeneral(const GeneralInfo &info)
{
	the<GeneralController>().general_get_ready(info.id, !fightsBesideHero(info));
}

const char *getFightButtonTextKey(const GeneralInfo &info)
{
	return fightsBesideHero(info) ? "general.rest" : "general.on_camp";
}
