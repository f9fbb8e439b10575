#pragma once

class Player;

// Lets him into the match that he has in the tournament's present phase, or refuses.
void enterKnockout(Player &player);
