/*
 * Parses values in a table notation like that of Lua and gives access to the result. LiteralReader
 * walks through the text once from left to right: value recognizes the kind of a value by its
 * first characters, and value, table and entry call one another for nested tables. Errors are
 * thrown as LiteralError, which parseLiterals and parseLiteral pass on and parseReturnStatement
 * turns into nullopt. The result is a tree of Literals, in which the operators [] look up entries
 * and which var_dump prints.
 */
#include "config/Literal.h"
#include "core/Log.h"
#include <charconv>

namespace {
// Lookups return a reference to this object if an entry is missing. It has no entries itself, so
// chained lookups such as a["b"]["c"] work even if "b" is missing.
const Literal NOTHING;
// Each level is a recursion through value, table and entry, so this also limits the use of the
// stack.
constexpr size_t MAX_DEPTH = 64; // maximum depth of nested tables
// Maximum number of values in one text. Limits the memory, since a value needs much more than its characters.
constexpr int MAX_VALUES = 1 << 20;

bool isNameChar(char c)
{
	return c == '_' || std::isalnum(static_cast<unsigned char>(c));
}
}

// Keeps only a view of the text, which must exist as long as the reader.
class LiteralReader {
public:
	explicit LiteralReader(std::string_view text) : rest(text) {}

	bool atEnd()
	{
		skipBlanks();
		return rest.empty();
	}

	bool take(char sign)
	{
		skipBlanks();
		if(rest.empty() || rest.front() != sign)
			return false;
		rest.remove_prefix(1);
		return true;
	}

	bool takeWord(std::string_view word)
	{
		skipBlanks();
		if(!rest.starts_with(word))
			return false;
		// Without this check, "nilly" would be read as nil with "ly" left over.
		const bool isLongerWord = rest.size() > word.size() && isNameChar(rest[word.size()]);
		if(isLongerWord)
			return false;
		rest.remove_prefix(word.size());
		return true;
	}

	Literal value(size_t depth = 0)
	{
		valueCount++;
		// The count covers the whole text, including nested values and keys in brackets.
		if(valueCount > MAX_VALUES)
			fail("too many values");
		skipBlanks();
		if(rest.empty())
			fail("a value is missing");

		if(rest.front() == '"' || rest.front() == '\'')
			return Literal(quotedText());
		if(take('{'))
			return table(depth + 1);
		if(takeWord("true"))
			return Literal(true);
		if(takeWord("false"))
			return Literal(false);
		if(takeWord("nil"))
			return {};
		// There is no negative hexadecimal notation: "-0x10" goes to decimalNumber, which reads
		// "-0" and then fails because of the "x".
		const bool isHexadecimal = rest.starts_with("0x") || rest.starts_with("0X");
		return Literal(isHexadecimal ? hexadecimalNumber() : decimalNumber());
	}

	[[noreturn]] void fail(const char *problem)
	{
		const std::string nextChars(rest.substr(0, 20));
		throw LiteralError(std::string(problem) + " at \"" + nextChars + "\"");
	}

private:
	void skipBlanks() // also skips comments, from "--" to the end of the line
	{
		while(true) {
			while(!rest.empty() && std::isspace(static_cast<unsigned char>(rest.front())))
				rest.remove_prefix(1);
			if(!rest.starts_with("--"))
				return;
			// Without a line break, find returns npos, and the comment extends to the end of the
			// text.
			rest.remove_prefix(std::min(rest.find('\n'), rest.size()));
		}
	}

	double hexadecimalNumber()
	{
		uint64_t number = 0;
		finishNumber(std::from_chars(rest.data() + 2, rest.data() + rest.size(), number, 16));
		return number;
	}

	double decimalNumber()
	{
		double number = 0;
		// std::from_chars doesn't accept a leading plus sign.
		const char *start = rest.data() + (rest.front() == '+' ? 1 : 0);
		const auto result = std::from_chars(start, rest.data() + rest.size(), number);
		// std::from_chars also reads "inf" and "nan" as numbers, which this notation doesn't have.
		if(!std::isfinite(number))
			fail("this is not a value");
		finishNumber(result);
		return number;
	}

	void finishNumber(std::from_chars_result result)
	{
		const char *end = rest.data() + rest.size();
		// Rejects "12abc", which would otherwise be the number 12 with a rest. Failing before the
		// text is consumed lets the message show the number from its start.
		const bool isFollowedByName = result.ptr != end && isNameChar(*result.ptr);
		if(result.ec != std::errc() || isFollowedByName)
			fail("this is not a value");
		rest.remove_prefix(result.ptr - rest.data());
	}

	std::string quotedText()
	{
		const char quote = nextChar();
		const std::string specialChars{quote, '\\'};
		std::string text;
		while(true) {
			// Copies everything up to the next quote or backslash at once. If there is none, this
			// takes the whole rest, and nextChar reports the missing quote.
			const size_t length = std::min(rest.find_first_of(specialChars), rest.size());
			text += rest.substr(0, length);
			rest.remove_prefix(length);
			if(nextChar() == quote)
				return text;
			text += escapedChar();
		}
	}

	char nextChar()
	{
		if(rest.empty())
			fail("a text has no closing quote");
		const char c = rest.front();
		rest.remove_prefix(1);
		return c;
	}

	// Reads what follows a backslash: a letter, a sign or up to three digits.
	char escapedChar()
	{
		const auto isDigit = [](char c) { return std::isdigit(static_cast<unsigned char>(c)); };
		const char c = nextChar();
		if(isDigit(c)) {
			int code = c - '0';
			// Stops after three digits, so "\0651" is the character 65, "A", followed by an
			// ordinary "1".
			for(int digits = 1; digits < 3 && !rest.empty() && isDigit(rest.front()); digits++)
				code = code * 10 + (nextChar() - '0');
			return static_cast<char>(code);
		}
		switch(c) {
		case 'n': return '\n';
		case 'r': return '\r';
		case 't': return '\t';
		default: return c;
		}
	}

