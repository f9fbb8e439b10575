#pragma once
#include "features/weapon/WeaponSlots.h"
#include "features/weapon/WeaponStones.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// The stones in the weapon and in the stone bag. To upgrade a stone, the player marks others that it will swallow; the
// result is shown before it is saved.
class WeaponStoneUI : public Screen<WeaponStoneUI> {
public:
	static constexpr const char *NAME = "WeaponStoneUI";
	explicit WeaponStoneUI(int slot = 1) : selectedSlot(slot) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;

	void refresh_on_scmd15046(const DATA_WEAPON_STONE &stone); // The stone was locked or unlocked.
	void enter_normal_mode();

private:
	using Stone = DATA_WEAPON_STONE;
	using MaybeStone = std::optional<Stone>;

	void createLists();
	void refreshLoadStone();
	void refreshBag();
	void selectSlot(int newSlot);
	void updateStoneDetailInfo();
	void showStone(const Stone &stone);
	void showStoneLevel(const Stone &stone);
	void showSuit(int goodsId);
	void renderStone(ListItem &cell, const MaybeStone &stone);
	void onStoneTapped(const MaybeStone &stone, ListItem &cell);
	void setUpgradeMode(bool isUpgrading);
	void enter_upgrade_mode(const Stone &stone);
	void simulateSwallowStone(const Stone &stone);
	void markStonesToSwallow();
	void reset_upgrade();
	void saveOrStartUpgrade();
	bool canSelectedStoneSwallow(const Stone &stone) const;
	bool isMarked(ObjId id) const;

	int selectedSlot; // counted from 1
	bool upgrading = false;
	MaybeStone previewedStone; // the selected stone as it will be after swallowing all marked ones
	MaybeStone selectedStone; // the selected stone as it is now
	std::vector<ObjId> markedStones; // stones to be swallowed, in this order
	List<MaybeStone> *bag = nullptr;
	List<WeaponSlot> *slots = nullptr;
	List<SuitMember> *members = nullptr;
	List<SuitBonus> *bonuses = nullptr;
};
