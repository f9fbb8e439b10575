#pragma once
#include "ui/CombatPower.h"

class Label;
class Node;

// Common parts of upgrade screens: stars, prices, materials, attributes before and after. Functions with a `place`
// replace the contents of that node.
//
//	showStars(node("nodeStar"), info.star);
//	showMaterial(node("nodeMaterial"), row.goods_id, row.num);
//	showPrice(node("nodePrice"), RewardType::eCoin, row.coin);
//	setNoticeVisible(node("btnUpgrade"), canUpgrade());
enum class Ground { paper, ink }; // the background: texts are dark on paper and light on ink

struct StarLook {
	int total = 5;
	const char *lit = "common_xingxingliang.png";
	float size = 28;
};
void showStars(Node &place, int litCount, StarLook look = {}); // a row of stars, centred on the node's position

// Shows how much the player has of a currency (a RewardType). The label stays up to date, and the picture gets a shine.
void showBalance(Label &label, Node &picture, int currency);
bool canAfford(int currency, int64_t amount);
void showPrice(Node &place, int currency, int64_t amount, Ground ground = Ground::paper); // starts at the node's origin

struct MaterialLook {
	Ground ground = Ground::paper;
	float width = 300, icon = 56;
	std::optional<int> ownedCount; // the amount in the bag if left out
	// If this is set, a plus button at the end calls it. Otherwise a tap on the icon opens the material's tooltip.
	std::function<void()> onMore;
};
// Shows a material with its name, the owned and the needed amount.
void showMaterial(Node &place, int goodsId, int neededCount, MaterialLook look = {});

// The current value of an attribute and, if it would change, the new one.
struct AttrChange {
	int attribute = 0; // BattleAttribute
	int64_t now = 0;
	std::optional<int64_t> next;
};
std::vector<AttrChange> compareAttributes(const std::vector<AttrValue> &current, const std::vector<AttrValue> &next);
struct ChangeLook {
	Ground ground = Ground::ink;
	float width = 300, lineHeight = 44;
};
// Lists attributes with their values. The first line is just below the node's position.
void showAttributeChanges(Node &place, const std::vector<AttrChange> &changes, ChangeLook look = {});

// Shows or hides a "!" in the upper right corner, which means that there is something to do. For icons in town, whose
// position is their middle, use `showNotice` in hud/IconMarks.h.
void setNoticeVisible(Node &node, bool visible);
void showCombatPower(Node &place, int64_t power); // in digit images, centred on the node's position
