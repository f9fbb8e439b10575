/*
 * Lists the owned weapons and the missing ones as cards, along with the suit bonuses and the sums
 * of the attributes. onPullData requests the weapons, initUI creates the two scroll views, and
 * refresh fills them from the controller, so initUI must have run before it. A card opens the
 * screen to upgrade or to activate its weapon. The cards are drawn anew as a whole, since a change
 * can move a weapon to the other group.
 */
#include "features/sacredweapon/SacredWeaponUI.h"
#include "config/tables/SacredWeaponCfg.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "engine/Gauge.h"
#include "engine/ScrollView.h"
#include "features/sacredweapon/SacredWeaponActivateUI.h"
#include "features/sacredweapon/SacredWeaponBagUI.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/sacredweapon/SacredWeaponSkillSettingUI.h"
#include "features/sacredweapon/SacredWeaponUpgradeUI.h"
#include "features/sacredweapon/SacredWeaponWidgets.h"
#include "hud/NoticeEvents.h"
#include "ui/ArtNum.h"
#include "ui/Icons.h"
#include "ui/Redraw.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int CARD_COLUMNS = 2;
// The row heights include the gap between the cards, which addWeaponCards takes off the card's own
// size.
constexpr float COLUMN_WIDTH = 288, OWNED_ROW_HEIGHT = 184, MISSING_ROW_HEIGHT = 148, SEPARATOR_HEIGHT = 44;
constexpr float SUIT_GAP = 12;

// The types of bonuses in the table: for a number of weapons, or for the sum of their levels or stars.
enum SuitType { BY_WEAPONS = 1, BY_LEVELS, BY_STARS };
constexpr const char *SUIT_TIPS[] = {"sacred_weapon.suit_num_tip", "sacred_weapon.suit_level_tip",
									 "sacred_weapon.suit_star_tip"}; // by SuitType

void openWeapon(int id)
{
	// Looked up on the tap, not when the card is drawn, so a weapon activated since then opens the
	// right screen.
	if(the<SacredWeaponController>().get_sacred_weapon_info(id))
		SacredWeaponUpgradeUI::showDlg(id);
	else
		SacredWeaponActivateUI::showDlg(id);
}

float getCardsHeight(size_t cards, float rowHeight)
{
	// The division comes first and drops the fraction, so 5 cards give 6 / 2 = 3 rows, which are
	// 552 high for owned weapons.
	return (cards + CARD_COLUMNS - 1) / CARD_COLUMNS * rowHeight;
}

// Lists the bonuses of one type, and how far the player is with each. `progress` is what the player has of the
// required weapons, levels or stars.
std::shared_ptr<Node> createSuitPanel(SuitType type, int progress, float width)
{
	constexpr float TITLE_HEIGHT = 46, ROW_HEIGHT = 32;
	constexpr Rgb INACTIVE_COLOR{0x9A, 0x84, 0x68};
	const auto rows = the<SacredWeaponCfg>().get_suit_by_type(type);
	const Size size{width, TITLE_HEIGHT + ROW_HEIGHT * rows.size() + SUIT_GAP};
	const auto panel = Layout::load("ui/sacredWeapon/suit", {}, size);
	panel->node<Label>("ttfTitle").setText(text("sacred_weapon.sacred_suit_title" + std::to_string(type)));

	// This is the middle of a row, as the labels are centred vertically. With 4 rows the panel is
	// 46 + 128 + 12 = 186 high, and the first row is at 186 - 46 - 16 = 124.
	float y = size.height - TITLE_HEIGHT - ROW_HEIGHT / 2;
	for(auto *row : rows) {
		const bool isActive = the<SacredWeaponController>().isSuitBonusActive(row->id);
		std::string bonus;
		if(!row->attr_add.empty())
			bonus = fillPlaceholders("%s:+%d", {getBaTypeStr(row->attr_add[0].type), row->attr_add[0].value});
		// An active bonus shows its requirement as just met, such as 3 of 3 for a player with 5
		// weapons.
		const int shownProgress = isActive ? row->required_num : progress;
		const std::string requirement = text(SUIT_TIPS[type - 1], shownProgress, row->required_num);

		const auto addLabel = [&](const std::string &value, float anchorX, float x) {
			auto &label = panel->root()->addNew<Label>(value, 16);
			label.setColor(isActive ? colorOnDarkBackground(Color::GREEN) : INACTIVE_COLOR);
			label.setAnchor({anchorX, 0.5f});
			label.setPosition(x, y);
		};
		addLabel(requirement, 0, 18);
		addLabel(bonus, 1, size.width - 16);
		y -= ROW_HEIGHT;
	}
	return panel->root();
}
}

std::vector<int> SacredWeaponUI::onPullData()
{
	// The query is answered with a SacredWeaponList, hence the command numbers of that message.
	the<SacredWeaponController>().query_info();
	return replyCommandNumbers<SacredWeaponList>();
}

