#pragma once
#include "engine/Geometry.h"
#include <string>

class Layout;
class Node;
struct PlayerCard;

// Shows somebody in a row or on a plate, wherever it comes from: his head in "nodeIcon", then "ttfName", "ttfLv",
// "ttfPower" and "ttfCareer". What the layout lacks is left out. Who is away is a shadow.
void showPlayer(const Layout &form, const PlayerCard &player, bool there = true);

// His place in a ranking, by the nodes of "ui/arena/arenaRankItem": the first three have rows and medals of their own,
// in "nodeRank1" to "nodeRank4"; of all others the number stands in "nodePlace". 0 for none.
void showPlace(Layout &form, int rank);

void showHead(Node &place, const PlayerCard &player, bool there = true); // as large as the place
void showHead(Node &place, int career); // of somebody of whom a ranking tells no more
inline constexpr Rgb PLAYER_AWAY{0x9A, 0x84, 0x68}; // texts about who is away
