#pragma once
#include "engine/Node.h"
#include <optional>

class Label;
class Sprite;

// What stands over a figure: its name, and the picture of the title it bears.
class NamePlate : public Node {
public:
	NamePlate();

	void setName(const std::string &name, std::optional<Rgb> color);
	void setNameColor(Rgb pure); // see Palette.h
	bool showTitle(int titleId); // false when there is no such title or picture: the earlier one stays

	Size extent() const; // of name and title
	void lift(float by, bool shown); // above its place, where others stand too

	Label &mNameTtf;

private:
	Sprite *title = nullptr;
	float lifted = 0;
};
