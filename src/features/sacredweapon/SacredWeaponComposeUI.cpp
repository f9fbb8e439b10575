/*
 * Walks through recipes and composes materials, with `breadcrumb` as the state that decides what
 * is on display: its last entry is the current material. show_compose_view draws the row of tabs
 * and then the recipe or the sources. Composing runs through the server: the controller's success
 * event leads to onComposed, which locks the screen and plays one effect after another. When the
 * last has ended, onEffectsEnded drops the composed material from `breadcrumb` and shows its
 * parent, or closes the screen if none is left.
 */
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
constexpr int COMPOSE_EFFECT = 805;

const SacredMaterialRow *findRecipe(int goodsId)
{
	return the<SacredWeaponCfg>().get_base_compose(goodsId);
}

// The ingredients of a material that the player lacked, so that they were composed together with it.
std::vector<int> findComposedIngredients(int goodsId)
{
	const SacredMaterialRow *recipe = findRecipe(goodsId);
	// The list comes from the stored price reply, which describes the time before the composing.
	// Ingredients are matched by id alone, not by number.
	const auto &ownIngredients = the<SacredWeaponController>().get_onekey_compose_info().material_list;
	if(!recipe || ownIngredients.empty())
		return {};

	std::vector<int> composedIngredients;
	for(auto &ingredient : recipe->required_goods) {
		const bool wasOwned =
			std::ranges::any_of(ownIngredients, [&](auto &own) { return own.goods_id == ingredient.goods_id; });
		// An ingredient without a recipe can't have been composed, so it gets no effect.
		if(!wasOwned && findRecipe(ingredient.goods_id))
			composedIngredients.push_back(ingredient.goods_id);
	}
	return composedIngredients;
}

// Lets the pictures of the ingredients fly with COMPOSE_EFFECT. Each ingredient has a lane of its own; two of them use
// the lanes 2 and 3.
void attachIngredients(Graph &effect, int goodsId)
{
	constexpr int PICTURES_PER_LANE = 5;
	const SacredMaterialRow *recipe = findRecipe(goodsId);
	Armature *figure = effect.getArmature();
	if(!recipe || !figure)
		return;

	const auto &ingredients = recipe->required_goods;
	const size_t firstLane = ingredients.size() == 2 ? 2 : 1;
	for(size_t i = 0; i < ingredients.size(); i++) {
		const std::string lane = std::to_string(firstLane + i);
		for(int picture = 1; picture <= PICTURES_PER_LANE; picture++) {
			const auto icon = createGoodIcon(ingredients[i].goods_id, {.glow = false});
			icon->passOpacityToChildren(true);
			// With two ingredients, the third picture of the second one goes to "temp_3_3".
			figure->attachNode("temp_" + lane + "_" + std::to_string(picture), icon);
		}
	}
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
		// While the effects play, playEffects picks the view; a redraw from `breadcrumb` would
		// replace the view of an ingredient.
		if(!isPlayingEffect)
			redraw(*dialog(), [this] { show_compose_view(breadcrumb); });
	}));
	show_compose_view(breadcrumb);
}

void SacredWeaponComposeUI::destroy(bool)
{
	// If the screen closes in the middle of the effects, onEffectsEnded won't run to release the
	// lock.
	if(isPlayingEffect)
		the<ScreenLock>().unlockScreen();
}

void SacredWeaponComposeUI::show_compose_view(const Breadcrumb &materials)
{
	for(size_t tab = 1; tab <= MAX_TABS; tab++) {
		Node &tabNode = node("nodeTab" + std::to_string(tab));
		tabNode.removeChildren();
		if(tab > materials.size())
			continue;

		const auto icon = createGoodIcon(materials[tab - 1], {.size = {64, 64}, .glow = false});
		tabNode.add(icon);
		Button::addClickHandler(*icon, [this, tab] { returnToTab(tab); });
		// Runs for each filled tab in turn, so the marker ends up at the last one, the material on
		// display.
		node("sprSelected").setX(tabNode.position().x);
	}
	show_compose_rule(materials.back());
}

