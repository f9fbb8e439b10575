#pragma once
#include "ui/CombatPower.h"

class Label;
class Node;

// What screens that raise something show alike: stars, prices, materials, values before and after. Each function fills
// the place that it is given, instead of what was there before.
//
//	showStars(node("nodeStar"), info.star);
//	showNeed(node("nodeMaterial"), row.goods_id, row.num);
//	showPrice(node("nodePrice"), RewardType::eCoin, row.coin);
//	setNotice(node("btnUpgrade"), canUpgrade());
enum class Ground { paper, ink }; // what texts lie on: they are dark on paper, and light on ink

struct StarLook {
	int of = 5;
	const char *lit = "common_xingxingliang.png";
	float size = 28;
};
void showStars(Node &place, int lit, StarLook look = {}); // in a row round the place

// What the player has of a currency, a RewardType: the label tells it as long as it lives, and the picture shines.
void showBalance(Label &label, Node &picture, int currency);
bool affords(int currency, int64_t amount);
void showPrice(Node &place, int currency, int64_t amount, Ground ground = Ground::paper); // from the place to the right

// A material with its name and how many of the needed ones there are, from the place to the right. With `more`
// there is a plus behind them; without it a tap on the icon tells what it is.
struct NeedLook {
	Ground ground = Ground::paper;
	float width = 300, icon = 56;
	std::optional<int> have; // in the bag when left out
	std::function<void()> more;
};
void showNeed(Node &place, int goodsId, int need, NeedLook look = {});

// Attributes as they are and, where something would change them, as they would be: a row for each, from the place down.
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

void setNotice(Node &on, bool to); // the seal in its upper right corner: there is something to do
void showPower(Node &place, int64_t power); // in cut digits, round the place
