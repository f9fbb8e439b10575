#include "config/Literal.h"
#include "core/Log.h"
#include <charconv>

namespace {
const Literal NOTHING;
constexpr size_t MAX_DEPTH = 64; // maximum depth of nested tables
// Maximum number of values in one text. Limits the memory, since a value needs much more than its characters.
constexpr int MAX_VALUES = 1 << 20;

bool isNameChar(char c)
{
	return c == '_' || std::isalnum(static_cast<unsigned char>(c));
}
}

class LiteralReader {
public:
	explicit LiteralReader(std::string_view text) : rest(text) {}

	bool atEnd() { return skipBlanks(), rest.empty(); }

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
		if(!rest.starts_with(word) || (rest.size() > word.size() && isNameChar(rest[word.size()])))
			return false;
		rest.remove_prefix(word.size());
		return true;
	}

	Literal value(size_t depth = 0)
	{
		if(++values > MAX_VALUES)
			fail("too many values");
		skipBlanks();
		if(rest.empty())
			fail("a value is missing");
		if(rest.front() == '"' || rest.front() == '\'')
			return Literal(quoted());
		if(take('{'))
			return table(depth + 1);
		if(takeWord("true"))
			return Literal(true);
		if(takeWord("false"))
			return Literal(false);
		if(takeWord("nil"))
			return {};
		return Literal(numeral());
	}

	[[noreturn]] void fail(const char *why)
	{
		throw LiteralError(std::string(why) + " at \"" + std::string(rest.substr(0, 20)) + "\"");
	}

private:
	void skipBlanks() // also skips comments, from "--" to the end of the line
	{
		for(;;) {
			while(!rest.empty() && std::isspace(static_cast<unsigned char>(rest.front())))
				rest.remove_prefix(1);
			if(!rest.starts_with("--"))
				return;
			rest.remove_prefix(std::min(rest.find('\n'), rest.size()));
		}
	}

	double numeral()
	{
		const bool hex = rest.starts_with("0x") || rest.starts_with("0X");
		double number = 0;
		uint64_t whole = 0;
		const char *first = rest.data() + (hex ? 2 : rest.front() == '+'), *end = rest.data() + rest.size();
		const auto read = hex ? std::from_chars(first, end, whole, 16) : std::from_chars(first, end, number);
		if(read.ec != std::errc() || !std::isfinite(number) || (read.ptr != end && isNameChar(*read.ptr)))
			fail("this is not a value");
		rest.remove_prefix(read.ptr - rest.data());
		return hex ? whole : number;
	}

	std::string quoted()
	{
		const char quote = rest.front();
		std::string text;
		const char ends[] = {quote, '\\'};
		for(rest.remove_prefix(1);; text += escaped()) {
			const size_t plain = std::min(rest.find_first_of(std::string_view(ends, 2)), rest.size());
			text += rest.substr(0, plain);
			rest.remove_prefix(plain);
			if(rest.empty() || rest.front() == quote)
				break;
		}
		if(!take(quote))
			fail("a text has no closing quote");
		return text;
	}

	char next()
	{
		if(rest.empty())
			fail("a text has no closing quote");
		const char c = rest.front();
		rest.remove_prefix(1);
		return c;
	}

	char escaped()
	{
		next();
		const char c = next();
		if(!std::isdigit(static_cast<unsigned char>(c)))
			return c == 'n' ? '\n' : c == 'r' ? '\r' : c == 't' ? '\t' : c;
		int byte = c - '0';
		for(int digits = 1; digits < 3 && !rest.empty() && std::isdigit(static_cast<unsigned char>(rest.front()));
			digits++)
			byte = byte * 10 + (next() - '0');
		return static_cast<char>(byte);
	}

	Literal table(size_t depth)
	{
		if(depth > MAX_DEPTH)
			fail("tables are nested too deep");
		Literal made = Literal::emptyTable();
		while(!take('}')) {
			entry(made, depth);
			if(!take(',') && !take(';')) {
				if(!take('}'))
					fail("a table needs a comma or a closing brace");
				break;
			}
		}
		return made;
	}

	void entry(Literal &into, size_t depth)
	{
		skipBlanks();
		const std::string_view before = rest;
		if(take('[')) {
			const Literal key = value(depth);
			const bool names = key.kind() == Literal::Kind::text || key.kind() == Literal::Kind::number;
			if(!names || !take(']') || !take('='))
				fail("expected a key in brackets, followed by '='");
			return put(into, key, value(depth));
		}
		size_t length = 0;
		while(length < rest.size() && isNameChar(rest[length]))
			length++;
		const std::string name(rest.substr(0, length));
		rest.remove_prefix(length);
		if(length && take('='))
			return put(into, Literal(name), value(depth));
		rest = before;
		into.items.push_back(value(depth));
	}

	// List items may be written with their position: [1]=..., [2]=...
	void put(Literal &into, const Literal &key, Literal value)
	{
		if(key.kind() == Literal::Kind::text)
			// The hint `end` makes this fast for names in alphabetical order, which long tables have.
			into.named.insert_or_assign(into.named.end(), key.text(), std::move(value));
		else if(key.num() == into.items.size() + 1)
			into.items.push_back(std::move(value));
		else
			into.named[numberToText(key.num())] = std::move(value);
	}

	std::string_view rest;
	int values = 0;
};

Literal Literal::emptyTable()
{
	Literal made;
	made.type = Kind::table;
	return made;
}

const Literal &Literal::operator[](const std::string &key) const
{
	const auto it = named.find(key);
	return it == named.end() ? NOTHING : it->second;
}

const Literal &Literal::operator[](int place) const
{
	if(place >= 1 && place <= static_cast<int>(items.size()))
		return items[place - 1];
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
	const std::string deeper = indent + "    ";
	const auto entry = [&](const std::string &key, const Literal &its) {
		out += deeper + key + " = " + (depth > 1 ? dump(its, depth - 1, deeper) : textForm(its)) + "\n";
	};
	out += "\n{\n";
	for(size_t i = 0; i < value.list().size(); i++)
		entry(std::to_string(i + 1), value.list()[i]);
	for(auto &[key, its] : value.namedEntries())
		entry(key, its);
	return out + indent + "}";
}
}

void var_dump(const Literal &value, int depth)
{
	if(the<Log>().debugBuild)
		the<Log>().printToConsole(dump(value, depth, ""));
}

std::vector<Literal> parseLiterals(std::string_view text)
{
	LiteralReader reader(text);
	std::vector<Literal> values;
	if(reader.atEnd())
		return values;
	do
		values.push_back(reader.value());
	while(reader.take(','));
	if(!reader.atEnd())
		reader.fail("unexpected text after the value");
	return values;
}

Literal parseLiteral(std::string_view text)
{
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
		return reader.atEnd() ? std::optional(std::move(value)) : std::nullopt;
	} catch(const LiteralError &) {
		return {};
	}
}
