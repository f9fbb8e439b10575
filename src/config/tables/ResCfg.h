#pragma once
#include "config/Table.h"
#include <set>

// A graphical resource. Tables and code refer to it by its number.
struct ResRow {
	int mId = 0;
	int mType = 0; // a ResourceType
	int mOrient = 1; // above 0 if the figure faces right
	std::string mPath; // path of the image and animation files, without extension
	std::string mPlist; // sprite sheet, if it differs from the animation's own
	double resHeight = 0; // height above the figure's feet at which its name, life bar and speech bubble appear
	bool showShadow = false;
	std::vector<std::string> mAnimationNames; // for a static image, the first entry is the name of its frame
	int mScaleType = 0; // a ResScaleType
	double mScaleX = 0, mScaleY = 0;
	double mBoundingBoxX = 0, mBoundingBoxY = 0; // size of the body above the figure's position
	int mAttackLightID = -1; // resource of the figure's projectiles; 0 or less for none
	int mNeedPreload = 0; // number of copies that are created during loading
	// Parts attached to the figure play the same animation as the figure. A part that lacks the animation plays its
	// second animation if this list contains the figure's animation, and otherwise its first.
	std::set<std::string> subBoneAltDefAni;
};

class ResCfg : public Table<ResRow> {
public:
	void load() override;
	const std::set<int> &getProjectileResIds() const { return sAllAttackLightID; }

private:
	std::set<int> sAllAttackLightID;
};
