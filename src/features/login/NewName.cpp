/*
 * Builds random role names from word lists in the text table and checks names that are to be used
 * for a role.
 */
#include "features/login/NewName.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "core/Random.h"
#include "core/Texts.h"
#include "features/chat/BlockWordController.h"

namespace {
std::string pickRandomWord(const std::string &key)
{
	// One text holds all words, separated by "#": "Li#Wang#Zhao" gives three. The random number
	// starts at one, hence the minus one for the index.
	const auto words = split(text(key), "#");
	return words.empty() ? "" : words[the<ShowRandom>().fromOneTo(words.size()) - 1];
}
}

std::string createRandomName(int gender)
{
	const std::string forename =
		gender == GenderType::Female ? "create_role.forename_woman_" : "create_role.forename_man_";
	return pickRandomWord("create_role.surname") + pickRandomWord(forename + "0") + pickRandomWord(forename + "1");
}

const char *getNameErrorKey(const std::string &name)
{
	constexpr size_t MAX_BYTES = 18; // six Chinese characters
	if(name.empty())
		return "create_role.role_name_empty";
	// size() counts bytes, not characters: in UTF-8, 18 Latin letters fit, but seven Chinese
	// characters take 21 bytes and are refused.
	if(name.size() > MAX_BYTES)
		return "create_role.role_name_too_long";
	return the<BlockWordController>().check_name(name) ? nullptr : "create_role.invalid_role_name";
}
