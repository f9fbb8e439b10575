/*
 * Translates the text properties that the map gives a monster into typed values, which
 * Monster::initSceneConfig then applies. Optional members stay empty when their property is
 * missing, while plain numbers become 0.
 */
#include "scene/actors/MonsterSetup.h"
#include "core/Texts.h"
#include <algorithm>

namespace {
std::string getText(const SceneConfig &config, const char *key)
{
	const auto property = config.find(key);
	return property == config.end() ? "" : property->second;
}

int getNumber(const SceneConfig &config, const char *key)
{
	// A missing key gives an empty text, and atoi turns that or any text without a leading number
	// into 0.
	return std::atoi(getText(config, key).c_str());
}

std::optional<int> findNumber(const SceneConfig &config, const char *key)
{
	// Keeps a missing property apart from a 0: "dialogID" set to "0" gives 0, but without the key
	// the result is empty.
	if(!config.contains(key))
		return {};
	return getNumber(config, key);
}

// The parameter is unsigned because isalnum is undefined for negative values, which a plain char
// may have.
bool isPartOfAssignment(unsigned char letter)
{
	return std::isalnum(letter) || letter == '_' || letter == '=';
}
}

MonsterSetup::MonsterSetup(const SceneConfig &config)
	: initState(findNumber(config, "initState")), initStateParam(getText(config, "initStateParam")),
	  reviveDuration(std::atof(getText(config, "reviveDuration").c_str())),
	  reviveGroup(getNumber(config, "reviveGroupID")), dialogInVision(findNumber(config, "dialogID")),
	  attackGuide(findNumber(config, "atkGuideID")), dropGuide(getNumber(config, "dropGuideID"))
{
	const std::string orient = getText(config, "initOrient");
	// Any other text leaves `facing` empty, and the monster isn't turned.
	if(orient == "left")
		facing = ObjOrientation::eLeft;
	else if(orient == "right")
		facing = ObjOrientation::eRight;
	setExtraParam(getText(config, "extra_param"));
}

// Reads assignments like "camp=1,team_3v3_attack_seq=2". Any characters may separate them.
void MonsterSetup::setExtraParam(std::string text)
{
	std::ranges::replace_if(text, std::not_fn(isPartOfAssignment), ' ');
	for(const std::string &assignment : split(text, " ")) {
		const size_t equalSign = assignment.find('=');
		if(equalSign == std::string::npos)
			continue;
		const std::string key = assignment.substr(0, equalSign);
		// In "camp=2" the equal sign is at index 4, so the number is read from index 5. Unknown
		// keys are ignored, and the last of several equal keys wins.
		const int value = std::atoi(assignment.c_str() + equalSign + 1);
		if(key == "camp")
			camp = value;
		else if(key == "team_3v3_attack_seq")
			team3v3AttackSeq = value;
	}
}
