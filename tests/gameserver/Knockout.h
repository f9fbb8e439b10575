#pragma once

class Player;

// Lets the player into the match of the tournament's current phase, or refuses.
void enterKnockout(Player &player);
