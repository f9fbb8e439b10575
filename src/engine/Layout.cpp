#include "engine/Layout.h"
#include "engine/Action.h"
#include "engine/Armature.h"
#include "engine/Controls.h"
#include "engine/EditBox.h"
#include "engine/Errors.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "engine/Frames.h"
#include "engine/Gauge.h"
#include "engine/ScrollView.h"
#include "engine/Shapes.h"
#include "engine/Theatre.h"
#include <cstring>
#include <pugixml.hpp>

namespace {
std::vector<std::string> splitWords(const std::string &text)
{
	std::vector<std::string> list;
	for(size_t start = text.find_first_not_of(' '); start != text.npos;) {
		const size_t end = text.find(' ', start);
		list.push_back(text.substr(start, end - start));
		start = text.find_first_not_of(' ', end);
	}
	return list;
}

// Numbers that are too large for any screen count as 0.
double parseNumber(const char *text)
{
	const double number = std::strtod(text, nullptr);
	return std::abs(number) < 1e9 ? number : 0;
}

std::vector<float> parseNumbers(const std::string &text)
{
	std::vector<float> numbers;
	for(auto &word : splitWords(text))
		numbers.push_back(parseNumber(word.c_str()));
	return numbers;
}

Align parseAlign(const std::string &word)
{
	return word == "middle" ? Align::middle : word == "right" || word == "bottom" ? Align::end : Align::start;
}

// Returns the line and cause of an error in a file, to be appended to a message. Empty if the file doesn't exist.
std::string describeParseError(const pugi::xml_parse_result &read, const std::string &file)
{
	if(read || file.empty())
		return {};
	const std::string before = readFile(file).value_or("").substr(0, read.offset);
	const auto line = 1 + std::count(before.begin(), before.end(), '\n');
	return " (line " + std::to_string(line) + ": " + read.description() + ")";
}
}

// Builds nodes from XML elements. It remembers which attributes were read, in order to report misspelt ones.
class LayoutReader {
public:
	explicit LayoutReader(Layout &layout) : layout(layout) {}

	void readChildren(pugi::xml_node from, Node &into)
	{
		for(pugi::xml_node it : from.children())
			if(it.type() == pugi::node_element)
				readInto(it, into);
	}

private:
	using Make = std::shared_ptr<Node> (LayoutReader::*)();
	static const std::map<std::string_view, Make> MAKERS;

	void readInto(pugi::xml_node from, Node &into)
	{
		const auto outer = std::tuple(element, style, seen, room);
		seen = {"style"};
		element = from;
		room = into.size();
		style = the<LayoutStyles>().style(from.attribute("style").value());
		if(!style && from.attribute("style"))
			fault("style " + std::string(from.attribute("style").value()));
		const auto maker = MAKERS.find(from.name());
		if(maker == MAKERS.end())
			fault("element " + std::string(from.name()));
		else if(const auto node = (this->*maker->second)())
			finish(from, node, into);
		std::tie(element, style, seen, room) = outer;
	}

	void finish(pugi::xml_node from, const std::shared_ptr<Node> &node, Node &into)
	{
		place(*node);
		const double depth = number("depth");
		const int tag = number("tag");
		for(pugi::xml_attribute it : from.attributes())
			if(!seen.contains(it.name()))
				fault("attribute " + std::string(from.name()) + " " + it.name());
		into.add(node, depth, tag);
		if(!node->name.empty())
			layout.names[node->name] = node;
		auto *scroll = dynamic_cast<ScrollView *>(node.get());
		readChildren(from, scroll ? scroll->container() : *node);
	}

	// Reads a length, for example "120", "50%" of the parent's width or height, or "100%-20".
	float measure(const char *name, float whole, float otherwise = 0)
	{
		const std::string value = text(name);
		if(value.empty())
			return otherwise;
		const size_t sign = value.find('%');
		if(sign == value.npos)
			return parseNumber(value.c_str());
		return parseNumber(value.c_str()) / 100 * whole + parseNumber(value.c_str() + sign + 1);
	}
	Size size(Size otherwise = {})
	{
		return {measure("w", room.width, otherwise.width), measure("h", room.height, otherwise.height)};
	}

	void place(Node &node)
	{
		if(has("name"))
			node.name = text("name");
		if(has("w") || has("h"))
			node.setSize(size(node.size()));
		node.setPosition(measure("x", room.width), measure("y", room.height));
		const auto anchor = parseNumbers(text("anchor"));
		if(anchor.size() == 2)
			node.setAnchor({anchor[0], anchor[1]});
		const float scale = number("scale", 1);
		node.setScale(number("sx", scale), number("sy", scale));
		node.setRotation(number("turn"));
		node.setOpacity(number("alpha", node.opacity()));
		node.setVisible(!number("hidden"));
		if(has("color"))
			node.setColor(color("color"));
		auto *backdrop = text("fit") == "cover" ? dynamic_cast<Sprite *>(&node) : nullptr;
		if(backdrop)
			scaleToCover(*backdrop, room);
	}

