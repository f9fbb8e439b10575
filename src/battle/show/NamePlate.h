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

	Label &mNameTtf;

private:
	Sprite *title = nullptr;
};
