#pragma once

struct TipItem;
struct PlayerCard;

// What the buttons of tips do in other features.

void sellFromTip(const TipItem &item);
void composeFromTip(const TipItem &item);
void takeApart(const TipItem &item);
void toWorkshop(int tab, int cell); // `tab` is an EquipTab; selects the item that the hero wears in `cell`
void strengthenMountGear(const TipItem &item);

void addFriend(const PlayerCard &player);
void dropFriend(const PlayerCard &player);
void chatWith(const PlayerCard &player);
void viewPlayer(const PlayerCard &player);
void comparePower(const PlayerCard &player);
void sparWith(const PlayerCard &player);
