#pragma once
#include "config/Table.h"

struct PromptSegment {
	enum Colour { NO_COLOR, COLOR };
	std::string str;
	Colour colorId = NO_COLOR;
	bool operator==(const PromptSegment &) const = default;
};

struct UserPromptRow {
	int id = 0;
	int min_lv = 0, max_lv = 0; // range of hero levels that see the hint, both included
	std::vector<PromptSegment> content; // in the file, coloured parts of the text stand between < and >
};

struct PromptImageRow {
	int id = 0;
	int min_lv = 0, max_lv = 0;
	std::string name; // base name of a picture in images/preLoad/, which is stored as four quarters
};

// Hints and pictures for the loading screen between scenes.
class UserPromptsCfg : public Table<UserPromptRow> {
public:
	void load() override;
	const std::vector<PromptSegment> *get(int level) const; // returns a random hint for this hero level
	const std::string *getImageName(int level) const;

private:
	std::map<int, PromptImageRow> promptsImage;
};
