#pragma once

struct TipItem;
struct PlayerCard;

// Where the buttons of tips lead, in other features.

void sellFromTip(const TipItem &item); // once the player agreed
void composeFromTip(const TipItem &item);
void takeApart(const TipItem &item);
void toWorkshop(int tab, int cell); // with what is worn there chosen; see EquipTab
void strengthenMountGear(const TipItem &item);

void addFriend(const PlayerCard &player);
void dropFriend(const PlayerCard &player); // once the player agreed
void chatWith(const PlayerCard &player);
void viewPlayer(const PlayerCard &player);
void comparePower(const PlayerCard &player);
void sparWith(const PlayerCard &player);
