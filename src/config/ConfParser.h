#pragma once
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// Reads the INI dialect of all configuration files. The files rely on its peculiarities: a tab ends a line, and 007
// becomes 7. Blanks after "=" belong to the value, so "x = false" is the text " false", for which getBool returns true.
class ConfParser {
public:
	using Value = std::variant<double, bool, std::string>;

	enum class Dialect { client, battleServer };

	static ConfParser load(const std::string &path); // returns no sections if the file is missing
	static ConfParser parse(std::string_view text, Dialect dialect = Dialect::client);

	std::optional<Value> getValue(std::string_view section, std::string_view key) const;
	std::string getString(std::string_view section, std::string_view key, std::string_view defaultValue = {}) const;
	double getNumber(std::string_view section, std::string_view key, double defaultValue = 0) const;
	// Not rounded, in spite of the name.
	double getInt(std::string_view section, std::string_view key, double defaultValue = 0) const
	{
		return getNumber(section, key, defaultValue);
	}
	bool getBool(std::string_view section, std::string_view key, bool defaultValue = false) const;
	// Returns the value as the file contains it, without the blanks around it. For values that must not become numbers,
	// such as ids with leading zeros.
	std::string getRawText(std::string_view section, std::string_view key) const;
	std::vector<std::string> getSections() const { return sectionNames; } // in the order of the file

private:
	using Section = std::map<std::string, std::string, std::less<>>; // the unconverted texts of the values

	const std::string *findRawText(std::string_view section, std::string_view key) const;

	std::map<std::string, Section, std::less<>> data;
	std::vector<std::string> sectionNames;
};

// The dialect in which files are read. The battle server changes it before it loads any file.
struct ConfDialect {
	ConfParser::Dialect used = ConfParser::Dialect::client;
};
