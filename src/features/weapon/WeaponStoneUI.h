#pragma once
#include "features/weapon/StoneDetails.h"
#include "features/weapon/StoneUpgrade.h"
#include "features/weapon/WeaponSlots.h"
#include "ui/Screen.h"

// The stones in the weapon and in the stone bag. While the player upgrades a stone, the screen hides the weapon's
// slots, and taps in the bag mark the stones to be swallowed.
class WeaponStoneUI : public Screen<WeaponStoneUI> {
public:
	static constexpr const char *NAME = "WeaponStoneUI";
	explicit WeaponStoneUI(int slot = 1) : selectedSlot(slot) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;

private:
	using Stone = DATA_WEAPON_STONE;
	using MaybeStone = std::optional<Stone>;

	void createLists();
	void showMode();
	void updateStoneDetailInfo();

	void refreshLoadStone();
	void selectSlot(int slot);
	void selectNeighbour(int step);

	void refreshBag();
	void renderStone(ListItem &cell, const MaybeStone &stone);
	void onStoneTapped(const MaybeStone &stone, ListItem &cell);
	void showStoneTip(const Stone &stone, ListItem &cell);

	void refresh_on_scmd15046(const Stone &stone); // The stone in the bag was locked or unlocked.

	void enter_upgrade_mode(const Stone &stone);
	void enter_normal_mode(); // ends the upgrade
	void simulateSwallowStone(const Stone &stone);
	void markStonesOnPage();
	void reset_upgrade();

	int selectedSlot; // counted from 1
	MaybeStone stoneInSlot; // the stone in the selected slot
	std::optional<StoneUpgrade> upgrade; // empty while no stone is upgraded
	List<WeaponSlot> *slots = nullptr;
	List<MaybeStone> *bag = nullptr;
	std::optional<StoneDetails> details;
};
