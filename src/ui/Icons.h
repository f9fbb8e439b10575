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
	std::optional<GoodIconType::Value> frame; // square if left out, but round for an empty icon
	bool glow = true; // whether equipment of a high quality glows
	bool count = true; // whether a reward's amount is shown in the corner
};

// An icon with its frame, texts and badge. Its position is its middle.
class Icon : public Node {
public:
	explicit Icon(const IconLook &look);

	// Adds a picture that covers the whole icon. `frame` is its name in a sprite sheet. A missing picture shows
	// nothing.
	Sprite &addPicture(const std::string &frame, double depth = 0);
	// Writes into a corner. `horizontal` is -1 for left and 1 for right, `vertical` is -1 for the bottom and 1 for the
	// top.
	Label &addCornerText(const std::string &text, Rgb color, int horizontal, int vertical);

	// The node beside which tips open: the coloured background of goods, or the picture of other icons.
	Sprite *tipsMarker = nullptr;
	Sprite *picture = nullptr; // the picture of goods; to grey out an icon, change this sprite and tipsMarker
	Label *labelNum = nullptr, *labelLv = nullptr;
	Node *extraNode = nullptr; // contains the badge
};

std::shared_ptr<Icon> createIcon(const std::string &frame, IconLook look = {}); // shows any picture of a sprite sheet
std::shared_ptr<Icon> createEmptyIcon(IconLook look = {});
std::shared_ptr<Icon> createGoodIcon(int goodsId, IconLook look = {});
// Shows the strengthening level, such as "+12". With addWing, it includes the bonus of the worn wing.
std::shared_ptr<Icon> createEquipIcon(int goodsId, std::optional<int> level, bool addWing = false, IconLook look = {});
std::shared_ptr<Icon> createCurrencyIcon(int type, IconLook look = {});
std::shared_ptr<Icon> translateRewardItemToSprite(const RewardItem &item, IconLook look = {});

void addGlow(Icon &icon, int quality); // only for the qualities from blue to golden

std::shared_ptr<Sprite> createGood(int goodsId, Size size = {80, 80}); // the picture without a frame
std::shared_ptr<Sprite> qualityIcon2(int quality, Size size); // the overlay on experience books; may be null
std::string getCurrencySpriteFrameName(int typeOrGoodsId); // the small picture beside a price

// Plays a shine on a node. The kind is a currency, "star", "attack", "def" or "hp". Each node has only one such effect.
// Further calls restart it.
void addCurrencyEffect(Node &node, const std::string &kind);
inline void addCurrencyEffect(Node &node, int type)
{
	addCurrencyEffect(node, std::to_string(type));
}

// A row of reward icons that open their tips when tapped. Depending on `align`, the row is centred on the parent's
// position, or begins or ends at that position.
struct RewardLook {
	std::optional<float> gap; // between the icons; if left out, 10 for up to three icons and 0 for more
	Align align = Align::middle;
	bool amounts = true; // whether the icons show amounts
	// For rewards that the player hasn't gained yet: hides amounts, and purple and golden goods glow.
	bool promised = false;
};
std::vector<Node *> showGoodTips(const RewardItems &items, Node &parent, RewardLook look = {});
