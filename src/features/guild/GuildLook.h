#pragma once
#include <memory>
#include <string>

class Label;
class Layout;
class Node;
struct DATA_GUILD_MEMBER;
struct PlayerCard;

PlayerCard toPlayerCard(const DATA_GUILD_MEMBER &member);

void showGuildPost(Layout &layout, int post); // fills "sprPosition" and "ttfPosition"
void writeNameVertically(Label &label, const std::string &name, float height, float maxFontSize);
std::shared_ptr<Node> createPostNamePlate(int post, bool isLit = true); // a hanging plate with the post's name

std::string getUnionTechIconSpriteFrameName(int skill); // empty if there is no such technology
