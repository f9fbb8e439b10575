#pragma once
#include <memory>
#include <string>

class Label;
class Layout;
class Node;
struct DATA_GUILD_MEMBER;
struct PlayerCard;

PlayerCard cardOf(const DATA_GUILD_MEMBER &member);

void showPost(Layout &form, int post); // fills "sprPosition" and "ttfPosition"
void writeDown(Label &label, const std::string &name, float height, float largest);
std::shared_ptr<Node> makeTally(int post, bool lit = true); // a hanging plate with the post's name

std::string getUnionTechIconSpriteFrameName(int skill); // empty if there is no such technology
