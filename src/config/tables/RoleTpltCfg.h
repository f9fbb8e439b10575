#pragma once
#include "config/Table.h"

// How the heroes of a career and gender look and sound.
struct RoleTpltRow {
	int id = 0; // (career - 1) * 2 + gender
	int career = 1, gender = 1; // a Career and a GenderType
	int res_id = 0;
	std::string headimg, halfimg; // names of pictures in images/headandhalf/
	int role_audio = 0; // sound that is played when the player chooses the career
	int dead_audio = 0, hitted_audio = 0, victory_audio = 0;
};

class RoleTpltCfg : public Table<RoleTpltRow> {
public:
	void load() override;
	const RoleTpltRow &get(int id) const; // returns an empty row if there is none
	const RoleTpltRow &getByCareerGender(int career, int gender) const { return get((career - 1) * 2 + gender); }
	std::pair<int, int> getCareerGenderByResId(int resId) const; // returns 1 and 1 if no hero has this figure

private:
	RoleTpltRow nobody;
};
