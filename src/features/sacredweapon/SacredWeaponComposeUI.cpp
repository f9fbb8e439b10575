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
#include "ui/Redraw.h"
#include "ui/ScreenLock.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr size_t MAX_TABS = 4; // icons in the row that leads back to the wanted material
constexpr float GOODS_SIZE = 116;

const SacredMaterialRow *findRecipe(int goodsId)
{
	return the<SacredWeaponCfg>().get_base_compose(goodsId);
}
}

std::vector<int> SacredWeaponComposeUI::onPullData()
{
	the<SacredWeaponController>().query_onekey_compose_info(root);
	return replyCommandNumbers<SacredMaterialFullCost>();
}

void SacredWeaponComposeUI::initUI()
{
	keepSubscription(the<Event>().Register(ON_SACRED_WEAPON_COMPOSE_SUCCESS, [this](bool) { onComposed(); }));
	// The player may have bought ingredients.
	keepSubscription(the<Event>().Register(ON_PACK_CELL_UPDATE, [this](auto &) {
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
	for(size_t tab = 1; tab <= MAX_TABS; tab++) {
		Node &tabNode = node("nodeTab" + std::to_string(tab));
		tabNode.removeChildren();
		if(tab > breadcrumb.size())
			continue;

		const auto icon = createGoodIcon(breadcrumb[tab - 1], {.size = {64, 64}, .glow = false});
		tabNode.add(icon);
		Button::addClickHandler(*icon, [this, tab] {
			breadcrumb.resize(std::min(tab, breadcrumb.size()));
			show_compose_view();
		});
		node("sprSelected").setX(tabNode.position().x);
	}
	show_compose_rule(breadcrumb.back(), preview);
}

void SacredWeaponComposeUI::show_compose_rule(int goodsId, bool preview)
{
	const SacredMaterialRow *recipe = findRecipe(goodsId);
	Node &recipeParent = node("nodeMaterial");
	recipeParent.removeChildren();
	node("nodeSource").removeChildren();
	if(!recipe)
		return showSources(goodsId);

	const auto &ingredients = recipe->required_goods;
	panel = Layout::load("ui/sacredWeapon/sacred_weapon_compose_item_" + std::to_string(ingredients.size()),
						 {{"onCompose", [this](int, Node &) { compose(); }},
						  {"onOneKey", [this](int, Node &) { composeWithIngredients(); }}},
						 recipeParent.size());
	panel->node("nodeProduct").add(createGoodIcon(goodsId, {.size = {GOODS_SIZE, GOODS_SIZE}}));

	const auto &oneKeyInfo = the<SacredWeaponController>().get_onekey_compose_info();
	const bool isOneKeyPossible = oneKeyInfo.ret == 1 && goodsId == root;
	panel->node("btnOneKey").setVisible(isOneKeyPossible);
	panel->node("btnCompose").setVisible(!isOneKeyPossible);
	panel->node<Label>("ttfCoin").setText(std::to_string(isOneKeyPossible ? oneKeyInfo.coin : recipe->coins));

	for(size_t i = 0; i < ingredients.size(); i++)
		showIngredient(*panel, i + 1, ingredients[i].goods_id, ingredients[i].num, preview);
	recipeParent.add(panel->root());
}

// While the effect of composing plays, `preview` is true. Then the ingredients that were just used up still count.
void SacredWeaponComposeUI::showIngredient(Layout &panel, int index, int goodsId, int neededCount, bool preview)
{
	int ownCount = the<PackController>().get_good_num_by_base_good_id(goodsId);
	if(preview && ownCount < neededCount)
		ownCount += neededCount;
	const bool hasEnough = ownCount >= neededCount;

	const std::string number = std::to_string(index);
	const auto icon = createGoodIcon(goodsId, {.size = {GOODS_SIZE, GOODS_SIZE}});
	icon->name = "ingredient" + number;
	panel.node("nodeGoods" + number).add(icon);

	auto &countLabel = panel.node<Label>("ttfNum" + number);
	countLabel.setText(std::to_string(ownCount) + "/" + std::to_string(neededCount));
	countLabel.setColor(colorOnLightBackground(hasEnough ? Color::GREEN : Color::RED));
	if(!hasEnough && check_material_state(goodsId, neededCount) == MATERIAL_STATE_COMPOSABLE) {
		auto &hint = panel.node("nodeGoods" + number)
						 .addNew<Label>(text("sacred_weapon.material_state_2"), TextStyle{.size = 18, .outline = 2});
		hint.setColor(colorOnDarkBackground(Color::GREEN));
		hint.setPosition(0, -GOODS_SIZE / 2 + 14);
	}

	const int missing = neededCount - ownCount;
	Button::addClickHandler(*icon, [this, goodsId, missing] { showIngredientRecipe(goodsId, missing); });
}

void SacredWeaponComposeUI::showIngredientRecipe(int goodsId, int missing)
{
	if(breadcrumb.size() >= MAX_TABS) // the row of icons above the recipe is full
		return;
	breadcrumb.push_back(goodsId);
	missingCount = missing;
	show_compose_view();
	ignoreDoubleTap(*dialog()); // a second tap would open the next ingredient, or lead to a barrier
}

void SacredWeaponComposeUI::showSources(int goodsId)
{
	const auto rememberToReturn = [] { the<SacredWeaponController>().save_return_info(); };
	showMaterialSources(node("nodeSource"), goodsId,
						{.missingCount = missingCount, .onBarrierTapped = rememberToReturn});
}

void SacredWeaponComposeUI::compose()
{
	the<ScreenLock>().showLoadingEffect();
	the<SacredWeaponController>().compose_material(breadcrumb.back());
	the<SacredWeaponController>().query_onekey_compose_info(root);
}

void SacredWeaponComposeUI::composeWithIngredients()
{
	the<ScreenLock>().showLoadingEffect();
	the<SacredWeaponController>().onekey_compose(breadcrumb.back());
}

// Plays the effect of composing: first for each ingredient that had to be composed, then for the material itself.
void SacredWeaponComposeUI::onComposed()
{
	constexpr double MAX_SECONDS = 15; // then the screen is unlocked even if the effects haven't ended
	if(isPlayingEffect)
		return;
	isPlayingEffect = true;
	Node &lock = the<ScreenLock>().lockScreen();
	lock.run(sequence(wait(MAX_SECONDS), call([] { the<ScreenLock>().unlockScreen(); })));

	std::vector<int> composedGoods = findComposedIngredients();
	composedGoods.push_back(breadcrumb.back());
	playNextComposeEffect(std::move(composedGoods));
}

// Returns the ingredients of the material on display that the player lacked, so that they had to be composed first.
std::vector<int> SacredWeaponComposeUI::findComposedIngredients() const
{
	const SacredMaterialRow *recipe = findRecipe(breadcrumb.back());
	const auto &ownIngredients = the<SacredWeaponController>().get_onekey_compose_info().material_list;
	if(!recipe || ownIngredients.empty() || breadcrumb.size() >= MAX_TABS)
		return {};

	std::vector<int> composedGoods;
	for(auto &ingredient : recipe->required_goods) {
		const bool wasOwned =
			std::ranges::any_of(ownIngredients, [&](auto &own) { return own.goods_id == ingredient.goods_id; });
		if(!wasOwned && findRecipe(ingredient.goods_id))
			composedGoods.push_back(ingredient.goods_id);
	}
	return composedGoods;
}

// The last one in the list is the material on display. The others are its ingredients, which get a tab of their own
// while their effect plays.
void SacredWeaponComposeUI::playNextComposeEffect(std::vector<int> goodsIds)
{
	const int goodsId = goodsIds.front();
	goodsIds.erase(goodsIds.begin());
	const bool isIngredient = !goodsIds.empty();
	if(isIngredient)
		breadcrumb.push_back(goodsId);
	constexpr bool PREVIEW = true;
	show_compose_view(PREVIEW);

	playEffect(goodsId, [this, remainingIds = std::move(goodsIds)] {
		if(getInstance() != this)
			return;
		breadcrumb.pop_back();
		if(remainingIds.empty())
			onComposeEffectsEnded();
		else
			playNextComposeEffect(remainingIds);
	});
}

void SacredWeaponComposeUI::playEffect(int goodsId, std::function<void()> onEnded)
{
	constexpr int COMPOSE_EFFECT = 805, PICTURES_PER_LANE = 5;
	const auto showIngredients = [goodsId](Graph &effect) {
		const SacredMaterialRow *recipe = findRecipe(goodsId);
		Armature *figure = effect.getArmature();
		if(!recipe || !figure)
			return;

		// The pictures of each ingredient fly in a lane of their own. Two ingredients use the lanes 2 and 3.
		const auto &ingredients = recipe->required_goods;
		const size_t firstLane = ingredients.size() == 2 ? 2 : 1;
		for(size_t i = 0; i < ingredients.size(); i++) {
			const std::string lane = std::to_string(firstLane + i);
			for(int picture = 1; picture <= PICTURES_PER_LANE; picture++) {
				const auto icon = createGoodIcon(ingredients[i].goods_id, {.glow = false});
				icon->passOpacityToChildren(true);
				figure->attachNode("temp_" + lane + "_" + std::to_string(picture), icon);
			}
		}
	};
	node("nodeEffect")
		.add(SceneEffect::create(COMPOSE_EFFECT, {.onLoaded = showIngredients, .onEnded = std::move(onEnded)}));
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
