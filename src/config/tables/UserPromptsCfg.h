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
	int min_lv = 0, max_lv = 0; // role level, both included
	std::vector<PromptSegment> content; // in the file, coloured parts stand between < and >
};

struct PromptImageRow {
	int id = 0;
	int min_lv = 0, max_lv = 0;
	std::string name; // name of a picture that consists of four quarters in images/preLoad/
};

// Hints and pictures for the loading screen of scenes.
class UserPromptsCfg : public Table<UserPromptRow> {
public:
	void load() override;
	const std::vector<PromptSegment> *get(int level) const; // a random hint for this role level
	const std::string *getImageName(int level) const;

private:
	std::map<int, PromptImageRow> promptsImage;
};
