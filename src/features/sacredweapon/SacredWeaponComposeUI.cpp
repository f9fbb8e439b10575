#include "features/sacredweapon/SacredWeaponComposeUI.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/SacredWeaponCfg.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "features/pack/PackController.h"
#include "features/pack/PackEvents.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/sacredweapon/SacredWeaponEvents.h"
#include "features/sacredweapon/SacredWeaponRules.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/NodeTools.h"
#include "ui/Redraw.h"
#include "ui/ScreenLock.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr size_t TABS = 4;
// WHIRL is the id of the composing effect. LANE pictures of each ingredient fly in it.
constexpr int WHIRL = 805, LANE = 5;
constexpr float ICON = 116;

const SacredMaterialRow *findRecipe(int goodsId)
{
	return the<SacredWeaponCfg>().get_base_compose(goodsId);
}
}

std::vector<int> SacredWeaponComposeUI::onPullData()
{
	the<SacredWeaponController>().query_onekey_compose_info(root);
	return replyCommandNumbers<SCMD15056>();
}

void SacredWeaponComposeUI::initUI()
{
	keepSubscription(the<Event>().Register(ON_SACRED_WEAPON_COMPOSE_SUCCESS, [this](bool) { onComposed(); }));
	keepSubscription(
		the<Event>().Register(ON_PACK_CELL_UPDATE, [this](auto &) { // the player may have bought ingredients
			if(!isPlayingEffect)
				redraw(*dialog(), [this] { show_compose_view(); });
		}));
	show_compose_view();
}

void SacredWeaponComposeUI::destroy(bool)
{
	if(isPlayingEffect)
		the<ScreenLock>().unlockScreen();
}

void SacredWeaponComposeUI::show_compose_view(bool preview)
{
	for(size_t tab = 1; tab <= TABS; tab++) {
		Node &place = node("nodeTab" + std::to_string(tab));
		place.removeChildren();
		if(tab > breadcrumb.size())
			continue;
		const auto icon = createGoodIcon(breadcrumb[tab - 1], {.size = {64, 64}, .glow = false});
		place.add(icon);
		Button::addClickHandler(*icon, [this, tab] {
			breadcrumb.resize(std::min(tab, breadcrumb.size()));
			show_compose_view();
		});
		node("sprSelected").setX(place.position().x);
	}
	show_compose_rule(breadcrumb.back(), preview);
}

void SacredWeaponComposeUI::show_compose_rule(int goodsId, bool preview)
{
	const SacredMaterialRow *recipe = findRecipe(goodsId);
	Node &area = node("nodeMaterial");
	area.removeChildren();
	node("nodeSource").removeChildren();
	if(!recipe)
		return showSources(goodsId);
	const auto &atOnce = the<SacredWeaponController>().get_onekey_compose_info();
	const bool oneKey = atOnce.ret == 1 && goodsId == root;
	panel = Layout::load(
		"ui/sacredWeapon/sacred_weapon_compose_item_" + std::to_string(recipe->required_goods.size()),
		{{"onCompose", [this](int, Node &) { compose(false); }}, {"onOneKey", [this](int, Node &) { compose(true); }}},
		area.size());
	panel->node("nodeProduct").add(createGoodIcon(goodsId, {.size = {ICON, ICON}}));
	panel->node("btnOneKey").setVisible(oneKey);
	panel->node("btnCompose").setVisible(!oneKey);
	panel->node<Label>("ttfCoin").setText(std::to_string(oneKey ? atOnce.coin : recipe->coins));
	int place = 0;
	for(auto &part : recipe->required_goods)
		showIngredient(*panel, ++place, part.goods_id, part.num, preview);
	area.add(panel->root());
}

// While the effect of composing plays, `preview` is true. Then the ingredients that were just used up still count.
void SacredWeaponComposeUI::showIngredient(Layout &panel, int index, int goodsId, int neededCount, bool preview)
{
	int held = the<PackController>().get_good_num_by_base_good_id(goodsId);
	if(preview && held < neededCount)
		held += neededCount;
	const std::string number = std::to_string(index);
	const auto icon = createGoodIcon(goodsId, {.size = {ICON, ICON}});
	icon->name = "ingredient" + number;
	panel.node("nodeGoods" + number).add(icon);
	auto &count = panel.node<Label>("ttfNum" + number);
	count.setText(std::to_string(held) + "/" + std::to_string(neededCount));
	count.setColor(colorOnLightBackground(held >= neededCount ? Color::GREEN : Color::RED));
	if(held < neededCount && check_material_state(goodsId, neededCount) == MATERIAL_STATE_COMPOSABLE) {
		auto &hint = panel.node("nodeGoods" + number)
						 .addNew<Label>(text("sacred_weapon.material_state_2"), TextStyle{.size = 18, .outline = 2});
		hint.setColor(colorOnDarkBackground(Color::GREEN));
		hint.setPosition(0, -ICON / 2 + 14);
	}
	Button::addClickHandler(*icon,
							[this, goodsId, lacking = neededCount - held] { showIngredientRecipe(goodsId, lacking); });
}

