#pragma once
#include "ui/CombatPower.h"

class Label;
class Node;

// Common parts of upgrade screens: stars, prices, materials, attributes before and after. Functions with a `place`
// replace the contents of that node.
//
//	showStars(node("nodeStar"), info.star);
//	showNeed(node("nodeMaterial"), row.goods_id, row.num);
//	showPrice(node("nodePrice"), RewardType::eCoin, row.coin);
//	setNotice(node("btnUpgrade"), canUpgrade());
enum class Ground { paper, ink }; // the background: texts are dark on paper and light on ink

struct StarLook {
	int of = 5;
	const char *lit = "common_xingxingliang.png";
	float size = 28;
};
void showStars(Node &place, int lit, StarLook look = {}); // a row of stars, centred on the node's position

// Shows how much the player has of a currency (a RewardType). The label stays up to date, and the picture gets a shine.
void showBalance(Label &label, Node &picture, int currency);
bool affords(int currency, int64_t amount);
void showPrice(Node &place, int currency, int64_t amount, Ground ground = Ground::paper); // starts at the node's origin

// A material with its name, the owned and the needed amount. With `more`, a plus button at the end calls this function.
// Without `more`, tapping the icon opens the material's tips.
struct NeedLook {
	Ground ground = Ground::paper;
	float width = 300, icon = 56;
	std::optional<int> have; // the amount in the bag if left out
	std::function<void()> more;
};
void showNeed(Node &place, int goodsId, int need, NeedLook look = {});

// A list of attributes with their current values and, if they would change, the new ones. The first line is at the top,
// just below the node's position.
struct AttrChange {
	int attribute = 0; // BattleAttribute
	int64_t now = 0;
	std::optional<int64_t> next;
};
std::vector<AttrChange> changesBetween(const std::vector<AttrValue> &now, const std::vector<AttrValue> &next);
struct ChangeLook {
	Ground ground = Ground::ink;
	float width = 300, pitch = 44;
};
void showChanges(Node &place, const std::vector<AttrChange> &changes, ChangeLook look = {});

void setNotice(Node &on, bool to); // shows or hides a "!" in the upper right corner: there is something to do
void showPower(Node &place, int64_t power); // in digit images, centred on the node's position
