/*
 * Builds the parts of upgrade screens from sprites and labels, inside nodes that the caller
 * provides. `showPrice` and `showMaterial` compare what the player has with what is needed, and
 * colour the number green or red. They show the amounts of the moment, so call them again after a
 * change, whereas `showBalance` subscribes to changes of the role. `compareAttributes` prepares
 * the list that `showAttributeChanges` draws.
 */
#include "ui/widgets/Growth.h"
#include "core/Enums.h"
#include "core/Format.h"
#include "engine/Label.h"
#include "features/pack/PackController.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "ui/ArtNum.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/RewardText.h"
#include "ui/TipsManager.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int NOTICE_TAG = 7001;
constexpr Rgb CAPTION_ON_PAPER{0x6E, 0x4A, 0x31}, CAPTION_ON_INK{0xC9, 0x9A, 0x5C};

Rgb colorOn(Ground ground, Rgb color)
{
	return ground == Ground::paper ? colorOnLightBackground(color) : colorOnDarkBackground(color);
}

Rgb captionColor(Ground ground)
{
	return ground == Ground::paper ? CAPTION_ON_PAPER : CAPTION_ON_INK;
}

// The anchor is horizontal: with 0 the text starts at the position, with 1 it ends there.
// Vertically it is centred.
Label &addLabel(Node &parent, const std::string &text, float size, Rgb color, Vec2 position, float anchor = 0)
{
	auto &label = parent.addNew<Label>(text, size);
	label.setColor(color);
	label.setAnchor({anchor, 0.5f});
	label.setPosition(position);
	return label;
}

Sprite &addPicture(Node &parent, const std::string &frame, float size, Vec2 position)
{
	auto &sprite = parent.addNew<Sprite>(frame);
	sprite.stretchTo({size, size});
	sprite.setPosition(position);
	return sprite;
}

// Any currency that isn't listed counts as 0, so `canAfford` refuses every positive amount of it.
// `showBalance` treats `ePs` separately.
int64_t getBalance(int currency)
{
	const auto &role = the<RoleController>();
	switch(currency) {
	case RewardType::eGold: return role.get_gold();
	case RewardType::eCoin: return role.get_coin();
	case RewardType::ePrestige: return role.get_prestige();
	case RewardType::eExperience: return role.get_experience();
	case RewardType::eVitality: return role.get_strategy();
	case RewardType::eFightingSpirit: return role.get_fighting_spirit();
	default: return 0;
	}
}
}

void showStars(Node &place, int litCount, StarLook look)
{
	place.removeChildren();
	// Five stars of size 28 have their middles at -56, -28, 0, 28 and 56; four have them at -42,
	// -14, 14 and 42.
	const float middle = (look.total - 1) / 2.f;
	for(int star = 0; star < look.total; star++) {
		// A count above the total lights all stars, and a negative one lights none.
		const char *frame = star < litCount ? look.lit : "common_xingxinghui.png";
		addPicture(place, frame, look.size, {(star - middle) * look.size, 0});
	}
}

void showBalance(Label &label, Node &picture, int currency)
{
	struct Balance {
		// Attached to the label, since `updateLabel` refers to it and must not be called without
		// it. Another `showBalance` for the label replaces the subscription.
		Subscription changes;
	};
	const auto updateLabel = [&label, currency] {
		const auto &role = the<RoleController>();
		if(currency == RewardType::ePs)
			label.setText(fillPlaceholders("%d / %d", {role.get_ps(), role.get_ps_lim()}));
		else
			label.setText(format_currency_num(getBalance(currency)));
	};
	label.attachedData<Balance>().changes = the<Event>().Register(ON_ROLE_ATTR_UPDATED, updateLabel);
	// The event only reports later changes, so the first text is set here.
	updateLabel();
	addCurrencyEffect(picture, currency);
}

bool canAfford(int currency, int64_t amount)
{
	return amount <= getBalance(currency);
}

void showPrice(Node &place, int currency, int64_t amount, Ground ground)
{
	constexpr float PICTURE_SIZE = 30, GAP = 8;
	place.removeChildren();
	// The middle of the picture is at 15, so that it starts at the origin. The amount follows at
	// 30 + 8 = 38.
	addPicture(place, getCurrencySpriteFrameName(currency), PICTURE_SIZE, {PICTURE_SIZE / 2, 0});
	const Rgb color = canAfford(currency, amount) ? Color::GREEN : Color::RED;
	addLabel(place, format_currency_num(amount), 20, colorOn(ground, color), {PICTURE_SIZE + GAP, 0});
}

