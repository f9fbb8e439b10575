#pragma once

struct TipItem;
struct PlayerCard;

// What the buttons of tips do in other features.

void askToSell(const TipItem &item);
void openComposeScreen(const TipItem &item);
void openDecomposeScreen(const TipItem &item);
// Opens the workshop on this EquipTab, and selects the item that the hero wears in `equipCell`. 0 selects none.
void openEquipScreen(int tab, int equipCell = 0);
void strengthenMountEquip(const TipItem &item);

void addFriend(const PlayerCard &player);
void askToDeleteFriend(const PlayerCard &player);
void openChatWith(const PlayerCard &player);
void requestPlayerProfile(const PlayerCard &player);
void openPowerComparison(const PlayerCard &player);
void inviteToDuel(const PlayerCard &player);
