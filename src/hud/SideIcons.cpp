/*
 * Packs the icons of the open offers together without gaps. The constructor stores each icon's
 * place from the layout as a slot, in the order of ICONS, and sets what a tap does. Each update()
 * then deals the slots out again from the first one, so the order of ICONS is also the order on
 * the screen. The slots must be read before the first update(), since that moves the icons.
 */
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
	bool playsClickSound = false;
	std::optional<int> screenArg = {};
	int glowMark = GLOW;
} ICONS[] = {
	{"menuItemTeamDungeonInvite", TownOffer::TeamDungeonInvite, "MultiCopyUI"},
	{"menuItemTeam3v3Invite", TownOffer::Team3v3Invite, "Team3v3Entry"},
	{"menuItemAbyssInvite", TownOffer::AbyssInvite, "AbyssEntryUI"},
	{"menuItemCampWarInvite", TownOffer::CampWarInvite, "CampWarUI"},
	{"menuItemTenYuanActivity", TownOffer::TenYuan, "TenYuanActivityUI", true, {}, FIXED_GLOW},
	{"menuItemOneYuanActivity", TownOffer::OneYuan, "OneRmbActUI", true, {}, FIXED_GLOW},
	{"menuItemFirstRecharge", TownOffer::FirstRecharge, "ShowActivities", true, 101},
};

// A point on the icon's diagonal: 0 is the lower left corner, and 1 the upper right one.
Vec2 getPointOnIcon(const Node &icon, float fraction)
{
	// For an icon of 100 x 100, the fraction 0.8 gives the point (80, 80), near the upper right
	// corner.
	return Vec2{icon.size().width, icon.size().height} * fraction;
}
}

SideIcons::SideIcons(Hud &town) : town(town)
{
	for(auto &row : ICONS) {
		auto &icon = town.node<MenuItem>(row.node);
		slots.push_back(icon.position());
		// Captures a copy of the row, so the action doesn't depend on the loop's reference.
		icon.onTap = [row](int, MenuItem &) {
			openFunctionFromTown(row.offer, row.screen, row.screenArg, row.playsClickSound);
		};
	}
}

void SideIcons::update()
{
	const auto &functions = the<Functions>();
	size_t usedSlots = 0;
	for(auto &row : ICONS) {
		Node &icon = town.node(row.node);
		const bool isOffered = functions.isOpen(row.offer);
		icon.setVisible(isOffered);
		// Called before closed offers are skipped, because the animated picture is a separate node
		// that must be hidden too. The index is in range even then: no more slots are used than
		// rows came before.
		if(row.offer == TownOffer::FirstRecharge)
			updateFirstRechargeIcon(isOffered, slots[usedSlots]);
		if(!isOffered)
			continue;

		// If only the second and the fourth offer are open, they get slots 0 and 1.
		icon.setPosition(slots[usedSlots]);
		usedSlots++;
		showGlow(icon, true, row.glowMark, getPointOnIcon(icon, 0.5f));
		showNotice(icon, functions.isIconMarked(row.offer), getPointOnIcon(icon, 0.8f));
	}
}

void SideIcons::updateFirstRechargeIcon(bool isOffered, Vec2 iconPosition)
{
	constexpr int ANIMATED_PICTURE = 1602;
	constexpr Vec2 OFFSET{0, 8}; // puts the animated picture over the chest in the icon
	Node &place = town.node("nodeFirstRecharge");
	place.setVisible(isOffered);
	place.setPosition(iconPosition + OFFSET);
	// The picture is created when the offer is first shown. Later calls find it among the children
	// and only move, show or hide its node.
	if(!isOffered || !place.children().empty())
		return;
	const auto picture = RoleGraph::create(ANIMATED_PICTURE);
	picture->runAnimation("run");
	place.add(picture);
}

void SideIcons::checkRecommendFriends(bool available)
{
	// This icon isn't in ICONS, so it takes no slot and keeps its own place.
	Node &icon = town.node("menuItemRecommendFriends");
	icon.setVisible(available);
	showGlow(icon, available, GLOW, getPointOnIcon(icon, 0.5f));
}
