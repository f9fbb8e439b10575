#pragma once
#include "core/Enums.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "ui/RewardText.h"
#include <optional>

// Pictures of goods, rewards and currencies in their frames:
//
//	node("nodeEquip").add(createEquipIcon(item.goods_id, item.stren_lv));
//	node("nodeCost").add(createGoodIcon(goodsId, {.size = {62, 62}}));
struct IconLook {
	Size size{80, 80};
	std::optional<GoodIconType::Value> frame; // a square one when left out; a round one of an empty icon
	bool glow = true; // of good equipment
	bool count = true; // of a reward, in its corner
};

// The icon's place is its middle.
class Icon : public Node {
public:
	explicit Icon(const IconLook &look);

	Sprite &lay(const std::string &frame, double depth = 0); // over its whole size; shows nothing when it is missing
	// In a corner: -1 left or bottom, 1 right or top.
	Label &write(const std::string &text, Rgb color, int across, int up);

	Sprite *tipsMarker = nullptr; // the pane of goods, the picture of others; tips stand beside it
	Sprite *picture = nullptr; // of goods; a screen greys it with its pane
	Label *labelNum = nullptr, *labelLv = nullptr;
	Node *extraNode = nullptr; // its badge
};

std::shared_ptr<Icon> createIcon(const std::string &frame, IconLook look = {}); // any picture
std::shared_ptr<Icon> createEmptyIcon(IconLook look = {});
std::shared_ptr<Icon> createGoodIcon(int goodsId, IconLook look = {});
// With its strengthen level, "+12"; the worn wing may add to it.
std::shared_ptr<Icon> createEquipIcon(int goodsId, std::optional<int> level, bool addWing = false, IconLook look = {});
std::shared_ptr<Icon> createCurrencyIcon(int type, IconLook look = {});
std::shared_ptr<Icon> translateRewardItemToSprite(const RewardItem &item, IconLook look = {});

void addGlow(Icon &icon, int quality); // blue to golden; others have none

std::shared_ptr<Sprite> createGood(int goodsId, Size size = {80, 80}); // the picture alone
std::shared_ptr<Sprite> qualityIcon2(int color, Size size); // what lies on experience books; may be null
std::string getCurrencySpriteFrameName(int typeOrGoodsId); // the small picture beside a price

// Plays the shine of a currency, or "star", "attack", "def", "hp", on a node; made once for each.
void addCurrencyEffect(Node &node, const std::string &kind);
inline void addCurrencyEffect(Node &node, int type)
{
	addCurrencyEffect(node, std::to_string(type));
}

// A row of rewards whose taps tell what they are, round the place of its parent or from there to one side.
struct RewardLook {
	std::optional<float> gap; // 10 for up to three, then 0
	Align align = Align::middle;
	bool promised = false; // not gained yet: without numbers, and the purple and golden ones shine
};
std::vector<Node *> showGoodTips(const RewardItems &items, Node &parent, RewardLook how = {});
