#pragma once
#include "config/Notations.h"
#include "features/general/GeneralController.h"
#include "ui/widgets/List.h"

struct GeneralRow;
class Gauge;
class Label;
class Sprite;

// How generals look on all screens. `info` is null for a general the player doesn't have.

std::string get_career_icon_res(int career); // empty for a career without an icon
// Shows a star level with the five sprites in `stars`, which have the tags 1 to 5. After every five levels, the stars
// start again in the next colour.
void render_general_starlv(Node &stars, int level, bool hidesUnlit = false);
// Returns the general's star level. If the general isn't activated yet, returns the level right after the activation.
int getGeneralStarLevel(const GeneralRow &general, const GeneralInfo *info);

std::shared_ptr<Sprite> createGeneralPortrait(const GeneralRow &general, float size); // null when there is no picture
// Shows how many of the general's spirits the player has, and how many the next star or the activation costs.
void showSpirits(Gauge &bar, Label &label, const GeneralRow &general, const GeneralInfo *info);

// Sort attributes by importance, and create a list with a row for each attribute.
std::vector<AttrValue> sortAttributes(std::vector<AttrValue> list);
List<AttrValue> &makeAttributeList(Node &parent, int rows);

// A stand with the figure of a general. It can show another general at any time.
class GeneralStage {
public:
	GeneralStage(Node &parent, float scale) : parent(parent), scale(scale) {}
	void show(const GeneralRow &general);
	void clear();

private:
	Node &parent;
	const float scale;
	std::map<int, Node *> figures; // by resource id; each figure is created only once
	Node *stand = nullptr;
};
