#pragma once
#include "core/MultiLang.h"

// A text with colours and line breaks: "You get <font color="green">a sword</font><br>and luck". Only the text table
// and the client's code may contain tags; texts from players and the server are escaped. So strings don't convert to
// Markup by themselves: use `escapeTags(name)`, or insert them into a text of the table with `markup(key, name)`.
// `HtmlText` shows a Markup.
class Markup {
public:
	Markup() = default;
	explicit Markup(std::string trusted) : marked(std::move(trusted)) {}

	const std::string &source() const { return marked; }
	bool empty() const { return marked.empty(); }
	Markup &operator+=(const Markup &more)
	{
		marked += more.marked;
		return *this;
	}
	friend Markup operator+(Markup first, const Markup &second) { return std::move(first += second); }
	bool operator==(const Markup &) const = default;

private:
	std::string marked;
};

inline const Markup LINE_BREAK{"<br>"};

Markup escapeTags(std::string_view text); // for texts that must be shown unchanged, such as names

// The text of a key, with numbers, texts or other markups in its placeholders.
template <class... Values> Markup markup(const std::string &key, const Values &...values)
{
	[[maybe_unused]] const auto safe = []<class T>(const T &value) {
		if constexpr(std::is_same_v<T, Markup>)
			return value.source();
		else if constexpr(std::is_convertible_v<const T &, std::string_view>)
			return escapeTags(value).source();
		else
			return value;
	};
	return Markup(text(key, safe(values)...));
}

// A text in the colour of a quality, 0 to 6: white, green, blue, purple, golden, red, dark red.
template <class Text> Markup colorByQuality(int quality, const Text &content)
{
	return markup("html.color_" + std::to_string(quality), content);
}

// A piece of text in one colour. It may contain line breaks, as '\n'.
struct MarkupRun {
	std::string text;
	std::string color; // the colour's name in the markup; empty for the default colour
	bool operator==(const MarkupRun &) const = default;
};
std::vector<MarkupRun> parseMarkup(std::string_view source);
