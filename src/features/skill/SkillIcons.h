#pragma once

class Node;

void showSkillIcon(Node &parent, int skillId); // in place of the node's children
void addSkillGlow(Node &icon); // a light behind the icon of a skill that can be learnt