	bool has(const char *name) { return !text(name).empty(); }

	std::string text(const char *name)
	{
		seen.insert(name);
		if(const pugi::xml_attribute own = element.attribute(name))
			return own.value();
		if(!style)
			return {};
		const auto it = style->find(name);
		return it == style->end() ? std::string() : it->second;
	}

	double number(const char *name, double otherwise = 0)
	{
		const std::string value = text(name);
		return value.empty() ? otherwise : parseNumber(value.c_str());
	}

	Rgb color(const char *name)
	{
		bool known = true;
		const Rgb value = the<LayoutStyles>().color(text(name), &known);
		if(!known)
			fault("color " + text(name));
		return value;
	}

	// Reads the name of a frame or picture file. Reports a problem if it doesn't exist.
	std::string frame(const char *name)
	{
		const std::string value = text(name);
		if(!value.empty() && !the<Frames>().findOrLoad(value))
			fault("frame " + value);
		return value;
	}

	// Reads a text, which the layout file contains directly or by its key in the text table.
	std::string caption()
	{
		const std::string key = text("key"), typed = text("text");
		if(key.empty())
			return typed;
		const auto &find = the<LayoutStyles>().findText;
		const std::string *found = find ? find(key) : nullptr;
		if(!found)
			fault("text " + key);
		return found ? *found : key;
	}

	TextStyle textStyle()
	{
		TextStyle look;
		look.size = number("size", 20);
		look.bold = number("bold", 1);
		look.outline = number("outline");
		look.space = number("space");
		if(has("ink"))
			look.outlineColor = color("ink");
		return look;
	}

	std::string handlerName()
	{
		const std::string name = text("handler");
		if(!name.empty())
			layout.handlerNames.insert(name);
		return name;
	}

	// Looks the handler up at the time of the tap, since it may be set after loading. A tap without a handler does
	// nothing.
	void handle(MenuItem &item)
	{
		const std::string name = handlerName();
		if(name.empty())
			return;
		item.onTap = [of = std::weak_ptr<Layout>(owner()), name](int tag, MenuItem &control) {
			const auto layout = of.lock();
			if(layout && layout->handlers.contains(name))
				callIfSet(layout->handlers[name], tag, control);
		};
	}
	std::shared_ptr<Layout> owner() { return layout.weak_from_this().lock(); }

	void fault(const std::string &what) { layout.reportProblem(what); }

	std::shared_ptr<Node> makeNode() { return std::make_shared<Node>(); }

	std::shared_ptr<Node> makeBlock()
	{
		auto node = std::make_shared<Node>();
		node->setSize({960, 640});
		node->setAnchor({0.5f, 0.5f});
		return node;
	}

	std::shared_ptr<Node> makeSprite()
	{
		auto sprite = std::make_shared<Sprite>(frame("frame"));
		const std::string flip = text("flip");
		sprite->setMirrored(flip.find('x') != flip.npos, flip.find('y') != flip.npos);
		sprite->setGrey(number("grey"));
		sprite->setAdditive(number("light"));
		return sprite;
	}

	std::shared_ptr<Node> makePanel()
	{
		Insets borders;
		const auto insets = parseNumbers(text("insets"));
		if(insets.size() == 4)
			borders = {insets[0], insets[1], insets[2], insets[3]};
		return std::make_shared<Panel>(frame("frame"), Size{}, borders);
	}

	std::shared_ptr<Node> makeFill() { return std::make_shared<Fill>(Size{}, Rgb{0, 0, 0}); }

	std::shared_ptr<Node> makeLabel()
	{
		auto label = std::make_shared<Label>(caption(), textStyle());
		label->setWrapWidth(number("wrap"));
		label->setMaxWidth(number("most"));
		const Align across = parseAlign(text("align"));
		label->setAlign(across);
		if(has("w") && has("h"))
			label->setFixedSize(size(), across, parseAlign(text("valign")));
		else if(!has("anchor"))
			label->setAnchor({across == Align::start ? 0 : across == Align::end ? 1 : 0.5f, 0.5f});
		return label;
	}

