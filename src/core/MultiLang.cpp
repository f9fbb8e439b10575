/*
 * Reads lines of the form key=text into a table that `text` searches. Lines without an equals sign
 * or with "#" at the start are skipped.
 */
#include "core/MultiLang.h"
#include "core/Log.h"
#include "core/Texts.h"
#include "engine/Files.h"
#include <sstream>

MultiLang::MultiLang() = default;
MultiLang::~MultiLang() = default;

void MultiLang::load(const std::string &file)
{
	const auto content = the<Files>().read(file);
	if(!content)
		return ccerr("the text table %s is missing", file);

	std::istringstream lines(*content);
	std::string line;
	while(std::getline(lines, line)) {
		// The first equals sign ends the key, so the text may contain more of them.
		const size_t equalsSign = line.find('=');
		const bool isComment = line.starts_with('#');
		// A repeated key replaces the earlier text, also across several loaded files.
		if(equalsSign != line.npos && !isComment)
			texts[line.substr(0, equalsSign)] = unescapeLineBreaks(line.substr(equalsSign + 1));
	}
}

const std::string *MultiLang::find(const std::string &key) const
{
	const auto found = texts.find(key);
	return found == texts.end() ? nullptr : &found->second;
}
