#pragma once
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// Reads the INI dialect of all configuration files. Its oddities are part of it: a tab ends a line, blanks after "="
// belong to a text ("x = false" is the text " false", and reads as true), 007 becomes 7.
class ConfParser {
public:
	using Value = std::variant<double, bool, std::string>;

	enum class Dialect { client, battleServer };

	static ConfParser load(const std::string &path); // through the search paths; an absent file has no sections
	static ConfParser parse(std::string_view text, Dialect dialect = Dialect::client);

	std::optional<Value> getValue(std::string_view section, std::string_view key) const;
	std::string getString(std::string_view section, std::string_view key, std::string_view otherwise = {}) const;
	double getNumber(std::string_view section, std::string_view key, double otherwise = 0) const;
	double getInt(std::string_view section, std::string_view key, double otherwise = 0) const // not rounded either
	{
		return getNumber(section, key, otherwise);
	}
	bool getBool(std::string_view section, std::string_view key, bool otherwise = false) const;
	// For ids and keys that may look like a number: as it is written, without the blanks around it.
	std::string getVerbatim(std::string_view section, std::string_view key) const;
	std::vector<std::string> getSections() const { return order; } // in the order of the file

private:
	using Section = std::map<std::string, std::string, std::less<>>; // as written

	const std::string *written(std::string_view section, std::string_view key) const;

	std::map<std::string, Section, std::less<>> data;
	std::vector<std::string> order;
};

// Chosen by the battle-server host before anything is loaded.
struct ConfDialect {
	ConfParser::Dialect used = ConfParser::Dialect::client;
};