	std::shared_ptr<Node> makeButton()
	{
		const bool tellsStages = element.name() == std::string_view("press");
		const std::shared_ptr<MenuItem> item =
			tellsStages ? std::make_shared<PushButton>() : std::make_shared<MenuItem>();
		item->setFrames(frame("frame"), frame("on"), frame("off"));
		handle(*item);
		const std::string title = caption(), titleName = text("title");
		if(title.empty() && titleName.empty())
			return item;
		auto label = std::make_shared<Label>(title, textStyle());
		const Rgb normal = has("titleColor") ? color("titleColor") : Rgb{};
		item->setTitle(
			label, {normal, has("titleOn") ? color("titleOn") : normal, has("titleOff") ? color("titleOff") : normal});
		if(!titleName.empty())
			layout.names[label->name = titleName] = label;
		return item;
	}

	std::shared_ptr<Node> makeGauge()
	{
		static const std::map<std::string, Gauge::FillDirection> WAYS = {
			{"", Gauge::FillDirection::toRight},	   {"right", Gauge::FillDirection::toRight},
			{"left", Gauge::FillDirection::toLeft},	   {"up", Gauge::FillDirection::toTop},
			{"down", Gauge::FillDirection::toBottom},  {"out", Gauge::FillDirection::outwards},
			{"clock", Gauge::FillDirection::clockwise}};
		const auto way = WAYS.find(text("way"));
		if(way == WAYS.end())
			fault("way " + text("way"));
		auto gauge =
			std::make_shared<Gauge>(frame("frame"), way == WAYS.end() ? Gauge::FillDirection::toRight : way->second);
		gauge->setPercent(number("percent", 100));
		return gauge;
	}

	std::shared_ptr<Node> makeSlider()
	{
		return std::make_shared<Slider>(frame("frame"), frame("fill"), frame("thumb"));
	}

	std::shared_ptr<Node> makeInput()
	{
		auto box = std::make_shared<EditBox>(size({200, 40}), textStyle());
		box->setPlaceholder(caption());
		box->setMaxLength(number("max"));
		const std::string kind = text("kind");
		box->setInputKind(kind == "number"	? EditBox::Kind::number
						  : kind == "phone" ? EditBox::Kind::phone
											: EditBox::Kind::any);
		if(has("textColor"))
			box->setColors(color("textColor"), color("hintColor"));
		return box;
	}

	std::shared_ptr<Node> makeScroll()
	{
		const std::string way = text("way");
		const Size window = size();
		auto view = std::make_shared<ScrollView>(window, way == "across" ? ScrollView::ScrollDirection::across
														 : way == "both" ? ScrollView::ScrollDirection::both
																		 : ScrollView::ScrollDirection::down);
		view->setContentSize(
			{measure("contentW", window.width, window.width), measure("contentH", window.height, window.height)});
		return view;
	}

	std::shared_ptr<Node> makeClip() { return std::make_shared<ClipBox>(size()); }

	std::shared_ptr<Node> makeFigure()
	{
		const std::string name = text("file"), movement = text("play");
		if(!the<Armatures>().load(name))
			fault("figure " + name);
		auto figure = std::make_shared<Armature>(name);
		if(movement.empty())
			figure->play(0);
		else
			figure->play(movement);
		return figure;
	}

	std::shared_ptr<Node> makeInclude()
	{
		auto node = std::make_shared<Node>();
		pugi::xml_document file;
		const std::string path = the<Files>().findPath(text("file") + ".xml");
		const auto read = file.load_file(path.c_str());
		if(!read || std::ranges::count(included, path)) {
			fault("layout " + text("file") + describeParseError(read, path));
			return node;
		}
		node->name = text("file");
		node->setSize(size());
		included.push_back(path);
		readChildren(file.child("layout"), *node);
		included.pop_back();
		return node;
	}

	Layout &layout;
	pugi::xml_node element;
	const LayoutStyles::Attributes *style = nullptr;
	std::set<std::string, std::less<>> seen;
	Size room; // size of the parent node
	std::vector<std::string> included; // paths of the nested layouts that are being read, to prevent cycles
};

const std::map<std::string_view, LayoutReader::Make> LayoutReader::MAKERS = {
	{"node", &LayoutReader::makeNode},		{"block", &LayoutReader::makeBlock},
	{"sprite", &LayoutReader::makeSprite},	{"panel", &LayoutReader::makePanel},
	{"fill", &LayoutReader::makeFill},		{"label", &LayoutReader::makeLabel},
	{"button", &LayoutReader::makeButton},	{"press", &LayoutReader::makeButton},
	{"gauge", &LayoutReader::makeGauge},	{"slider", &LayoutReader::makeSlider},
	{"input", &LayoutReader::makeInput},	{"scroll", &LayoutReader::makeScroll},
	{"clip", &LayoutReader::makeClip},		{"figure", &LayoutReader::makeFigure},
	{"include", &LayoutReader::makeInclude}};

