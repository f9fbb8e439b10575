/*
 * Names the two axes; neither of them has the value 0.
 */
#pragma once

enum Direction { DIRECTION_HORIZONTAL = 1, DIRECTION_VERTICAL = 2 };
