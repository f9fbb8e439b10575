#include "hud/SideIcons.h"
#include "battle/show/RoleGraph.h"
#include "engine/Controls.h"
#include "hud/IconMarks.h"
#include "hud/TownIcon.h"
#include "ui/Functions.h"

namespace {
// A tap on an invitation is passed to its feature, without a click sound. A tap on an offer opens `screen`.
constexpr struct Side {
	const char *node;
	int offer;
	const char *screen;
	bool clicks = false;
	std::optional<int> number = {};
	int glow = GLOW;
} ICONS[] = {
	{"menuItemTeamDungeonInvite", TownOffer::TeamDungeonInvite, "MultiCopyUI"},
	{"menuItemTeam3v3Invite", TownOffer::Team3v3Invite, "Team3v3Entry"},
	{"menuItemAbyssInvite", TownOffer::AbyssInvite, "AbyssEntryUI"},
	{"menuItemCampWarInvite", TownOffer::CampWarInvite, "CampWarUI"},
	{"menuItemTenYuanActivity", TownOffer::TenYuan, "TenYuanActivityUI", true, {}, FIXED_GLOW},
	{"menuItemOneYuanActivity", TownOffer::OneYuan, "OneRmbActUI", true, {}, FIXED_GLOW},
	{"menuItemFirstRecharge", TownOffer::FirstRecharge, "ShowActivities", true, 101},
};
constexpr int RECHARGE_PICTURE = 1602;
constexpr Vec2 RECHARGE_PLACE{0, 8}; // puts the animated picture over the chest in the icon

Vec2 within(const Node &icon, float share)
{
	return Vec2{icon.size().width, icon.size().height} * share;
}
}

SideIcons::SideIcons(Hud &town) : town(town)
{
	for(auto &it : ICONS) {
		auto &icon = town.node<MenuItem>(it.node);
		slots.push_back(icon.position());
		icon.onTap = [it](int, MenuItem &) { openFunctionFromTown(it.offer, it.screen, it.number, it.clicks); };
	}
}

void SideIcons::update()
{
	const auto &functions = the<Functions>();
	size_t next = 0;
	for(auto &it : ICONS) {
		Node &icon = town.node(it.node);
		const bool offered = functions.isOpen(it.offer);
		icon.setVisible(offered);
		if(it.offer == TownOffer::FirstRecharge)
			updateFirstRechargeIcon(offered, slots[next]);
		if(!offered)
			continue;
		icon.setPosition(slots[next++]);
		showGlow(icon, true, it.glow, within(icon, 0.5f));
		showNotice(icon, functions.isIconMarked(it.offer), within(icon, 0.8f));
	}
}

void SideIcons::updateFirstRechargeIcon(bool offered, Vec2 at)
{
	Node &place = town.node("nodeFirstRecharge");
	place.setVisible(offered);
	place.setPosition(at + RECHARGE_PLACE);
	if(!offered || !place.children().empty())
		return;
	const auto picture = RoleGraph::create(RECHARGE_PICTURE);
	picture->runAnimation("run");
	place.add(picture);
}

void SideIcons::checkRecommendFriends(bool available)
{
	Node &icon = town.node("menuItemRecommendFriends");
	icon.setVisible(available);
	showGlow(icon, available, GLOW, within(icon, 0.5f));
}
