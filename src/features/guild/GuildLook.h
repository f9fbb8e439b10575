#pragma once
#include <memory>
#include <string>

class Label;
class Layout;
class Node;
struct DATA_GUILD_MEMBER;
struct PlayerCard;

PlayerCard cardOf(const DATA_GUILD_MEMBER &member);

void showPost(Layout &form, int post); // its plate, in "sprPosition" and "ttfPosition"
void writeDown(Label &label, const std::string &name, float height, float largest); // from top to bottom
std::shared_ptr<Node> makeTally(int post, bool lit = true); // its name runs down; it hangs from its place

std::string getUnionTechIconSpriteFrameName(int skill); // empty for none
