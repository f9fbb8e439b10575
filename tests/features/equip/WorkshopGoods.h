#pragma once

// What tests of the workshop work on.
constexpr int HAT = 81200303, CLOTH = 81310404, ATTACK_JADE = 82140101;
