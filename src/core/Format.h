#pragma once
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

// One value for a place in a text: a number or a text, whatever the place is marked for.
class Value {
public:
	Value(std::integral auto number) : kind(Kind::whole), whole(number) {}
	Value(std::floating_point auto number) : kind(Kind::real), real(number) {}
	Value(bool yes) : kind(Kind::text), text(yes ? "true" : "false") {}
	Value(std::string_view text) : kind(Kind::text), text(text) {}
	Value(const std::string &text) : kind(Kind::text), text(text) {}
	Value(const char *text) : kind(Kind::text), text(text ? text : "") {}

private:
	friend std::string fill(std::string_view pattern, std::initializer_list<Value> values);
	void write(std::string &out, std::string_view place) const;

	enum class Kind { whole, real, text } kind;
	int64_t whole = 0;
	double real = 0;
	std::string_view text;
};

// Puts the values in the places %s, %d, %f (also %02d, %.2f) in their order. A place without a value stays as it is,
// "%%" becomes "%"; nothing in a text from outside can do harm here.
std::string fill(std::string_view pattern, std::initializer_list<Value> values);

// The shortest text that reads back to the same number: 5 gives "5", 0.5 gives "0.5".
std::string numberText(double number);
