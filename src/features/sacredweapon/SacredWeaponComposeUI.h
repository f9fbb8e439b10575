#pragma once
#include "features/equip/MaterialSources.h"
#include "ui/Screen.h"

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
	void show_compose_view(bool preview = false);
	void show_compose_rule(int goodsId, bool preview);
	void showIngredient(Layout &panel, int index, int goodsId, int neededCount, bool preview);
	void showSources(int goodsId);
	void showIngredientRecipe(int goodsId, int missing);
	void compose();
	void composeWithIngredients(); // also composes the missing ingredients
	void onComposed();
	std::vector<int> findComposedIngredients() const;
	void playNextComposeEffect(std::vector<int> goodsIds);
	void playEffect(int goodsId, std::function<void()> onEnded);
	void onComposeEffectsEnded();

	std::vector<int> breadcrumb; // from the wanted material to the one on display
	const int root;
	int missingCount = 1; // missing pieces of the material on display; 0 or less if there are enough
	bool isPlayingEffect = false;
	std::shared_ptr<Layout> panel; // the recipe on display
};
