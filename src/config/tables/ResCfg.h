#pragma once
#include "config/Table.h"
#include <set>

// What can be shown, by the number that tables and code know it by.
struct ResRow {
	int mId = 0;
	int mType = 0; // ResourceType
	int mOrient = 1; // above 0 the art faces right
	std::string mPath; // of the files, without extension
	std::string mPlist; // the sheet when it is another file than the animation's own
	double resHeight = 0; // where names, bars and speech hang
	bool showShadow = false;
	std::vector<std::string> mAnimationNames; // a static image: its frame first
	int mScaleType = 0; // ResScaleType
	double mScaleX = 0, mScaleY = 0;
	double mBoundingBoxX = 0, mBoundingBoxY = 0; // the body, centred on the position
	int mAttackLightID = -1; // the resource of its flying attacks; 0 or less for none
	int mNeedPreload = 0; // so many are made during loading
	std::set<std::string> subBoneAltDefAni; // for these, attached armatures without them play their second movement
};

class ResCfg : public Table<ResRow> {
public:
	void load() override;
	const std::set<int> &attackLights() const { return sAllAttackLightID; }

private:
	std::set<int> sAllAttackLightID;
};
