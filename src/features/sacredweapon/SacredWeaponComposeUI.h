#pragma once
#include "features/equip/MaterialSources.h"
#include "ui/Screen.h"

struct GoodsNum;

// The furnace: composes a material from others. For a material without a recipe, it shows where to find it. A tap on an
// ingredient shows that ingredient's own recipe; the row above leads back.
class SacredWeaponComposeUI : public Screen<SacredWeaponComposeUI> {
public:
	static constexpr const char *NAME = "SacredWeaponComposeUI";
	explicit SacredWeaponComposeUI(int goodsId) : breadcrumb{goodsId}, root(goodsId) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void destroy(bool keepTextures) override;

private:
	using Breadcrumb = std::vector<int>; // goods ids, from the wanted material to the one on display

	void show_compose_view(const Breadcrumb &materials);
	void show_compose_rule(int goodsId);
	int countIngredient(const GoodsNum &ingredient) const;
	void showIngredient(int position, const GoodsNum &ingredient);
	void showSources(int goodsId);
	void showIngredientRecipe(int goodsId, int missing);
	void returnToTab(size_t tab);

	void compose();
	void composeWithIngredients(); // also composes the missing ingredients
	void onComposed();
	void playEffects(std::vector<Breadcrumb> views); // one after the other; `views`: what the screen shows meanwhile
	void onEffectsEnded();

	Breadcrumb breadcrumb;
	const int root; // the wanted material
	// How many pieces were missing when the player tapped the last ingredient; 0 or less if there were enough. The
	// screens of its sources show this number as the goal, so it stays when more pieces arrive or a tab leads back.
	int missingWhenTapped = 1;
	bool isPlayingEffect = false;
	std::shared_ptr<Layout> panel; // the recipe on display
};