void SacredWeaponUI::initUI()
{
	onButton("onSkillOrder", [] { SacredWeaponSkillSettingUI::showDlg(); });
	onButton("onBag", [] { SacredWeaponBagUI::showDlg(); });
	weapons = &node("nodeWeapons").addNew<ScrollView>(node("nodeWeapons").size());
	suits = &node("nodeSuits").addNew<ScrollView>(node("nodeSuits").size());

	addCurrencyEffect(node("nodeAttackEffect"), "attack");
	addCurrencyEffect(node("nodeDefEffect"), "def");
	addCurrencyEffect(node("nodeHpEffect"), "hp");

	// Update the weapons when the player wins missing goods in the lottery, which can open on top of this screen.
	keepSubscription(the<Event>().Register(ON_CHECK_NOTICE_UPDATE, [this] {
		redraw(weapons->container(), [this] {
			// showWeapons sets the scroll position back to its start, so the player's own is kept
			// across it.
			const Vec2 scrollOffset = weapons->offset();
			showWeapons();
			weapons->setOffset(scrollOffset);
		});
	}));
}

void SacredWeaponUI::refresh()
{
	showWeapons();
	showSuits();

	const auto &attributes = the<SacredWeaponController>().get_battle_attribute();
	const std::pair<const char *, int64_t> numbers[] = {
		{"nodeHp", attributes.hp}, {"nodeDefence", attributes.total_defence}, {"nodeAttack", attributes.total_attack}};
	for(auto &[parent, number] : numbers) {
		node(parent).removeChildren();
		node(parent).add(getArtNum("common_zhandouli", number));
	}

	node("sprNoteSkill").setVisible(check_weapon_can_setting());
}

// `what` is the id of an inactive weapon, or "btnSkillOrder" for the button of the skill slots. Returns null once the
// weapon is active or while the player can't fill a skill slot.
Node *SacredWeaponUI::findTutorialTarget(const std::string &what)
{
	if(what == "btnSkillOrder")
		return check_weapon_can_setting() ? &node(what) : nullptr;

	// Any other text must start with a number, or std::stoi throws.
	const int weaponId = std::stoi(what);
	const auto cards = weapons->container().children();
	const auto card = std::ranges::find(cards, weaponId, &Node::tag);
	const bool isActive = the<SacredWeaponController>().get_sacred_weapon_info(weaponId) != nullptr;
	return card == cards.end() || isActive ? nullptr : *card;
}

void SacredWeaponUI::showWeapons()
{
	const auto [owned, missing] = sortWeapons();
	// 3 owned and 2 missing weapons need 2 * 184 + 44 + 148 = 560. The content is never lower than
	// the view, so that a few cards start at its upper edge.
	float cardsHeight = getCardsHeight(owned.size(), OWNED_ROW_HEIGHT);
	if(!missing.empty())
		cardsHeight += SEPARATOR_HEIGHT + getCardsHeight(missing.size(), MISSING_ROW_HEIGHT);
	const Size view = weapons->viewSize();
	const float contentHeight = std::max(view.height, cardsHeight);

	Node &content = weapons->container();
	content.removeChildren();
	weapons->setContentSize({view.width, contentHeight});
	// Without owned weapons `top` stays at the content's height, so the separator comes first.
	float top = addWeaponCards(owned, true, contentHeight);
	if(!missing.empty()) {
		top -= SEPARATOR_HEIGHT;
		const auto separator = Layout::load("ui/sacredWeapon/separator", {}, {view.width, SEPARATOR_HEIGHT});
		separator->node<Label>("ttfTitle").setText(text("sacred_weapon.seperator"));
		separator->root()->setPosition(0, top);
		content.add(separator->root());
		addWeaponCards(missing, false, top);
	}
	weapons->setOffset(weapons->minOffset());
}

// Adds the cards row by row, downwards from `top`. Returns their lower end.
float SacredWeaponUI::addWeaponCards(const std::vector<const SacredWeaponRow *> &group, bool areOwned, float top)
{
	constexpr float GAP_X = 14, GAP_Y = 12; // between the cards
	const char *layout =
		areOwned ? "ui/sacredWeapon/sacred_weapon_item_activated" : "ui/sacredWeapon/sacred_weapon_item_not_activated";
	const float rowHeight = areOwned ? OWNED_ROW_HEIGHT : MISSING_ROW_HEIGHT;
	for(size_t i = 0; i < group.size(); i++) {
		const auto card = Layout::load(layout, {}, {COLUMN_WIDTH - GAP_X, rowHeight - GAP_Y});
		const SacredWeaponRow &weapon = *group[i];
		// The icon must be in place before fillMissingCard, which darkens it, and the name before
		// fillOwnedCard, which measures its width.
		showWeaponIcon(card->node("nodeIcon"), weapon, areOwned ? 92 : 84);
		writeInQualityColor(card->node<Label>("ttfName"), weapon.name, weapon.color);
		card->node("sprNote").setVisible(canActivateOrUpgrade(weapon));
		if(areOwned)
			fillOwnedCard(*card, weapon);
		else
			fillMissingCard(*card, weapon);

		const size_t column = i % CARD_COLUMNS, row = i / CARD_COLUMNS;
		// The gap is below the card: an owned one is 172 high and, in the first row, placed at
		// `top` - 172, so its upper edge is at `top`.
		card->root()->setPosition(column * COLUMN_WIDTH, top - (row + 1) * rowHeight + GAP_Y);
		Button::addCardClickHandler(*card->root(), [id = weapon.id] { openWeapon(id); });
		weapons->container().add(card->root(), 0, weapon.id); // the tutorial finds the card by this tag
	}
	return top - getCardsHeight(group.size(), rowHeight);
}

