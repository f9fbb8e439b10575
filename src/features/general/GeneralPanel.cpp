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
constexpr float SPIRIT_ICON = 40, BESIDE_NAME = 30;
constexpr int SHARE = 8; // one eighth of a general's power is added to the hero's
}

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
	auto &career = screen.node<Sprite>("careerIcon");
	career.setFrame(get_career_icon_res(general.career));
	career.setX(name.position().x + name.size().width + BESIDE_NAME);
	screen.node("nodeSpiritIcon").removeChildren();
	if(const auto head = createGeneralPortrait(general, SPIRIT_ICON))
		screen.node("nodeSpiritIcon").add(head);
	showSpirits(screen.node<Gauge>(places.spirits), screen.node<Label>("ttfSpiritProgress"), general, info);
	render_general_starlv(screen.node("nodeStars"), getGeneralStarLevel(general, info));
	showAttributes(general, info);
	showSkill(general, getGeneralStarLevel(general, info) + 1);
	stage.show(general);
	screen.node("sprNoteUpStar").setVisible(the<GeneralController>().isGeneralCanUpStar(general.id));
	screen.node("sprNoteUpLv").setVisible(the<GeneralController>().isGeneralCanUpLv(general.id));
}

void GeneralPanel::showAttributes(const GeneralRow &general, const GeneralInfo *info)
{
	const auto all = sortAttributes(info ? parse_ba_list(info->ba) : general.base_attr_list);
	const int64_t power = info ? info->power : count_ba_attr_list_power(all);
	attributes.set_data(all);
	setLabelText(places.level, std::to_string(info ? info->lv : 1));
	setLabelText("ttfGeneralPower", std::to_string(power));
	setLabelText("ttfGeneralAddPower", "+" + std::to_string(info ? info->add_power : power / SHARE));
}

void GeneralPanel::showSkill(const GeneralRow &general, int level)
{
	if(general.active_skill.empty())
		return;
	const int id = general.active_skill.front();
	const SkillLevelRow *row = the<SkillCfg>().getSkillLevel(id, level);
	const SkillRow *skill = the<SkillCfg>().get(id);
	setLabelText("ttfSkillName", skill ? skill->name : "");
	setLabelText("ttfSkillDesc", row ? row->desc : "");
	screen.node<MenuItem>("btnSkillTips").onTap = [row](int, MenuItem &) {
		the<SoundManager>().playButtonClickEffect();
		if(row)
			GeneralSkillInfoUI::showDlg(*row);
	};
	screen.node("nodeSkillIcon").removeChildren();
	if(const auto icon = getSkillIcon(id))
		screen.node("nodeSkillIcon").add(icon);
	else
		cclog("no skillIcon for skill %d", id);
}

void GeneralPanel::clear()
{
	for(const char *label : {places.name, places.level, "ttfGeneralPower", "ttfGeneralAddPower", "ttfSpiritProgress"})
		setLabelText(label, "");
	screen.node<Gauge>(places.spirits).setPercent(0);
	attributes.set_data({});
	render_general_starlv(screen.node("nodeStars"), 0);
	stage.clear();
	screen.node("sprNoteUpStar").setVisible(false);
	screen.node("sprNoteUpLv").setVisible(false);
}

void askGeneralUpStar(const GeneralInfo &info)
{
	// Wait for the reply, since the next star has another price.
	if(the<GameSocket>().isReplyPending(SCMD13503::command))
		return;
	const GeneralUpstarRow *next = the<GeneralCfg>().get_base_upstar(info.star_lv + 1);
	if(!next)
		return showFailMsg(text("general.msg_13503_ret_3"));
	showAlert(
		AlertOKCancel{.content = text("general.general_upstar_confirm", next->spirit_required, next->coin_required),
					  .okCallback = [id = info.id] { the<GeneralController>().general_upstar(id); }});
}

void toggleFightingGeneral(const GeneralInfo &info)
{
	the<GeneralController>().general_get_ready(info.id, info.fight != 1);
}

const char *getFightButtonTextKey(const GeneralInfo &info)
{
	return info.fight == 1 ? "general.rest" : "general.on_camp";
}
