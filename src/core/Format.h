#pragma once
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

// A value for a placeholder in a text. Any placeholder accepts any value: %s also accepts a number, and %d a text.
class Value {
public:
	Value(std::integral auto number) : kind(Kind::whole), whole(number) {}
	Value(std::floating_point auto number) : kind(Kind::real), real(number) {}
	Value(bool yes) : kind(Kind::text), text(yes ? "true" : "false") {}
	Value(std::string_view text) : kind(Kind::text), text(text) {}
	Value(const std::string &text) : kind(Kind::text), text(text) {}
	Value(const char *text) : kind(Kind::text), text(text ? text : "") {}

private:
	friend std::string fillPlaceholders(std::string_view pattern, std::initializer_list<Value> values);
	void appendTo(std::string &out, std::string_view placeholder) const;

	enum class Kind { whole, real, text } kind;
	int64_t whole = 0;
	double real = 0;
	std::string_view text;
};

// Replaces the placeholders %s, %d and %f (also %02d or %.2f) with the values, in this order. Placeholders without a
// value stay as they are, and "%%" becomes "%". Patterns from untrusted sources can do no harm.
std::string fillPlaceholders(std::string_view pattern, std::initializer_list<Value> values);

// The shortest text for a number without loss of precision: 5 gives "5", 0.5 gives "0.5".
std::string numberToText(double number);
