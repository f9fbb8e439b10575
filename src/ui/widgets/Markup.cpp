#include "ui/widgets/Markup.h"

namespace {
constexpr std::pair<std::string_view, std::string_view> ENTITIES[] = {
	{"&amp;", "&"}, {"&lt;", "<"}, {"&gt;", ">"}, {"&quot;", "\""}, {"&nbsp;", "\u00A0"}};

// The tag that starts at this '<'; empty if it is ordinary text.
std::string_view findTag(std::string_view source, size_t at)
{
	const size_t name = at + 1 + (source.substr(at, 2) == "</");
	if(name >= source.size() || !std::isalpha(static_cast<unsigned char>(source[name])))
		return {};
	const size_t end = source.find_first_of("<>", name);
	return end == source.npos || source[end] == '<' ? std::string_view() : source.substr(at, end + 1 - at);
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
	const size_t at = tag.find("color");
	if(readWord(tag, 1) != "font" || at == tag.npos)
		return {};
	const size_t start = tag.find_first_not_of(" ='\"", at + 5);
	return start == tag.npos ? std::string() : std::string(readWord(tag, start));
}
}

Markup escapeTags(std::string_view text)
{
	std::string safe;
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
	std::vector<std::string> colors{""}; // the colours of all open elements, the innermost last
	const auto write = [&](std::string_view text) {
		if(runs.empty() || runs.back().color != colors.back())
			runs.push_back({"", colors.back()});
		runs.back().text += text;
	};
	for(size_t at = 0; at < source.size();) {
		const std::string_view left = source.substr(at);
		const std::string_view tag = left[0] == '<' ? findTag(source, at) : std::string_view();
		const auto entity = left[0] != '&' ? std::end(ENTITIES)
										   : std::find_if(std::begin(ENTITIES), std::end(ENTITIES),
														  [&](auto &it) { return left.starts_with(it.first); });
		if(tag == "<br>")
			write("\n");
		else if(tag.starts_with("</") && colors.size() > 1)
			colors.pop_back();
		else if(!tag.empty() && !tag.starts_with("</") && !tag.ends_with("/>"))
			colors.push_back(readColor(tag));
		else if(entity != std::end(ENTITIES))
			write(entity->second);
		else if(tag.empty())
			write(left[0] == '\n' || left[0] == '\r' ? " " : left.substr(0, 1));
		at += !tag.empty() ? tag.size() : entity != std::end(ENTITIES) ? entity->first.size() : 1;
	}
	return runs;
}
