#pragma once

// Items that the tests of the workshop share. A stone without a number has level 1.
constexpr int HAT = 81200303, CLOTH = 81310404;
constexpr int ATTACK_JADE = 82140101, ATTACK_JADE_2 = 82140201, ATTACK_JADE_3 = 82140301;
constexpr int LIFE_JADE = 82010101, LIFE_JADE_2 = 82010201, DEFENCE_JADE_2 = 82050201;
