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
constexpr Rgb UMBER{0x6E, 0x4A, 0x31}, DUSK{0xC9, 0x9A, 0x5C};

Rgb colorOn(Ground ground, Rgb pure)
{
	return ground == Ground::paper ? colorOnLightBackground(pure) : colorOnDarkBackground(pure);
}

Rgb captionColor(Ground ground)
{
	return ground == Ground::paper ? UMBER : DUSK;
}

Label &addLabel(Node &on, const std::string &words, float size, Rgb color, Vec2 at, float anchor = 0)
{
	auto &label = on.addNew<Label>(words, size);
	label.setColor(color);
	label.setAnchor({anchor, 0.5f});
	label.setPosition(at);
	return label;
}

Sprite &picture(Node &on, const std::string &frame, float size, Vec2 at)
{
	auto &sprite = on.addNew<Sprite>(frame);
	sprite.stretchTo({size, size});
	sprite.setPosition(at);
	return sprite;
}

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
	for(int star = 0; star < look.total; star++)
		picture(place, star < litCount ? look.lit : "common_xingxinghui.png", look.size,
				{(star - (look.total - 1) / 2.f) * look.size, 0});
}

void showBalance(Label &label, Node &picture, int currency)
{
	struct Balance {
		Subscription changes;
	};
	const auto tell = [&label, currency] {
		const auto &role = the<RoleController>();
		label.setText(currency == RewardType::ePs ? fillPlaceholders("%d / %d", {role.get_ps(), role.get_ps_lim()})
												  : format_currency_num(getBalance(currency)));
	};
	label.attachedData<Balance>().changes = the<Event>().Register(ON_ROLE_ATTR_UPDATED, tell);
	tell();
	addCurrencyEffect(picture, currency);
}

bool canAfford(int currency, int64_t amount)
{
	return amount <= getBalance(currency);
}

void showPrice(Node &place, int currency, int64_t amount, Ground ground)
{
	constexpr float PICTURE = 30, GAP = 8;
	place.removeChildren();
	picture(place, getCurrencySpriteFrameName(currency), PICTURE, {PICTURE / 2, 0});
	addLabel(place, format_currency_num(amount), 20,
			 colorOn(ground, canAfford(currency, amount) ? Color::GREEN : Color::RED), {PICTURE + GAP, 0});
}

void showMaterial(Node &place, int goodsId, int neededCount, MaterialLook look)
{
	constexpr float GAP = 12, PLUS = 36;
	place.removeChildren();
	const auto icon = createGoodIcon(goodsId, {.size = {look.icon, look.icon}});
	icon->setPosition(look.icon / 2, 0);
	place.add(icon);
	const float left = look.icon + GAP, line = look.icon / 4;
	const int have = look.ownedCount.value_or(the<PackController>().get_good_num_by_base_good_id(goodsId));
	addLabel(place, getGoodName(goodsId), 16, captionColor(look.ground), {left, line});
	addLabel(place, std::to_string(have) + "/" + std::to_string(neededCount), 20,
			 colorOn(look.ground, have >= neededCount ? Color::GREEN : Color::RED), {left, -line});
	if(!look.onMore)
		return Button::addClickHandler(*icon, [goodsId, icon = icon.get()] {
			the<TipsManager>().showTips(TipsType::eGoodsGeneral, goodsId, *icon);
		});
	auto &plus = place.addNew<Sprite>("common_more.png");
	Button::init(plus, "common_more.png", "common_more_on.png");
	plus.setPosition(look.width - PLUS / 2, 0);
	Button::addClickHandler(plus, look.onMore);
}

std::vector<AttrChange> compareAttributes(const std::vector<AttrValue> &current, const std::vector<AttrValue> &next)
{
	std::vector<AttrChange> changes;
	for(auto &[attribute, value] : current)
		changes.push_back({attribute, value});
	for(auto &[attribute, value] : next) {
		const auto same = [&](auto &change) { return change.attribute == attribute; };
		auto it = std::ranges::find_if(changes, same);
		if(it == changes.end())
			it = changes.insert(it, {attribute});
		it->next = value;
	}
	return changes;
}

void showAttributeChanges(Node &place, const std::vector<AttrChange> &changes, ChangeLook look)
{
	constexpr float ICON = 28, TEXT = 40;
	place.removeChildren();
	float y = -look.lineHeight / 2;
	for(auto &change : changes) {
		if(const std::string frame = BattleAttributeRes(change.attribute); !frame.empty())
			picture(place, frame, ICON, {ICON / 2, y});
		addLabel(place, getBaTypeStr(change.attribute), 17, captionColor(look.ground), {TEXT, y});
		const float right = change.next ? look.width * 0.58f : look.width;
		addLabel(place, std::to_string(change.now), 20, colorOn(look.ground, Color::WHITE), {right, y}, 1);
		if(change.next) {
			place.addNew<Sprite>("common_jianto.png").setPosition(look.width * 0.69f, y);
			addLabel(place, std::to_string(*change.next), 20, colorOn(look.ground, Color::GREEN), {look.width, y}, 1);
		}
		y -= look.lineHeight;
	}
}

void setNoticeVisible(Node &node, bool visible)
{
	Node *seal = node.findChild(NOTICE_TAG);
	if(!seal && visible) {
		const auto made = std::make_shared<Sprite>("common_gantanhao.png");
		made->setScale(0.8f);
		made->setPosition(node.size().width - 6, node.size().height - 6);
		node.add(made, 10, NOTICE_TAG);
	} else if(seal)
		seal->setVisible(visible);
}

void showCombatPower(Node &place, int64_t power)
{
	place.removeChildren();
	const auto digits = getArtNum("common_zhandouli", power);
	digits->setPosition(-digits->size().width / 2, 0);
	place.add(digits);
}