void SacredWeaponComposeUI::showIngredientRecipe(int goodsId, int missing)
{
	if(breadcrumb.size() >= TABS) // the row of icons above the recipe is full
		return;
	breadcrumb.push_back(goodsId);
	missingCount = missing;
	show_compose_view();
	ignoreSecondTap(*dialog()); // a second tap would open the next ingredient, or lead to a barrier
}

void SacredWeaponComposeUI::showSources(int goodsId)
{
	showMaterialSources(node("nodeSource"), goodsId, {.missingCount = missingCount, .onBarrierTapped = [] {
														  the<SacredWeaponController>().save_return_info();
													  }});
}

void SacredWeaponComposeUI::compose(bool atOnce)
{
	auto &controller = the<SacredWeaponController>();
	the<ScreenLock>().showLoadingEffect();
	if(atOnce)
		return controller.onekey_compose(breadcrumb.back());
	controller.compose_material(breadcrumb.back());
	controller.query_onekey_compose_info(root);
}

// Plays the effect of composing: first for each ingredient that had to be composed, then for the material itself.
void SacredWeaponComposeUI::onComposed()
{
	constexpr double LONGEST = 15; // seconds until the screen is unlocked even if the effects haven't ended
	if(isPlayingEffect)
		return;
	isPlayingEffect = true;
	Node &lock = the<ScreenLock>().lockScreen();
	lock.run(sequence(wait(LONGEST), call([] { the<ScreenLock>().unlockScreen(); })));
	const int current = breadcrumb.back();
	const auto &ready = the<SacredWeaponController>().get_onekey_compose_info().material_list;
	std::vector<int> queue;
	if(const SacredMaterialRow *recipe = findRecipe(current); recipe && !ready.empty() && breadcrumb.size() < TABS)
		for(auto &part : recipe->required_goods)
			if(findRecipe(part.goods_id) &&
			   std::ranges::none_of(ready, [&](auto &it) { return it.goods_id == part.goods_id; }))
				queue.push_back(part.goods_id);
	queue.push_back(current);
	playNextComposeEffect(std::move(queue));
}

void SacredWeaponComposeUI::playNextComposeEffect(std::vector<int> goodsIds)
{
	const int next = goodsIds.front();
	goodsIds.erase(goodsIds.begin());
	if(!goodsIds.empty())
		breadcrumb.push_back(next);
	show_compose_view(true);
	playEffect(next, [this, goodsIds = std::move(goodsIds)] {
		if(getInstance() != this)
			return;
		breadcrumb.pop_back();
		if(goodsIds.empty())
			onComposeEffectsEnded();
		else
			playNextComposeEffect(goodsIds);
	});
}

void SacredWeaponComposeUI::playEffect(int goodsId, std::function<void()> onEnded)
{
	const auto fill = [goodsId](Graph &effect) {
		const SacredMaterialRow *recipe = findRecipe(goodsId);
		Armature *figure = effect.getArmature();
		if(!recipe || !figure)
			return;
		const auto &parts = recipe->required_goods;
		for(size_t i = 0; i < parts.size(); i++)
			for(int k = 1; k <= LANE; k++) {
				const auto icon = createGoodIcon(parts[i].goods_id, {.glow = false});
				icon->passOpacityToChildren(true);
				const size_t lane = i + 1 + (parts.size() == 2);
				figure->attachNode("temp_" + std::to_string(lane) + "_" + std::to_string(k), icon);
			}
	};
	node("nodeEffect").add(SceneEffect::create(WHIRL, {.onLoaded = fill, .onEnded = std::move(onEnded)}));
}

void SacredWeaponComposeUI::onComposeEffectsEnded()
{
	isPlayingEffect = false;
	the<ScreenLock>().unlockScreen();
	if(!breadcrumb.empty())
		return show_compose_view();
	showMsg(text("sacred_weapon.compose_ret_0"));
	hideDlg();
	the<Event>().Trigger(ON_SACRED_WEAPON_COMPOSE_SUCCESS, true);
}