void SacredWeaponComposeUI::returnToTab(size_t tab)
{
	// During the effects, an ingredient can have a tab beyond the end of `breadcrumb`. Without the
	// minimum, resize would then append a goods id of 0.
	breadcrumb.resize(std::min(tab, breadcrumb.size()));
	show_compose_view(breadcrumb);
}

void SacredWeaponComposeUI::show_compose_rule(int goodsId)
{
	const SacredMaterialRow *recipe = findRecipe(goodsId);
	Node &recipeParent = node("nodeMaterial");
	recipeParent.removeChildren();
	node("nodeSource").removeChildren();
	if(!recipe)
		return showSources(goodsId);

	const auto &ingredients = recipe->required_goods;
	// There is one layout per number of ingredients: a recipe with three loads
	// "sacred_weapon_compose_item_3".
	panel = Layout::load("ui/sacredWeapon/sacred_weapon_compose_item_" + std::to_string(ingredients.size()),
						 {{"onCompose", [this](int, Node &) { compose(); }},
						  {"onOneKey", [this](int, Node &) { composeWithIngredients(); }}},
						 recipeParent.size());
	panel->node("nodeProduct").add(createGoodIcon(goodsId, {.size = {GOODS_SIZE, GOODS_SIZE}}));

	const auto &oneKeyInfo = the<SacredWeaponController>().get_onekey_compose_info();
	// The price was requested for `root`, so it says nothing about another material in the row.
	// The two buttons exclude each other.
	const bool isOneKeyPossible = oneKeyInfo.ret == 1 && goodsId == root;
	panel->node("btnOneKey").setVisible(isOneKeyPossible);
	panel->node("btnCompose").setVisible(!isOneKeyPossible);
	panel->node<Label>("ttfCoin").setText(std::to_string(isOneKeyPossible ? oneKeyInfo.coin : recipe->coins));

	for(size_t i = 0; i < ingredients.size(); i++)
		showIngredient(i + 1, ingredients[i]);
	recipeParent.add(panel->root());
}

// Returns how many pieces the player has. While the effect of composing plays, those that were just used up still
// count.
int SacredWeaponComposeUI::countIngredient(const GoodsNum &ingredient) const
{
	const int ownCount = the<PackController>().get_good_num_by_base_good_id(ingredient.goods_id);
	// For example, a recipe needs 5 pieces and 2 are left after composing: 2 + 5 = 7 are shown, so
	// the label stays green during the effect. If 5 or more are left, the real count is enough for
	// that.
	const bool isUsedUp = isPlayingEffect && ownCount < ingredient.num;
	return isUsedUp ? ownCount + ingredient.num : ownCount;
}

void SacredWeaponComposeUI::showIngredient(int position, const GoodsNum &ingredient)
{
	const int goodsId = ingredient.goods_id;
	const int ownCount = countIngredient(ingredient);
	// Negative if there is a surplus: 5 needed and 8 owned gives -3.
	const int missing = ingredient.num - ownCount;

	const std::string number = std::to_string(position);
	const auto icon = createGoodIcon(goodsId, {.size = {GOODS_SIZE, GOODS_SIZE}});
	icon->name = "ingredient" + number;
	Button::addClickHandler(*icon, [this, goodsId, missing] { showIngredientRecipe(goodsId, missing); });
	Node &place = panel->node("nodeGoods" + number);
	place.add(icon);

	auto &countLabel = panel->node<Label>("ttfNum" + number);
	countLabel.setText(std::to_string(ownCount) + "/" + std::to_string(ingredient.num));
	countLabel.setColor(colorOnLightBackground(missing > 0 ? Color::RED : Color::GREEN));

	if(missing > 0 && check_material_state(goodsId, ingredient.num) == MATERIAL_STATE_COMPOSABLE) {
		auto &hint = place.addNew<Label>(text("sacred_weapon.material_state_2"), TextStyle{.size = 18, .outline = 2});
		hint.setColor(colorOnDarkBackground(Color::GREEN));
		hint.setPosition(0, -GOODS_SIZE / 2 + 14);
	}
}

void SacredWeaponComposeUI::showIngredientRecipe(int goodsId, int missing)
{
	if(breadcrumb.size() >= MAX_TABS) // the row of icons above the recipe is full
		return;
	breadcrumb.push_back(goodsId);
	// Set before the view is drawn, because showSources reads it there if the ingredient has no
	// recipe.
	missingWhenTapped = missing;
	show_compose_view(breadcrumb);
	ignoreDoubleTap(*dialog()); // a second tap would open the next ingredient, or lead to a barrier
}

