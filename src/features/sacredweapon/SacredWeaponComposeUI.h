#pragma once
#include "features/equip/MaterialSources.h"
#include "ui/Screen.h"

// The furnace: makes a material of others. One that can't be made leads to where it is found. A tapped ingredient takes
// the material's place; the row above leads back.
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
	void showIngredient(Layout &panel, int place, int goodsId, int need, bool preview);
	void showSources(int goodsId);
	void openIngredient(int goodsId, int lacking);
	void compose(bool atOnce);
	void made();
	void playNext(std::vector<int> queue);
	void playEffect(int goodsId, std::function<void()> ended);
	void finish();

	std::vector<int> breadcrumb; // from the material that is wanted to the one that shows
	const int root;
	int needed = 1; // of the one that shows; none, or less, when there are enough
	bool playing = false;
	std::shared_ptr<Layout> panel; // how the material is made
};
