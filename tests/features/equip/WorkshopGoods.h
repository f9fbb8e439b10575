#pragma once

// Items that the tests of the workshop share.
constexpr int HAT = 81200303, CLOTH = 81310404, ATTACK_JADE = 82140101;
