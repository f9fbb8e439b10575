#include "features/expedition/FighterCard.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/MonsterCfg.h"
#include "engine/Gauge.h"
#include "engine/Label.h"
#include "engine/Layout.h"
#include "features/expedition/ExpeditionFight.h"
#include "features/general/GeneralLook.h"
#include "ui/Formats.h"
#include "ui/Portraits.h"

namespace {
constexpr Size HEAD{72, 72};
constexpr Rgb GREY{150, 150, 150};

float percent(double now, double limit)
{
	return limit > 0 ? std::clamp(100 * now / limit, 0.0, 100.0) : 0;
}

void show(Layout &card, int monster, int level, int stars, float life)
{
	const bool dead = life <= 0;
	card.node<Label>("ttfLevel").setText(levelText(level));
	render_general_starlv(card.node("nodeStars"), stars, true);
	auto &head = card.node("nodeHead").addNew<Sprite>(getHeadAndHalf(ObjType::eMonster, monster).head);
	head.stretchTo(HEAD);
	if(dead)
		head.setColor(GREY);
	card.node("sprDead").setVisible(dead);
	card.node("sprLife").setVisible(!dead);
	card.node<Gauge>("gaugeLife").setPercent(life);
}
}

void showDefender(Layout &card, int monster, int64_t life, bool passed)
{
	if(const MonsterRow *row = the<MonsterCfg>().get(monster))
		show(card, row->id, row->lvl, row->color, passed ? 0 : percent(life, row->hpLim));
}

void showGeneral(Layout &card, int general, int64_t life)
{
	const GeneralRow *row = the<GeneralCfg>().get(general);
	const GeneralInfo *his = the<GeneralController>().get_general_info(general);
	if(row && his)
		show(card, row->monster_id, his->lv, his->star_lv, percent(life, his->ba.hpLim));
}

void showSurvivor(Layout &card, const ExpeditionSurvivor &general)
{
	showGeneral(card, general.id, general.hp);
	card.node("nodeCD").setVisible(true);
	card.node("sprCD").setVisible(general.cd > 0);
	card.node<Gauge>("gaugeCD").setPercent(general.max_cd > 0 ? percent(general.max_cd - general.cd, general.max_cd)
															  : 100);
}
