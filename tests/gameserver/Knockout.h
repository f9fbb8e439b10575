#pragma once

class Player;

// Lets the player enter a match in the current phase of the tournament, or sends a refusal.
void enterKnockoutMatch(Player &player);
