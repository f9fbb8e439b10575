#include "engine/FileSystem.h"
#include <filesystem>

namespace {
// The key that a call like text("mail.days", 3) writes out, from behind the quotation mark; `more` says that the code
// goes on putting it together.
struct Asked {
	std::string key;
	bool more;
};

std::vector<Asked> keysIn(const std::string &code)
{
	std::vector<Asked> keys;
	for(const std::string_view call : {"text(\"", "markup(\""})
		for(size_t at = code.find(call); at != code.npos; at = code.find(call, at + 1)) {
			if(at > 0 && (std::isalnum(static_cast<unsigned char>(code[at - 1])) || code[at - 1] == '_'))
				continue; // another function
			const size_t start = at + call.size(), end = code.find('"', start);
			keys.push_back({code.substr(start, end - start), code.compare(end + 1, 2, " +") == 0});
		}
	return keys;
}
}

// Every key that the code writes out stands in the text table; of a key that is put together, its beginning does.
TEST(TextKeys, WhatTheCodeAsksForIsThere)
{
	const std::string table = "\n" + readFile(SOURCE_ROOT "/res/text/zh.txt").value();
	size_t found = 0;
	for(auto &entry : std::filesystem::recursive_directory_iterator(SOURCE_ROOT "/src")) {
		const auto &path = entry.path();
		if(path.extension() != ".cpp" || path.parent_path().filename() == "engine") // which knows no texts
			continue;
		for(auto &[key, more] : keysIn(*readFile(path))) {
			EXPECT_NE(table.find("\n" + key + (more ? "" : "=")), table.npos) << path.filename() << " asks for " << key;
			found++;
		}
	}
	EXPECT_GT(found, 20u);
}
