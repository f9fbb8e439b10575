/*
 * Fills a fighter's card from the config tables and, for the player's own generals, from their
 * current data. showDefender() and showGeneral() find the row, level, stars and maximum life, and
 * both leave the drawing to showFighter(). showGeneralAfterFight() builds on showGeneral() and
 * adds the cooldown. If the data isn't found, the fighter's part of the card stays as the layout
 * has it.
 */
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
constexpr Size HEAD_SIZE{72, 72};
constexpr Rgb DEFEATED_COLOR{150, 150, 150};

float getPercent(double value, double limit)
{
	// 300 of 1200 gives 25. Values beyond the limit give 100, and a limit of 0 gives 0 instead of
	// a division by zero.
	return limit > 0 ? std::clamp(100 * value / limit, 0.0, 100.0) : 0;
}

void showFighter(Layout &card, int monster, int level, int stars, float lifePercent)
{
	card.node<Label>("ttfLevel").setText(levelText(level));
	render_general_starlv(card.node("nodeStars"), stars, true);

	// Even a tiny remainder of life is above 0 percent, so such a fighter isn't shown as defeated.
	const bool isDefeated = lifePercent <= 0;
	auto &head = card.node("nodeHead").addNew<Sprite>(getHeadAndHalf(ObjType::eMonster, monster).head);
	head.stretchTo(HEAD_SIZE);
	if(isDefeated)
		head.setColor(DEFEATED_COLOR);
	card.node("sprDead").setVisible(isDefeated);
	card.node("sprLife").setVisible(!isDefeated);
	card.node<Gauge>("gaugeLife").setPercent(lifePercent);
}
}

void showDefender(Layout &card, int monster, int64_t life, bool passed)
{
	const MonsterRow *row = the<MonsterCfg>().get(monster);
	if(row)
		showFighter(card, row->id, row->lvl, row->color, passed ? 0 : getPercent(life, row->hpLim));
}

void showGeneral(Layout &card, int general, int64_t life)
{
	const GeneralRow *row = the<GeneralCfg>().get(general);
	const GeneralInfo *info = the<GeneralController>().get_general_info(general);
	if(row && info)
		showFighter(card, row->monster_id, info->lv, info->star_lv, getPercent(life, info->ba.hpLim));
}

void showGeneralAfterFight(Layout &card, const GeneralAfterFight &general)
{
	showGeneral(card, general.id, general.hp);
	card.node("nodeCD").setVisible(true);
	card.node("sprCD").setVisible(general.cd > 0);

	// The gauge fills as the skill recovers: with 4 of 10 left, it shows 60 percent. A skill
	// without a cooldown counts as ready, at 100.
	const int passedCooldown = general.max_cd - general.cd;
	const float cooldownPercent = general.max_cd > 0 ? getPercent(passedCooldown, general.max_cd) : 100;
	card.node<Gauge>("gaugeCD").setPercent(cooldownPercent);
}