void SacredWeaponUI::fillOwnedCard(Layout &card, const SacredWeaponRow &weapon)
{
	// Not null here, as sortWeapons has just found the weapon among the owned ones.
	const auto &own = *the<SacredWeaponController>().get_sacred_weapon_info(weapon.id);
	auto &name = card.node<Label>("ttfName"), &level = card.node<Label>("ttfLevel");
	level.setText(own.level > 0 ? "+" + std::to_string(own.level) : "");
	level.setX(name.position().x + name.size().width + 8);
	showStars(card.node("nodeStar"), own.star, {.total = the<SacredWeaponCfg>().getMaxStar(weapon.id), .size = 26});

	auto &slotNumber = card.node<Sprite>("sprSlot");
	// A weapon without a slot, which counts from 1, shows no number. The number is also hidden if
	// it has no picture.
	slotNumber.setVisible(own.slot > 0 && slotNumber.setFrame("shenbing_zhan" + std::to_string(own.slot) + ".png"));

	if(const SacredWeaponLevelRow *row = the<SacredWeaponCfg>().get_base_level(weapon.id, own.level))
		showMaterials(card, own, row->material);
}

void SacredWeaponUI::showMaterials(Layout &card, const DATA_SACRED_WEAPON &own, const std::vector<int> &materials)
{
	constexpr float DISTANCE = 46, SIZE = 40;
	for(int slot = 1; slot <= int(materials.size()); slot++) {
		const int material = materials[slot - 1];
		auto &slotNode = card.node("nodeMaterials").addNew<Node>();
		// Centres the icon in its part of the row: slot 1 is at 23, slot 2 at 69.
		slotNode.setPosition((slot - 0.5f) * DISTANCE, 0);
		if(isMaterialSlotFilled(own, slot)) {
			slotNode.add(createGoodIcon(material, {.size = {SIZE, SIZE}, .glow = false}));
			continue;
		}
		slotNode.add(createEmptyIcon({.size = {SIZE, SIZE}, .frame = GoodIconType::eRect}));
		// The plus also appears if the material can be composed, not just if it is in the bag.
		if(isMaterialAvailable(check_material_state(material)))
			slotNode.addNew<Sprite>("common_zhandouli+.png").setScale(0.5f);
	}
}

void SacredWeaponUI::fillMissingCard(Layout &card, const SacredWeaponRow &weapon)
{
	for(Node *icon : card.node("nodeIcon").children())
		icon->setColor(INK);
	showStars(card.node("nodeStar"), weapon.star_lv_after_active,
			  {.total = the<SacredWeaponCfg>().getMaxStar(weapon.id), .size = 26});

	// Checks star 0, which activates the weapon. Coins don't count here, so a card can say that it
	// is ready while its notice mark, which depends on canAffordStar, is hidden.
	const StarCheck check = check_weapon_can_upstar(weapon.id);
	card.node("ttfReady").setVisible(check.ok);
	card.node("nodeLack").setVisible(!check.ok);
	// If the table has no goods for the star, the card shows 0/0 and an empty bar, and nothing is
	// divided by 0. Having 3 of 5 gives 60 percent.
	const int need = check.need.value_or(0);
	card.node<Label>("ttfLack").setText(std::to_string(check.have) + "/" + std::to_string(need));
	card.node<Gauge>("barLack").setPercent(need > 0 ? check.have * 100.0f / need : 0);
}

void SacredWeaponUI::showSuits()
{
	const auto sums = the<SacredWeaponController>().get_sacred_weapon_suit_nums();
	const Size view = suits->viewSize();
	// The panels are created before they are placed, because their heights depend on the number of
	// bonuses and add up to the content's height.
	const std::shared_ptr<Node> panels[] = {createSuitPanel(BY_WEAPONS, sums.weapons, view.width),
											createSuitPanel(BY_LEVELS, sums.levels, view.width),
											createSuitPanel(BY_STARS, sums.stars, view.width)};
	float panelsHeight = 0;
	for(auto &panel : panels)
		panelsHeight += panel->size().height + SUIT_GAP;
	const float contentHeight = std::max(view.height, panelsHeight);

	suits->container().removeChildren();
	suits->setContentSize({view.width, contentHeight});
	float top = contentHeight;
	for(auto &panel : panels) {
		// A panel is placed by its lower edge, so its height comes off first and the gap after it.
		top -= panel->size().height;
		panel->setPosition(0, top);
		suits->container().add(panel);
		top -= SUIT_GAP;
	}
	suits->setOffset(suits->minOffset());
}

void SacredWeaponUI::finishAnimation()
{
	callIfSet(arg.onBuilt);
}

void SacredWeaponUI::destroy(bool)
{
	// Upgrades made from here use up goods and coins, so whatever listens for notices is told to
	// check again as the screen goes.
	the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
}
