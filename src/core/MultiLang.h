#pragma once
#include "core/Format.h"
#include "engine/Runtime.h"
#include <unordered_map>

// The text table: texts that the player sees, by key. Other texts come from layouts, game tables and the server.
class MultiLang {
public:
	MultiLang();
	~MultiLang();

	void load(const std::string &file = "text/zh.txt");
	const std::string *find(const std::string &key) const;

private:
	std::unordered_map<std::string, std::string> texts;
};

// Returns the text of a key and fills its placeholders with the values. Empty if there is no such key.
template <class... Values> std::string text(const std::string &key, const Values &...values)
{
	const std::string *found = the<MultiLang>().find(key);
	if(!found)
		return {};
	if constexpr(sizeof...(values) == 0)
		return *found;
	else
		return fillPlaceholders(*found, {Value(values)...});
}
