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
	for(std::string line; std::getline(lines, line);) {
		const size_t sign = line.find('=');
		if(sign != line.npos && !line.starts_with('#'))
			texts[line.substr(0, sign)] = unescapeLineBreaks(line.substr(sign + 1));
	}
}

const std::string *MultiLang::find(const std::string &key) const
{
	const auto it = texts.find(key);
	return it == texts.end() ? nullptr : &it->second;
}
