/*
 * Reads the graphical resources by resource number and collects the numbers of those that serve as
 * projectiles.
 */
#include "config/tables/ResCfg.h"

template <class Fields> void fields(Fields &key, ResRow &row)
{
	key("resID", row.mId);
	key("type", row.mType);
	key("orient", row.mOrient);
	key("path", row.mPath);
	key("plist", row.mPlist);
	key("resHeight", row.resHeight);
	// Text other than exactly "1" leaves the figure without a shadow.
	key("showShadow", row.showShadow, [](const std::string &text) { return text == "1"; });
	key("animationName", row.mAnimationNames);
	key("scaleType", row.mScaleType);
	key("scaleX", row.mScaleX);
	key("scaleY", row.mScaleY);
	key("bbWidth", row.mBoundingBoxX);
	key("bbHeight", row.mBoundingBoxY);
	key("attackLightID", row.mAttackLightID);
	key("needPreload", row.mNeedPreload);
	// The words become a set, so duplicates vanish and looking up an animation's name is quick.
	key("subBoneAltDefAni", row.subBoneAltDefAni, [](const std::string &text) {
		const auto names = parseWords(text);
		return std::set<std::string>(names.begin(), names.end());
	});
}

void ResCfg::load()
{
	readMainFile("ini/resources.ini", &ResRow::mId);
	sAllAttackLightID.clear();
	// Resources without a projectile have -1 or 0 here and must stay out of the set, which holds
	// each shared projectile once.
	for(auto &[id, row] : all())
		if(row.mAttackLightID > 0)
			sAllAttackLightID.insert(row.mAttackLightID);
}