	Literal table(size_t depth)
	{
		if(depth > MAX_DEPTH)
			fail("tables are nested too deep");
		Literal result = Literal::emptyTable();
		// value has already taken the opening brace. Testing for the closing brace before each
		// entry allows {} and a separator after the last entry, as in {1, 2,}.
		while(!take('}')) {
			entry(result, depth);
			const bool hasSeparator = take(',') || take(';');
			if(hasSeparator)
				continue;
			if(!take('}'))
				fail("a table needs a comma or a closing brace");
			break;
		}
		return result;
	}

	void entry(Literal &table, size_t depth)
	{
		skipBlanks();
		const std::string_view startOfEntry = rest;
		if(take('[')) {
			const Literal key = value(depth);
			const bool isValidKey = key.kind() == Literal::Kind::text || key.kind() == Literal::Kind::number;
			if(!isValidKey || !take(']') || !take('='))
				fail("expected a key in brackets, followed by '='");
			return put(table, key, value(depth));
		}

		size_t nameLength = 0;
		while(nameLength < rest.size() && isNameChar(rest[nameLength]))
			nameLength++;
		const std::string name(rest.substr(0, nameLength));
		rest.remove_prefix(nameLength);
		// In {true} the name "true" is read first, but no "=" follows, so the reader goes back and
		// reads it as a value. The item nil is stored too, so that in {nil, 5} the 5 keeps place
		// 2.
		if(!name.empty() && take('='))
			return put(table, Literal(name), value(depth));

		rest = startOfEntry; // it has no name, so it is an item of the list
		table.items.push_back(value(depth));
	}

	// List items may be written with their position: [1]=..., [2]=...
	void put(Literal &table, const Literal &key, Literal value)
	{
		// A number key extends the list only if it is the next place. After two items, [3] becomes
		// an item, but [7] a named entry "7". Text keys are always named entries, and a repeated
		// one replaces the earlier value.
		if(key.kind() == Literal::Kind::text)
			// The hint `end` makes this fast for names in alphabetical order, which long tables have.
			table.named.insert_or_assign(table.named.end(), key.text(), std::move(value));
		else if(key.num() == table.items.size() + 1)
			table.items.push_back(std::move(value));
		else
			table.named[numberToText(key.num())] = std::move(value);
	}

	std::string_view rest;
	int valueCount = 0;
};

// Makes {} differ from nil: an empty table has no entries either, but converts to true.
Literal Literal::emptyTable()
{
	Literal table;
	table.type = Kind::table;
	return table;
}

const Literal &Literal::operator[](const std::string &key) const
{
	const auto found = named.find(key);
	return found == named.end() ? NOTHING : found->second;
}

const Literal &Literal::operator[](int place) const
{
	if(place >= 1 && place <= static_cast<int>(items.size()))
		return items[place - 1];
	// Finds the numbers that put stored by name because they skipped a place.
	return (*this)[std::to_string(place)];
}

namespace {
std::string textForm(const Literal &value)
{
	switch(value.kind()) {
	case Literal::Kind::number: return numberToText(value.num());
	case Literal::Kind::boolean: return value.flag() ? "true" : "false";
	case Literal::Kind::text: return value.text();
	case Literal::Kind::table: return "table";
	default: return "nil";
	}
}

std::string dump(const Literal &value, int depth, const std::string &indent)
{
	std::string out = textForm(value);
	if(value.kind() != Literal::Kind::table || depth <= 0)
		return out;

	const std::string entryIndent = indent + "    ";
	const auto addEntry = [&](const std::string &key, const Literal &entry) {
		// At the last level, a nested table is shown just as the word "table".
		const std::string text = depth > 1 ? dump(entry, depth - 1, entryIndent) : textForm(entry);
		out += entryIndent + key + " = " + text + "\n";
	};
	out += "\n{\n";
	for(size_t i = 0; i < value.list().size(); i++)
		addEntry(std::to_string(i + 1), value.list()[i]);
	for(auto &[key, entry] : value.namedEntries())
		addEntry(key, entry);
	return out + indent + "}";
}
}

void var_dump(const Literal &value, int depth)
{
	// Checked first, so that other builds don't spend time on building the text.
	if(the<Log>().debugBuild)
		the<Log>().printToConsole(dump(value, depth, ""));
}

std::vector<Literal> parseLiterals(std::string_view text)
{
	LiteralReader reader(text);
	std::vector<Literal> values;
	if(reader.atEnd())
		return values;
	// A comma needs a value after it, so "1," fails here, although a table may end with a
	// separator.
	do
		values.push_back(reader.value());
	while(reader.take(','));
	if(!reader.atEnd())
		reader.fail("unexpected text after the value");
	return values;
}

Literal parseLiteral(std::string_view text)
{
	// Parses the whole text even though only the first value counts: "1, 2" gives 1, but an error
	// in the second value still throws.
	const auto values = parseLiterals(text);
	return values.empty() ? Literal() : values.front();
}

std::optional<Literal> parseReturnStatement(std::string_view text)
{
	LiteralReader reader(text);
	if(reader.atEnd())
		return Literal();
	if(!reader.takeWord("return"))
		return {};
	try {
		Literal value = reader.value();
		// Only one value may follow, so "return 1, 2" gives nullopt.
		if(!reader.atEnd())
			return {};
		return value;
	} catch(const LiteralError &) {
		return {};
	}
}
