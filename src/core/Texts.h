#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Splits a text at any of the characters in `separators`. Empty parts are left out.
std::vector<std::string> split(std::string_view text, std::string_view separators);
// Splits a text at each whole separator. Empty parts are kept. With an empty separator the result is empty.
std::vector<std::string> split_2(std::string_view text, std::string_view separator);

std::string trim(std::string_view text);

std::string unescapeLineBreaks(std::string text); // replaces each backslash followed by n with a line feed

std::string urlencode(std::string_view text);
// Encodes a value for a URL. Harmless punctuation and parts that are already encoded stay as they are.
std::string encodeUrlValue(std::string_view text);
std::string urldecode(std::string_view text);
// Joins the entries to the query of a URL, such as "id=1&name=a". The values have to be encoded already.
std::string table_to_url_string(const std::vector<std::pair<std::string, std::string>> &entries);

// The path of the folder that holds a path: "a/b" gives "a", "c" gives ".".
std::string dirname(std::string path);
int UTF8WordCount(std::string_view text); // the number of characters, not of words
