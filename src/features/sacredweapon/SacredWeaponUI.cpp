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
constexpr int COLUMNS = 2;
constexpr float PITCH = 288, OWNED_HEIGHT = 184, MISSING_HEIGHT = 148, SEPARATOR = 44;
constexpr Rgb ASH{0x9A, 0x84, 0x68};

constexpr const char *SUIT_TIPS[] = {"sacred_weapon.suit_num_tip", "sacred_weapon.suit_level_tip",
									 "sacred_weapon.suit_star_tip"};

void openWeapon(int id)
{
	if(the<SacredWeaponController>().get_sacred_weapon_info(id))
		SacredWeaponUpgradeUI::showDlg(id);
	else
		SacredWeaponActivateUI::showDlg(id);
}
}

std::vector<int> SacredWeaponUI::onPullData()
{
	the<SacredWeaponController>().query_info();
	return replyCommandNumbers<SCMD15050>();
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
			const Vec2 at = weapons->offset();
			showWeapons();
			weapons->setOffset(at);
		});
	}));
}

void SacredWeaponUI::refresh()
{
	showWeapons();
	showSuits();
	const auto &sum = the<SacredWeaponController>().get_battle_attribute();
	const std::pair<const char *, int64_t> numbers[] = {
		{"nodeHp", sum.hp}, {"nodeDefence", sum.total_defence}, {"nodeAttack", sum.total_attack}};
	for(auto &[place, number] : numbers) {
		node(place).removeChildren();
		node(place).add(getArtNum("common_zhandouli", number));
	}
	node("sprNoteSkill").setVisible(check_weapon_can_setting());
}

// `what` is the id of an inactive weapon, or "btnSkillOrder" for the button of the skill slots. Returns null once the
// weapon is active or while the player can't fill a skill slot.
Node *SacredWeaponUI::findTutorialTarget(const std::string &what)
{
	if(what == "btnSkillOrder")
		return check_weapon_can_setting() ? &node(what) : nullptr;
	const int id = std::stoi(what);
	const auto cards = weapons->container().children();
	const auto card = std::ranges::find(cards, id, &Node::tag);
	return card == cards.end() || the<SacredWeaponController>().get_sacred_weapon_info(id) ? nullptr : *card;
}

void SacredWeaponUI::showWeapons()
{
	const auto [owned, missing] = sortWeapons();
	const auto high = [](auto &list, float row) { return (list.size() + COLUMNS - 1) / COLUMNS * row; };
	const float height = high(owned, OWNED_HEIGHT) + (missing.empty() ? 0 : SEPARATOR + high(missing, MISSING_HEIGHT));
	const Size view = weapons->viewSize();
	Node &content = weapons->container();
	content.removeChildren();
	weapons->setContentSize({view.width, std::max(view.height, height)});
	float top = addWeaponCards(owned, true, std::max(view.height, height));
	if(!missing.empty()) {
		const auto separator = Layout::load("ui/sacredWeapon/separator", {}, {view.width, SEPARATOR});
		separator->node<Label>("ttfTitle").setText(text("sacred_weapon.seperator"));
		separator->root()->setPosition(0, top -= SEPARATOR);
		content.add(separator->root());
		addWeaponCards(missing, false, top);
	}
	weapons->setOffset(weapons->minOffset());
}

// Adds the cards row by row, downwards from `top`. Returns their lower end.
float SacredWeaponUI::addWeaponCards(const std::vector<const SacredWeaponRow *> &group, bool owned, float top)
{
	const float height = owned ? OWNED_HEIGHT : MISSING_HEIGHT;
	for(size_t i = 0; i < group.size(); i++) {
		const auto card = Layout::load(owned ? "ui/sacredWeapon/sacred_weapon_item_activated"
											 : "ui/sacredWeapon/sacred_weapon_item_not_activated",
									   {}, {PITCH - 14, height - 12});
		const SacredWeaponRow &weapon = *group[i];
		showWeaponIcon(card->node("nodeIcon"), weapon, owned ? 92 : 84);
		writeInQualityColor(card->node<Label>("ttfName"), weapon.name, weapon.color);
		card->node("sprNote").setVisible(canActivateOrUpgrade(weapon));
		if(owned)
			fillOwnedCard(*card, weapon);
		else
			fillMissingCard(*card, weapon);
		card->root()->tag = weapon.id;
		card->root()->setPosition(i % COLUMNS * PITCH, top - (i / COLUMNS + 1) * height + 12);
		Button::addCardClickHandler(*card->root(), [id = weapon.id] { openWeapon(id); });
		weapons->container().add(card->root(), 0, weapon.id);
	}
	return top - (group.size() + COLUMNS - 1) / COLUMNS * height;
}

