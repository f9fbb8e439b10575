#pragma once
#include <string>

class AssistNPC;
class Node;
class Obj;

// Whom the hero has to keep alive: a cart, a lamp, a merchant.

// Over its head everybody sees how it fares: a bar of this frame, on its bed.
Node &showLife(Obj &whose, const std::string &frame, float over);
// An ally that only stands there and is guarded: no blow moves it.
void makeWard(AssistNPC &it, float over = 0);
// The last one in the scene that shows this resource; null when there is none.
AssistNPC *findWard(int resId);
// The monsters that the map tells to go for it do so, whoever else strikes them. To be called after each wave.
void sendAtWard(const Obj &ward);