void SacredWeaponComposeUI::showSources(int goodsId)
{
	const auto rememberToReturn = [] { the<SacredWeaponController>().save_return_info(); };
	showMaterialSources(node("nodeSource"), goodsId,
						{.missingCount = missingWhenTapped, .onBarrierTapped = rememberToReturn});
}

void SacredWeaponComposeUI::compose()
{
	// The controller unlocks the screen when the reply arrives, also if the server refused.
	the<ScreenLock>().showLoadingEffect();
	the<SacredWeaponController>().compose_material(breadcrumb.back());
	// Asked for after the composing, which changes what the player owns and so the price for
	// `root`.
	the<SacredWeaponController>().query_onekey_compose_info(root);
}

void SacredWeaponComposeUI::composeWithIngredients()
{
	the<ScreenLock>().showLoadingEffect();
	// The price isn't requested again here, because findComposedIngredients still needs the old
	// reply to tell which ingredients were missing.
	the<SacredWeaponController>().onekey_compose(breadcrumb.back());
}

// ---------------------------------------------------------------- the effect of composing

// First plays the effect for each ingredient that was composed, then for the material itself. An ingredient gets a tab
// of its own meanwhile.
void SacredWeaponComposeUI::onComposed()
{
	constexpr double MAX_SECONDS = 15; // then the screen is unlocked even if the effects haven't ended
	if(isPlayingEffect)
		return;
	// Set before the first view is drawn, since countIngredient depends on it.
	isPlayingEffect = true;
	Node &lock = the<ScreenLock>().lockScreen();
	lock.run(sequence(wait(MAX_SECONDS), call([] { the<ScreenLock>().unlockScreen(); })));

	std::vector<Breadcrumb> views;
	// With all four tabs in use, an ingredient can't get one, so just the material's own effect
	// plays.
	const bool hasFreeTab = breadcrumb.size() < MAX_TABS;
	if(hasFreeTab)
		for(const int ingredient : findComposedIngredients(breadcrumb.back())) {
			views.push_back(breadcrumb);
			views.back().push_back(ingredient);
		}
	// For a material A with the composed ingredients B and C, the views are {A, B}, {A, C} and
	// {A}. This last one also ensures that playEffects gets at least one view.
	views.push_back(breadcrumb);
	playEffects(std::move(views));
}

void SacredWeaponComposeUI::playEffects(std::vector<Breadcrumb> views)
{
	const Breadcrumb view = views.front();
	views.erase(views.begin());
	show_compose_view(view);

	// Takes the id by value, because `view` is gone by the time the effect is loaded.
	const auto onLoaded = [goodsId = view.back()](Graph &effect) { attachIngredients(effect, goodsId); };
	const auto onEnded = [this, remainingViews = std::move(views)] {
		// The screen may have been closed or replaced meanwhile, so the pointer is compared before
		// any member is used.
		if(getInstance() != this)
			return;
		if(remainingViews.empty())
			onEffectsEnded();
		else
			playEffects(remainingViews);
	};
	node("nodeEffect").add(SceneEffect::create(COMPOSE_EFFECT, {.onLoaded = onLoaded, .onEnded = onEnded}));
}

// Returns to the material for which this one is an ingredient.
void SacredWeaponComposeUI::onEffectsEnded()
{
	// Cleared first, so that the parent's recipe is drawn with the real counts and destroy doesn't
	// unlock a second time.
	isPlayingEffect = false;
	the<ScreenLock>().unlockScreen();
	// {A, B} becomes {A}, whose recipe is shown again. {A} becomes empty, which show_compose_view
	// can't take, so the screen closes instead.
	breadcrumb.pop_back();
	if(!breadcrumb.empty())
		return show_compose_view(breadcrumb);

	showMsg(text("sacred_weapon.compose_ret_0"));
	hideDlg(); // also ends this screen's own subscription to the event
	the<Event>().Trigger(ON_SACRED_WEAPON_COMPOSE_SUCCESS, true);
}
