#pragma once

class Player;
struct DATA_ACT_INFO;

void tellLamps(Player &player, DATA_ACT_INFO &record); // which one he has sent off, and which there are
