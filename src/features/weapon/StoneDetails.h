#pragma once
#include "features/weapon/WeaponStones.h"
#include "ui/widgets/List.h"
#include <optional>

class DialogUI;

// The part of the stone screen that describes a stone: its level, its attribute and its suit.
class StoneDetails {
public:
	explicit StoneDetails(const DialogUI &screen);
	void show(const std::optional<DATA_WEAPON_STONE> &stone);
	void showLevel(const DATA_WEAPON_STONE &stone);

private:
	void showName(const DATA_WEAPON_STONE &stone);
	void showSuit(const WeaponStoneSuitRow *suit); // null for a stone without a suit

	const DialogUI &screen;
	List<SuitMember> &members;
	List<SuitBonus> &bonuses;
};

Rgb getStoneColor(int goodsId); // for texts on a dark background
