#pragma once
#include "config/Notations.h"
#include "features/general/GeneralController.h"
#include "ui/widgets/List.h"

struct GeneralRow;
class Gauge;
class Label;
class Sprite;

// How generals show, wherever they do. Their record is null where they aren't won yet.
std::string get_career_icon_res(int career); // empty for one without a sign
// The five stars of a place, its children tagged from 1. Each five levels light them anew in the next colour.
void render_general_starlv(Node &stars, int level, bool hidesUnlit = false);
int starOf(const GeneralRow &general, const GeneralInfo *info); // the one that he will have, before he is won

std::shared_ptr<Sprite> generalHead(const GeneralRow &general, float size); // null when there is no picture
// The spirits there are, of those that he takes for his next star, or to come at all.
void showSpirits(Gauge &bar, Label &label, const GeneralRow &general, const GeneralInfo *info);

// Attributes as they are worth reading, a row each.
std::vector<AttrValue> sortedAttributes(std::vector<AttrValue> list);
List<AttrValue> &makeAttributeList(Node &place, int rows);

// Generals on a stand, one at a time.
class GeneralStage {
public:
	GeneralStage(Node &place, float scale) : place(place), scale(scale) {}
	void show(const GeneralRow &general);
	void clear();

private:
	Node &place;
	const float scale;
	std::map<int, Node *> figures; // by resource: each is made once
	Node *stand = nullptr;
};