std::shared_ptr<Layout> Layout::load(const std::string &path, Handlers handlers, Size rootSize)
{
	auto layout = std::make_shared<Layout>();
	layout->file = path;
	layout->handlers = std::move(handlers);
	layout->top = std::make_shared<Node>();
	layout->top->name = path;
	layout->top->setSize(rootSize.width > 0 ? rootSize : the<Theatre>().visibleSize());
	const std::string file = the<Files>().findPath(path + ".xml");
	pugi::xml_document document;
	const auto read = document.load_file(file.c_str());
	layout->isLoaded = read && document.child("layout");
	if(layout->loadFailed()) {
		layout->reportProblem("layout" + describeParseError(read, file));
		return layout;
	}
	const pugi::xml_node from = document.child("layout");
	for(auto &sheet : splitWords(from.attribute("sheets").value()))
		if(!the<Frames>().preloadSheet(sheet))
			layout->reportProblem("sheet " + sheet);
	LayoutReader(*layout).readChildren(from, *layout->top);
	if(!layout->handlerNames.empty())
		layout->top->run(call([of = std::weak_ptr<Layout>(layout)] {
			const auto layout = of.lock();
			const auto &report = the<LayoutStyles>().onProblem;
			if(!layout || !report)
				return;
			for(auto &what : layout->missingHandlers())
				report(layout->file, what);
		}));
	return layout;
}

void Layout::preloadPictures(const std::string &path)
{
	const std::string file = the<Files>().findPath(path + ".xml");
	pugi::xml_document document;
	if(!file.empty() && document.load_file(file.c_str()))
		for(auto &sheet : splitWords(document.child("layout").attribute("sheets").value()))
			the<Frames>().preloadSheet(sheet);
}

Node *Layout::findNode(const std::string &name) const
{
	const auto it = names.find(name);
	return it == names.end() ? nullptr : it->second.lock().get();
}

Node &Layout::getPlaceholder(const std::string &name, const std::type_info &type, std::shared_ptr<Node> (*make)())
{
	auto &standIn = placeholders[name + type.name()];
	if(!standIn) {
		reportProblem("node " + name);
		standIn = make();
	}
	return *standIn;
}

void Layout::reportProblem(const std::string &problem)
{
	loadProblems.push_back(problem);
	if(const auto &report = the<LayoutStyles>().onProblem)
		report(file, problem);
}

void Layout::setHandler(const std::string &name, Handler handler)
{
	if(!handlerNames.contains(name))
		reportProblem("control that calls " + name);
	setOptionalHandler(name, std::move(handler));
}

std::vector<std::string> Layout::missingHandlers() const
{
	std::vector<std::string> all;
	for(auto &name : handlerNames)
		if(!handlers.contains(name))
			all.push_back("code for the handler " + name);
	return all;
}

std::vector<std::string> Layout::problems() const
{
	std::vector<std::string> all = loadProblems;
	for(auto &what : missingHandlers())
		all.push_back(what);
	return all;
}

void LayoutStyles::load()
{
	loaded = true;
	pugi::xml_document file;
	const std::string path = the<Files>().findPath("ui/styles.xml");
	if(const auto read = file.load_file(path.c_str()); !read) {
		if(onProblem && !path.empty())
			onProblem("ui/styles", "styles" + describeParseError(read, path));
		return;
	}
	for(auto &sheet : splitWords(file.child("styles").attribute("sheets").value()))
		the<Frames>().preloadSheet(sheet);
	for(pugi::xml_node it : file.child("styles").children()) {
		const std::string name = it.attribute("name").value();
		if(it.name() == std::string_view("color")) {
			colors[name] = color(it.attribute("value").value());
			continue;
		}
		auto &attributes = styles[name];
		for(pugi::xml_attribute attribute : it.attributes())
			attributes[attribute.name()] = attribute.value();
		attributes.erase("name");
	}
}

const LayoutStyles::Attributes *LayoutStyles::style(const std::string &name)
{
	if(!loaded)
		load();
	const auto it = styles.find(name);
	return it == styles.end() ? nullptr : &it->second;
}

Rgb LayoutStyles::color(const std::string &nameOrHex, bool *known)
{
	if(!loaded)
		load();
	const auto it = colors.find(nameOrHex);
	if(it != colors.end())
		return it->second;
	const bool hex = nameOrHex.size() == 7 && nameOrHex[0] == '#';
	if(known)
		*known = hex;
	const unsigned long value = hex ? std::strtoul(nameOrHex.c_str() + 1, nullptr, 16) : 0xFFFFFF;
	return {static_cast<uint8_t>(value >> 16), static_cast<uint8_t>(value >> 8), static_cast<uint8_t>(value)};
}
