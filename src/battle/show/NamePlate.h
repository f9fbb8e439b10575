#pragma once
#include "engine/Node.h"
#include <optional>

class Label;
class Sprite;

// The name above a figure, and the picture of its title.
class NamePlate : public Node {
public:
	NamePlate();

	void setName(const std::string &name, std::optional<Rgb> color);
	void setNameColor(Rgb pure); // one of the pure colours of `Color`, see Palette.h
	bool showTitle(int titleId); // false if the title or its picture is missing; the old one stays

	Size totalSize() const; // size of name and title together
	// Moves name and title up from their usual place, or hides them.
	void setOffsetAndVisibility(float offset, bool isShown);

	Label &mNameTtf;

private:
	Sprite *title = nullptr;
	float lifted = 0;
};