void showMaterial(Node &place, int goodsId, int neededCount, MaterialLook look)
{
	constexpr float GAP = 12, PLUS_WIDTH = 36;
	place.removeChildren();
	const auto icon = createGoodIcon(goodsId, {.size = {look.icon, look.icon}});
	icon->setPosition(look.icon / 2, 0);
	place.add(icon);

	// The name stands above the owned and the needed amount.
	const float textX = look.icon + GAP, lineOffset = look.icon / 4;
	// The bag is searched even if a count is given, because `value_or` evaluates its argument in
	// any case.
	const int ownedCount = look.ownedCount.value_or(the<PackController>().get_good_num_by_base_good_id(goodsId));
	// With the default icon size of 56, both lines start at 68 and lie 14 units above and below
	// the middle.
	addLabel(place, getGoodName(goodsId), 16, captionColor(look.ground), {textX, lineOffset});
	const Rgb countColor = ownedCount >= neededCount ? Color::GREEN : Color::RED;
	addLabel(place, std::to_string(ownedCount) + "/" + std::to_string(neededCount), 20,
			 colorOn(look.ground, countColor), {textX, -lineOffset});

	// The icon stores this handler itself, so the lambda holds a plain pointer; a shared one would
	// make the icon keep itself alive.
	if(!look.onMore)
		return Button::addClickHandler(*icon, [goodsId, icon = icon.get()] {
			the<TipsManager>().showTips(TipsType::eGoodsGeneral, goodsId, *icon);
		});
	auto &plus = place.addNew<Sprite>("common_more.png");
	// Has to come before `addClickHandler`, because `init` removes existing handlers.
	Button::init(plus, "common_more.png", "common_more_on.png");
	plus.setPosition(look.width - PLUS_WIDTH / 2, 0);
	Button::addClickHandler(plus, look.onMore);
}

// Keeps the order of `current` and appends new attributes, with 0 as their present value. For
// example, {1: 100} and {1: 120, 2: 30} give 100 to 120 for attribute 1 and 0 to 30 for attribute
// 2. An attribute that `next` lacks keeps an empty `next`.
std::vector<AttrChange> compareAttributes(const std::vector<AttrValue> &current, const std::vector<AttrValue> &next)
{
	std::vector<AttrChange> changes;
	for(auto &[attribute, value] : current)
		changes.push_back({attribute, value});

	for(auto &[attribute, value] : next) {
		auto change = std::ranges::find(changes, attribute, &AttrChange::attribute);
		if(change == changes.end()) // a new attribute
			change = changes.insert(change, {attribute});
		// The iterator is valid even after an insertion, since `insert` returned a new one.
		change->next = value;
	}
	return changes;
}

void showAttributeChanges(Node &place, const std::vector<AttrChange> &changes, ChangeLook look)
{
	constexpr float ICON_SIZE = 28, NAME_X = 40;
	// At a width of 300 the current value ends at 174, the arrow is at 207 and the new value ends
	// at 300.
	const float currentRight = look.width * 0.58f, arrowX = look.width * 0.69f; // if there is a new value
	place.removeChildren();
	float y = -look.lineHeight / 2;
	for(auto &change : changes) {
		const std::string iconFrame = BattleAttributeRes(change.attribute);
		// Without an icon the name still starts at `NAME_X`, so the lines stay aligned.
		if(!iconFrame.empty())
			addPicture(place, iconFrame, ICON_SIZE, {ICON_SIZE / 2, y});
		addLabel(place, getBaTypeStr(change.attribute), 17, captionColor(look.ground), {NAME_X, y});

		// With no new value to show, the current one moves to the right edge.
		const float right = change.next ? currentRight : look.width;
		addLabel(place, std::to_string(change.now), 20, colorOn(look.ground, Color::WHITE), {right, y}, 1);
		if(change.next) {
			place.addNew<Sprite>("common_jianto.png").setPosition(arrowX, y);
			addLabel(place, std::to_string(*change.next), 20, colorOn(look.ground, Color::GREEN), {look.width, y}, 1);
		}
		y -= look.lineHeight;
	}
}

void setNoticeVisible(Node &node, bool visible)
{
	constexpr float SCALE = 0.8f, MARGIN = 6;
	constexpr int DEPTH = 10;
	// The tag finds the notice of an earlier call, so a node doesn't get a second one.
	if(Node *notice = node.findChild(NOTICE_TAG))
		return notice->setVisible(visible);
	if(!visible)
		return;
	const auto notice = std::make_shared<Sprite>("common_gantanhao.png");
	notice->setScale(SCALE);
	// Computed only once, so the notice doesn't follow if the node's size changes later.
	notice->setPosition(node.size().width - MARGIN, node.size().height - MARGIN);
	node.add(notice, DEPTH, NOTICE_TAG);
}

void showCombatPower(Node &place, int64_t power)
{
	place.removeChildren();
	const auto digits = getArtNum("common_zhandouli", power);
	digits->setPosition(-digits->size().width / 2, 0);
	place.add(digits);
}
