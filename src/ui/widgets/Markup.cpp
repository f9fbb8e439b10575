/*
 * Converts text with HTML-like tags into runs of equally coloured text, and escapes plain text so
 * that its tags are shown literally. `parseMarkup` goes through the source once and consumes a
 * tag, an entity or a single byte per step. A stack of colours follows the open elements, and its
 * top decides whether text extends the last run or starts a new one.
 */
#include "ui/widgets/Markup.h"

namespace {
constexpr struct Entity {
	std::string_view code, character;
} ENTITIES[] = {{"&amp;", "&"}, {"&lt;", "<"}, {"&gt;", ">"}, {"&quot;", "\""}, {"&nbsp;", "\u00A0"}};

// The tag that starts at this '<'; empty if it is ordinary text.
std::string_view findTag(std::string_view source, size_t start)
{
	const bool isEndTag = source.substr(start, 2) == "</";
	const size_t nameStart = start + (isEndTag ? 2 : 1);
	// A letter must follow directly, so the '<' in "a < b" stays text.
	if(nameStart >= source.size() || !std::isalpha(static_cast<unsigned char>(source[nameStart])))
		return {};

	// Stopping at '<' as well keeps an unclosed tag from swallowing the next one: in "<b <br>",
	// only "<br>" is a tag.
	const size_t end = source.find_first_of("<>", nameStart);
	const bool isClosed = end != source.npos && source[end] == '>';
	return isClosed ? source.substr(start, end + 1 - start) : std::string_view();
}

// Returns null if the text doesn't begin with an entity.
const Entity *findEntity(std::string_view text)
{
	const auto isAtStart = [&](const Entity &entity) { return text.starts_with(entity.code); };
	const auto entity = std::find_if(std::begin(ENTITIES), std::end(ENTITIES), isAtStart);
	return entity == std::end(ENTITIES) ? nullptr : entity;
}

std::string_view readWord(std::string_view tag, size_t start)
{
	size_t end = start;
	while(end < tag.size() && std::isalnum(static_cast<unsigned char>(tag[end])))
		end++;
	return tag.substr(start, end - start);
}

std::string readColor(std::string_view tag)
{
	constexpr std::string_view ATTRIBUTE = "color";
	const size_t attribute = tag.find(ATTRIBUTE);
	if(readWord(tag, 1) != "font" || attribute == tag.npos)
		return {};
	const size_t value = tag.find_first_not_of(" ='\"", attribute + ATTRIBUTE.size());
	return value == tag.npos ? std::string() : std::string(readWord(tag, value));
}
}

Markup escapeTags(std::string_view text)
{
	std::string safe;
	// A single pass leaves the '&' of inserted entities alone; '<' becomes "&lt;", not "&amp;lt;".
	for(const char c : text)
		if(c == '&')
			safe += "&amp;";
		else if(c == '<')
			safe += "&lt;";
		else if(c == '>')
			safe += "&gt;";
		else
			safe += c;
	return Markup(std::move(safe));
}

std::vector<MarkupRun> parseMarkup(std::string_view source)
{
	std::vector<MarkupRun> runs;
	// The empty entry at the bottom is never popped, so `back()` stays valid even after surplus
	// end tags.
	std::vector<std::string> colors{""}; // the colours of all open elements, the innermost last
	const auto write = [&](std::string_view text) {
		if(runs.empty() || runs.back().color != colors.back())
			runs.push_back({"", colors.back()});
		runs.back().text += text;
	};

	size_t position = 0;
	while(position < source.size()) {
		const std::string_view rest = source.substr(position);
		const std::string_view tag = rest[0] == '<' ? findTag(source, position) : std::string_view();
		if(!tag.empty()) {
			const bool isEndTag = tag.starts_with("</");
			if(tag == "<br>")
				write("\n");
			else if(isEndTag && colors.size() > 1)
				colors.pop_back();
			else if(!isEndTag && !tag.ends_with("/>"))
				colors.push_back(readColor(tag));
			position += tag.size();
		} else if(const Entity *entity = findEntity(rest)) {
			write(entity->character);
			// Skips the whole code, so "&amp;lt;" gives "&lt;" and isn't decoded twice.
			position += entity->code.size();
		} else {
			const bool isLineBreak = rest[0] == '\n' || rest[0] == '\r'; // only "<br>" starts a new line
			// The bytes of a multi-byte character end up together again, since they're appended to
			// the same run.
			write(isLineBreak ? " " : rest.substr(0, 1));
			position++;
		}
	}
	return runs;
}
