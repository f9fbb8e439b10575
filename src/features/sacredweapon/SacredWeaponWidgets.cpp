/*
 * Builds the pictures, star rows and tips that the sacred weapon screens have in common, out of
 * config rows and the player's weapon data. The functions keep no state of their own and draw into
 * the node they are given. Stars and level are added on top of existing content, so they must come
 * after showWeaponIcon(), which clears the node.
 */
#include "features/sacredweapon/SacredWeaponWidgets.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/AlertCfg.h"
#include "config/tables/SacredWeaponCfg.h"
#include "config/tables/SkillCfg.h"
#include "engine/Label.h"
#include "features/sacredweapon/SacredWeaponRules.h"
#include "net/messages/pt_15.h"
#include "ui/Icons.h"
#include "ui/LackOfRes.h"
#include "ui/Portraits.h"
#include "ui/TipsManager.h"
#include "ui/widgets/Growth.h"

std::shared_ptr<Sprite> get_icon(int icon)
{
	// The sheet has to be registered before its frames can be found.
	the<Frames>().addSheet("images/sacredWeaponIcons/sacred_weapon");
	const std::string frame = std::to_string(icon) + ".png";
	if(!the<Frames>().find(frame))
		return nullptr;
	return std::make_shared<Sprite>(frame);
}

void showWeaponIcon(Node &parent, const SacredWeaponRow &weapon, float size)
{
	constexpr float PICTURE_SIZE = 80;
	// Cleared even if the picture turns out to be missing, so no other weapon's icon stays behind.
	parent.removeChildren();
	if(const auto icon = get_icon(weapon.icon)) {
		// A size of 72 gives a scale of 0.9.
		icon->setScale(size / PICTURE_SIZE);
		parent.add(icon);
	}
}

void addStarsAndLevel(Node &parent, const DATA_SACRED_WEAPON &weapon, float size, bool levelOnRight)
{
	auto &stars = parent.addNew<Node>();
	stars.setPosition(0, -size * 0.42f);
	// The total equals the stars reached, so no unlit stars are drawn. An icon of 72 gets stars of
	// 14.4.
	showStars(stars, weapon.star, {.total = weapon.star, .size = size / 5});

	if(weapon.level <= 0)
		return;
	auto &level = parent.addNew<Label>("+" + std::to_string(weapon.level), TextStyle{.size = 18, .outline = 2});
	level.setPosition(size * (levelOnRight ? 0.45f : -0.36f), size * 0.38f);
}

void showWeaponFigure(Node &parent, const SacredWeaponRow &weapon, float scale)
{
	parent.removeChildren();
	const auto figure = SceneEffect::create(weapon.res_id, {.removes = false, .movement = "stand"});
	figure->setScale(scale);
	parent.add(figure);
}

void showWeaponSkill(Node &parent, const SacredWeaponRow &weapon, float scale)
{
	parent.removeChildren();
	std::shared_ptr<Node> icon = getSkillIcon(weapon.skill_id);
	// A weapon without a skill picture still shows an empty frame.
	if(!icon)
		icon = createEmptyIcon({.frame = GoodIconType::eRect});
	icon->setScale(scale);
	parent.add(icon);
}

std::string toVerticalText(std::string_view name)
{
	std::string column;
	for(const char byte : name) {
		const bool startsCharacter = (byte & 0xC0) != 0x80; // all further bytes in UTF-8 begin with the bits 10
		// The first character gets no break before it, so "aé" becomes "a", a break and "é", whose
		// second byte is simply appended.
		if(startsCharacter && !column.empty())
			column += '\n';
		column += byte;
	}
	return column;
}

void showWeaponSkillTip(const SacredWeaponRow &weapon, const DATA_SACRED_WEAPON *ownWeapon, const Node &anchor)
{
	const SkillRow *skill = the<SkillCfg>().get(weapon.skill_id);
	if(!skill)
		return;
	// The skill's level is the number of stars; a weapon that the player lacks counts as level 0
	// and outside any slot.
	const int level = ownWeapon ? ownWeapon->star : 0;
	const bool isInSlot = ownWeapon && ownWeapon->slot > 0;
	the<TipsManager>().showTips(TipsType::eSkill, TipSkill{skill, level, isInSlot}, anchor);
}

void showSpiritSources(int weaponId)
{
	const int spirit = getStarSpiritId(weaponId);
	// A spirit without its own entry falls back to the general entry for sacred weapon goods.
	const bool hasOwnSources = the<AlertCfg>().getLackOfResCfg(spirit);
	showLackOfResCfgAlert(hasOwnSources ? spirit : int(GoodType::eSacredWeaponGoods));
}
