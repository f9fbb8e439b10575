#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// The pieces between any of the separator signs; empty ones are left out.
std::vector<std::string> split(std::string_view text, std::string_view signs);
// The pieces between whole separators, empty ones included; none at all for an empty separator.
std::vector<std::string> split_2(std::string_view text, std::string_view separator);

std::string trim(std::string_view text); // without white space at both ends

std::string withBreaks(std::string text); // with a line feed for each "\\n" of a file of one-line texts

std::string urlencode(std::string_view text);
// For a value that may have come encoded: changes only what would end it or mean something else in an address.
std::string urlValue(std::string_view text);
std::string urldecode(std::string_view text);
std::string table_to_url_string(const std::vector<std::pair<std::string, std::string>> &entries); // encodes nothing

// The path of the folder that holds a path: "a/b" gives "a", "c" gives ".".
std::string dirname(std::string path);
int UTF8WordCount(std::string_view text); // its number of characters
