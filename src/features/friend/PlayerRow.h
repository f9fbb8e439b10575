#pragma once
#include "engine/Geometry.h"
#include <string>

class Layout;
class Node;
struct PlayerCard;

// Shows a player in a layout: the portrait in "nodeIcon", then "ttfName", "ttfLv", "ttfPower" and "ttfCareer". Nodes
// that the layout lacks are skipped. Inactive players, for example offline ones, are shown in dark colours.
void showPlayer(const Layout &form, const PlayerCard &player, bool there = true);

// Shows a rank in the nodes of "ui/arena/arenaRankItem". The first three ranks have nodes and medals of their own,
// "nodeRank1" to "nodeRank3". All others share "nodeRank4", with the number in "nodePlace". 0 means no rank.
void showPlace(Layout &form, int rank);

void showHead(Node &place, const PlayerCard &player, bool there = true); // scaled to the size of the node
void showHead(Node &place, int career); // for rankings that only send the career
inline constexpr Rgb PLAYER_AWAY{0x9A, 0x84, 0x68}; // text colour for offline players
