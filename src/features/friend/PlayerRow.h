#pragma once
#include "engine/Geometry.h"
#include <string>

class Layout;
class Node;
struct PlayerCard;

// Shows a player in a layout: the portrait in "nodeIcon", then "ttfName", "ttfLv", "ttfPower" and "ttfCareer". Nodes
// that the layout lacks are skipped. Inactive players, for example offline ones, are shown in dark colours.
void showPlayer(const Layout &form, const PlayerCard &player, bool isActive = true);

// Shows a rank in the nodes of "ui/arena/arenaRankItem". The first three ranks have nodes and medals of their own,
// "nodeRank1" to "nodeRank3". All others share "nodeRank4", with the number in "nodePlace". 0 means no rank.
void showPlayerRank(Layout &form, int rank);

void showPortrait(Node &parent, const PlayerCard &player, bool isActive = true); // scaled to the size of the node
void showPortrait(Node &parent, int career); // for rankings that only send the career
inline constexpr Rgb PLAYER_AWAY{0x9A, 0x84, 0x68}; // text colour for offline players