void SacredWeaponUI::fillOwnedCard(Layout &card, const SacredWeaponRow &weapon)
{
	constexpr float SLOT = 46;
	const auto &own = *the<SacredWeaponController>().get_sacred_weapon_info(weapon.id);
	auto &name = card.node<Label>("ttfName"), &level = card.node<Label>("ttfLevel");
	level.setText(own.level > 0 ? "+" + std::to_string(own.level) : "");
	level.setX(name.position().x + name.size().width + 8);
	showStars(card.node("nodeStar"), own.star, {.total = the<SacredWeaponCfg>().getMaxStar(weapon.id), .size = 26});
	auto &slot = card.node<Sprite>("sprSlot");
	slot.setVisible(own.slot > 0 && slot.setFrame("shenbing_zhan" + std::to_string(own.slot) + ".png"));
	const SacredWeaponLevelRow *row = the<SacredWeaponCfg>().get_base_level(weapon.id, own.level);
	for(int k = 1; row && k <= int(row->material.size()); k++) {
		auto &place = card.node("nodeMaterials").addNew<Node>();
		place.setPosition((k - 0.5f) * SLOT, 0);
		if(isMaterialSlotFilled(own, k)) {
			place.add(createGoodIcon(row->material[k - 1], {.size = {40, 40}, .glow = false}));
			continue;
		}
		place.add(createEmptyIcon({.size = {40, 40}, .frame = GoodIconType::eRect}));
		if(isMaterialAvailable(check_material_state(row->material[k - 1])))
			place.addNew<Sprite>("common_zhandouli+.png").setScale(0.5f);
	}
}

void SacredWeaponUI::fillMissingCard(Layout &card, const SacredWeaponRow &weapon)
{
	for(Node *icon : card.node("nodeIcon").children())
		icon->setColor(INK);
	showStars(card.node("nodeStar"), weapon.star_lv_after_active,
			  {.total = the<SacredWeaponCfg>().getMaxStar(weapon.id), .size = 26});
	const StarCheck check = check_weapon_can_upstar(weapon.id);
	card.node("ttfReady").setVisible(check.ok);
	card.node("nodeLack").setVisible(!check.ok);
	const int need = check.need.value_or(0);
	card.node<Label>("ttfLack").setText(std::to_string(check.have) + "/" + std::to_string(need));
	card.node<Gauge>("barLack").setPercent(need > 0 ? check.have * 100.0f / need : 0);
}

void SacredWeaponUI::showSuits()
{
	constexpr float TITLE = 46, ROW = 32, GAP = 12;
	const auto &controller = the<SacredWeaponController>();
	const auto sums = controller.get_sacred_weapon_suit_nums();
	const int progress[] = {sums.weapons, sums.levels, sums.stars};
	const Size view = suits->viewSize();
	std::vector<std::shared_ptr<Node>> panels;
	float height = 0;
	for(int type = 1; type <= 3; type++) {
		const auto rows = the<SacredWeaponCfg>().get_suit_by_type(type);
		const Size size{view.width, TITLE + ROW * rows.size() + GAP};
		const auto panel = Layout::load("ui/sacredWeapon/suit", {}, size);
		panel->node<Label>("ttfTitle").setText(text("sacred_weapon.sacred_suit_title" + std::to_string(type)));
		float y = size.height - TITLE - ROW / 2;
		for(auto *row : rows) {
			const bool reached = controller.isSuitBonusActive(row->id);
			const std::string gain =
				row->attr_add.empty()
					? ""
					: fillPlaceholders("%s:+%d", {getBaTypeStr(row->attr_add[0].type), row->attr_add[0].value});
			const std::string tip =
				text(SUIT_TIPS[type - 1], reached ? row->required_num : progress[type - 1], row->required_num);
			for(const bool right : {false, true}) {
				auto &label = panel->root()->addNew<Label>(right ? gain : tip, 16);
				label.setColor(reached ? colorOnDarkBackground(Color::GREEN) : ASH);
				label.setAnchor({right ? 1.f : 0.f, 0.5f});
				label.setPosition(right ? size.width - 16 : 18, y);
			}
			y -= ROW;
		}
		panels.push_back(panel->root());
		height += size.height + GAP;
	}
	suits->container().removeChildren();
	suits->setContentSize({view.width, std::max(view.height, height)});
	float top = std::max(view.height, height);
	for(auto &panel : panels) {
		panel->setPosition(0, top -= panel->size().height);
		suits->container().add(panel);
		top -= GAP;
	}
	suits->setOffset(suits->minOffset());
}

void SacredWeaponUI::finishAnimation()
{
	callIfSet(arg.onBuilt);
}

void SacredWeaponUI::destroy(bool)
{
	the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
}
