#pragma once
#include <string>

class AssistNPC;
class Node;
class Obj;

// Wards: allies that the hero has to keep alive, such as a cart, a lamp or a merchant.

// Shows a life bar above the head of a character. Unlike that of `attachLifeBar`, it updates itself. `frame` is the
// picture of the bar. The picture of the background has the same name with "di" at the end.
Node &addLifeBar(Obj &fighter, const std::string &frame, float heightAboveHead);
// Turns an ally into a ward: blows don't move it, and it has a life bar.
void makeProtectedAlly(AssistNPC &ally, float lifeBarHeight = 0);
// Returns the ally with this resource id, or null. If the scene has several, returns the last one.
AssistNPC *findProtectedAlly(int resId);
// The map marks some monsters that attack nobody but the ward. Makes the ward their target. Call after each new wave.
void sendMonstersAtProtectedAlly(const Obj &ward);
