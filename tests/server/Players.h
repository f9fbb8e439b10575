/*
 * Gives the tests distinct, fixed ids for up to three players.
 */
#pragma once
#include "net/ObjId.h"

constexpr ObjId PLAYER{77001}, OTHER{77002}, THIRD{77003};
