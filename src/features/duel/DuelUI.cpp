#include "features/duel/DuelUI.h"
#include "battle/BattleEvent.h"
#include "battle/show/HPBarMove.h"
#include "core/Format.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/duel/Duel.h"
#include "features/role/RoleController.h"
#include "hud/BoutClock.h"
#include "hud/Huds.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/Portraits.h"
#include <cmath>

namespace {
constexpr Size HEAD{84, 84};
constexpr float LEVEL_GAP = 8; // beside the name

float percent(double now, double limit)
{
	return limit > 0 ? 100 * now / limit : 0;
}

std::string share(double now, double limit)
{
	return fill("%d/%d", {int64_t(std::floor(now)), int64_t(std::floor(limit))});
}
}

DuelUI::DuelUI() : Hud("ui/duel")
{
	node("nodeTime").make<BoutClock>();
	const Duel *duel = the<SceneFeatures>().current<Duel>();
	numbers = !duel || duel->showsLife();
	const auto &player = the<RoleController>();
	introduce(hero, player.get_name(), player.get_lv(), player.get_career(), player.get_gender());
	if(const MainRole *role = the<Game>().getMainRole()) {
		showLife(hero, role->attr, false);
		showForce(hero, role->attr);
	}
	if(!duel)
		return;
	const Rival &rival = duel->rival;
	introduce(enemy, rival.name, rival.lv, rival.career, rival.gender);
	BattleAttr full;
	full.hp = full.hpLim = rival.battle_attr ? rival.battle_attr->hpLim : 0;
	full.force = full.forceLim = rival.battle_attr ? rival.battle_attr->forceLim : 0;
	showLife(enemy, full, false);
	showForce(enemy, full);
}

// The opponent's side is the hero's in a mirror.
void DuelUI::introduce(Side &side, const std::string &who, int level, int career, int gender)
{
	const bool mirrored = &side == &enemy;
	const Vec2 end{mirrored ? 1.f : 0.f, 0.5f};
	side.life = &node("node" + side.name + "Hp").make<HPBarMove>("duel_life.png", mirrored);
	side.life->setBarAnchor(end);
	side.force = &node("node" + side.name + "Force").make<Gauge>("duel_force.png");
	side.force->mirror(mirrored);
	side.force->setAnchor(end);
	auto &name = node<Label>("ttf" + side.name + "Name"), &lv = node<Label>("ttf" + side.name + "Lv");
	name.setText(who);
	lv.setText(std::to_string(level) + text("common.level"));
	const float beside = name.size().width + LEVEL_GAP;
	lv.setX(name.position().x + (mirrored ? -beside : beside));
	if(const auto head = createRoleHeadSprite(career, gender)) {
		head->stretchTo(HEAD);
		head->mirror(mirrored);
		node("node" + side.name + "Head").add(head);
	}
}

void DuelUI::showLife(const Side &side, const BattleAttr &attr, bool animated)
{
	side.life->setPercentage(percent(attr.hp, attr.hpLim), animated);
	node<Label>("ttf" + side.name + "Hp").setText(numbers ? share(attr.hp, attr.hpLim) : "");
}

void DuelUI::showForce(const Side &side, const BattleAttr &attr)
{
	side.force->setPercent(percent(attr.force, attr.forceLim));
	node<Label>("ttf" + side.name + "Force").setText(share(attr.force, attr.forceLim));
}

// All but lives and force is for the HUD below.
void DuelUI::battleEventListener(const BattleEvent &event)
{
	if(event.type != EventType::eBattleHit && event.type != EventType::eRoleForceUpdate) {
		Hud *below = the<Huds>().at(HudKind::fighting);
		return below && below->visible() ? below->battleEventListener(event) : void();
	}
	if(!event.obj->isHuman())
		return;
	const Side &side = event.obj->getType() == ObjType::eMainRole ? hero : enemy;
	if(!side.life)
		return;
	if(event.type == EventType::eBattleHit)
		showLife(side, event.obj->attr, true);
	else
		showForce(side, event.obj->attr);
}
