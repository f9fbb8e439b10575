#pragma once
#include <algorithm>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// A value in the notation of design tables, manifests and server replies: {a=1, ["b"]="text", {1, 2}, [7]=true}. Texts
// are only parsed, never executed. Missing entries of a table have the kind `nothing`.
class Literal {
public:
	enum class Kind { nothing, number, boolean, text, table };

	Literal() = default;
	explicit Literal(double number) : type(Kind::number), number(number) {}
	explicit Literal(bool yes) : type(Kind::boolean), number(yes) {}
	explicit Literal(std::string text) : type(Kind::text), content(std::move(text)) {}
	static Literal emptyTable();

	Kind kind() const { return type; }
	explicit operator bool() const { return type != Kind::nothing; }
	double num(double defaultValue = 0) const { return type == Kind::number ? number : defaultValue; }
	bool flag() const { return type == Kind::boolean && number; }
	const std::string &text() const { return content; } // empty unless it is a text

	const Literal &operator[](const std::string &key) const;
	const Literal &operator[](int place) const; // places count from 1
	// The items 1, 2, 3 ... An item that skips a number is a named entry.
	const std::vector<Literal> &list() const { return items; }
	const std::map<std::string, Literal> &namedEntries() const { return named; }

private:
	friend class LiteralReader;
	Kind type = Kind::nothing;
	double number = 0;
	std::string content;
	std::vector<Literal> items;
	std::map<std::string, Literal> named;
};

// Converts a number from a downloaded file to an integer between 0 and `max`.
template <class Whole> Whole toClampedInteger(const Literal &number, double max)
{
	const double value = number.num();
	return value > 0 ? static_cast<Whole>(std::min(value, max)) : 0;
}

struct LiteralError : std::runtime_error {
	using runtime_error::runtime_error;
};

// Prints a value to the console in debug builds. Tables nested deeper than `depth` are printed without their content.
void var_dump(const Literal &value, int depth = 5);

std::vector<Literal> parseLiterals(std::string_view text); // separated by commas; throws LiteralError
Literal parseLiteral(std::string_view text); // a single value; Kind::nothing for an empty text
// Expects the word `return` and a value, or an empty text, which gives Kind::nothing. Returns nullopt if the text is
// invalid.
std::optional<Literal> parseReturnStatement(std::string_view text);
