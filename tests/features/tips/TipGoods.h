/*
 * Goods ids shared by the picture tests and the behaviour tests of tips.
 */
#pragma once

constexpr int HAT = 81200202, FRAGMENT = 80310303, BUNS = 85100401;
