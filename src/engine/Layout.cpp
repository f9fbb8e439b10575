/*
 * Builds trees of nodes from XML layout files and connects their controls to handlers.
 * Layout::load parses a file and hands its root to a LayoutReader, which picks a maker by each
 * element's name, applies the common attributes, adds the node to its parent and then reads the
 * children in the same way. Attribute values come from the element or from its style in the shared
 * LayoutStyles, which reads its own file on first use. Problems in a file don't stop the reading:
 * they are stored in the layout and passed to onProblem at once.
 */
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
		// For the last word, end is npos: substr then takes the rest of the text, and the next
		// search from npos also returns npos, which ends the loop.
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
	// The comparison is also false for "nan" and "inf", which strtod accepts, so they become 0
	// too. Text that doesn't start with a number gives 0 as well.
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
	if(word == "middle")
		return Align::middle;
	if(word == "right" || word == "bottom")
		return Align::end;
	// "left", "top", a missing attribute and unknown words all end up here.
	return Align::start;
}

// Returns the anchor, from 0 to 1, at which a text with this alignment is placed.
float anchorForAlign(Align align)
{
	switch(align) {
	case Align::start: return 0;
	case Align::middle: return 0.5f;
	case Align::end: return 1;
	}
	return 0.5f;
}

EditBox::Kind parseInputKind(const std::string &word)
{
	if(word == "number")
		return EditBox::Kind::number;
	if(word == "phone")
		return EditBox::Kind::phone;
	return EditBox::Kind::any;
}

ScrollView::ScrollDirection parseScrollDirection(const std::string &word)
{
	if(word == "across")
		return ScrollView::ScrollDirection::across;
	if(word == "both")
		return ScrollView::ScrollDirection::both;
	return ScrollView::ScrollDirection::down;
}

// Returns the line and cause of an error in a file, to be appended to a message. Empty if the file doesn't exist.
std::string describeParseError(const pugi::xml_parse_result &result, const std::string &file)
{
	// Also empty if the parsing itself succeeded, as for a cycle of includes or a wrong root
	// element. The message then has no line number.
	if(result || file.empty())
		return {};
	const std::string textBeforeError = readFile(file).value_or("").substr(0, result.offset);
	const auto line = 1 + std::count(textBeforeError.begin(), textBeforeError.end(), '\n');
	return " (line " + std::to_string(line) + ": " + result.description() + ")";
}
}

// Builds nodes from XML elements. It remembers which attributes were read, in order to report misspelt ones.
class LayoutReader {
public:
	explicit LayoutReader(Layout &layout) : layout(layout) {}

	void readChildren(pugi::xml_node parentElement, Node &parent)
	{
		for(pugi::xml_node child : parentElement.children())
			if(child.type() == pugi::node_element)
				readElement(child, parent);
	}

private:
	using Make = std::shared_ptr<Node> (LayoutReader::*)();
	static const std::map<std::string_view, Make> MAKERS;

	void readElement(pugi::xml_node newElement, Node &parent)
	{
		// This function also reads the children of the element, so the members are restored at the end.
		const auto outerElement = std::tuple(element, style, readAttributes, parentSize);
		element = newElement;
		// The style is read directly from the element and not through text(), so it has to be
		// entered here. Otherwise addNode would report it as an unknown attribute.
		readAttributes = {"style"};
		// Percentages refer to this size, so the parent must have its final size before its
		// children are read.
		parentSize = parent.size();
		const std::string styleName = element.attribute("style").value();
		style = the<LayoutStyles>().style(styleName);
		if(!style && element.attribute("style"))
			reportProblem("style " + styleName);

		// An element with an unknown name is left out together with its children.
		const auto maker = MAKERS.find(element.name());
		if(maker == MAKERS.end())
			reportProblem("element " + std::string(element.name()));
		else if(const auto node = (this->*maker->second)())
			addNode(node, parent);

		// Needed by callers further up: makeInclude reads whole nested layouts before it returns,
		// and addNode then still reads the position and other attributes of the include element
		// itself.
		std::tie(element, style, readAttributes, parentSize) = outerElement;
	}

	// The order matters: place() sets the size on which the children's percentages depend, and the
	// check for unread attributes must come after the last read of this element but before its
	// children replace the members.
	void addNode(const std::shared_ptr<Node> &node, Node &parent)
	{
		place(*node);
		const double depth = number("depth");
		const int tag = number("tag");
		// Whatever the maker, place() and the two lines above haven't asked for counts as
		// misspelt. Only the element's own attributes are checked, not those of its style.
		for(pugi::xml_attribute attribute : element.attributes())
			if(!readAttributes.contains(attribute.name()))
				reportProblem("attribute " + std::string(element.name()) + " " + attribute.name());

		parent.add(node, depth, tag);
		// If a name occurs twice, the later node replaces the earlier one in the lookup, though
		// both stay in the tree.
		if(!node->name.empty())
			layout.names[node->name] = node;

		// The children of a scroll view belong to its container, so their percentages refer to the
		// container's size.
		auto *scrollView = dynamic_cast<ScrollView *>(node.get());
		readChildren(element, scrollView ? scrollView->container() : *node);
	}

	// Reads a length, for example "120", "50%" of the parent's width or height, or "100%-20".
	float length(const char *name, float parentLength, float defaultLength = 0)
	{
		const std::string value = text(name);
		if(value.empty())
			return defaultLength;

		const size_t percentSign = value.find('%');
		if(percentSign == value.npos)
			return parseNumber(value.c_str());
		// Parsing stops at the percent sign. For "100%-20" and a parent length of 960, percent is
		// 100 and offset is -20, which gives 940. For "50%", nothing follows the sign, so the
		// offset is 0.
		const double percent = parseNumber(value.c_str());
		const double offset = parseNumber(value.c_str() + percentSign + 1);
		return percent / 100 * parentLength + offset;
	}

	Size size(Size defaultSize = {})
	{
		return {length("w", parentSize.width, defaultSize.width), length("h", parentSize.height, defaultSize.height)};
	}

	// Applies the attributes that all elements share. It runs after the maker, so a value that the
	// maker has set stays unless the element or its style overrides it.
	void place(Node &node)
	{
		if(has("name"))
			node.name = text("name");
		// If just one of the two is given, the other keeps the size that the node already has.
		if(has("w") || has("h"))
			node.setSize(size(node.size()));
		node.setPosition(length("x", parentSize.width), length("y", parentSize.height));
		const auto anchor = parseNumbers(text("anchor"));
		// Anything but exactly two numbers leaves the maker's anchor in place.
		if(anchor.size() == 2)
			node.setAnchor({anchor[0], anchor[1]});

		// "scale" is the default for both axes: scale="2" with sx="3" gives 3 across and 2 down.
		const float scale = number("scale", 1);
		node.setScale(number("sx", scale), number("sy", scale));
		node.setRotation(number("turn"));

		node.setOpacity(number("alpha", node.opacity()));
		node.setVisible(!number("hidden"));
		if(has("color"))
			node.setColor(color("color"));

		// On nodes that aren't sprites, the cast gives null and "fit" has no effect. The scaling
		// comes after the scale attributes, since it works on the finished sprite.
		auto *backdrop = text("fit") == "cover" ? dynamic_cast<Sprite *>(&node) : nullptr;
		if(backdrop)
			scaleToCover(*backdrop, parentSize);
	}

	// An empty attribute counts as missing here.
	bool has(const char *name) { return !text(name).empty(); }

	// Returns an attribute of the element, or of its style if the element doesn't have it.
	std::string text(const char *name)
	{
		// Recorded even if the attribute is absent. Makers must read attributes through this
		// function, directly or by way of the other readers, or addNode reports them.
		readAttributes.insert(name);
		const pugi::xml_attribute ownAttribute = element.attribute(name);
		// An empty attribute still wins over the style, so an element can cancel a value of its
		// style with "".
		if(ownAttribute)
			return ownAttribute.value();
		if(!style)
			return {};
		const auto found = style->find(name);
		return found == style->end() ? std::string() : found->second;
	}

	// The default applies only to a missing or empty value. Flags are numbers too: "1" switches
	// one on, while a word such as "true" parses as 0.
	double number(const char *name, double defaultNumber = 0)
	{
		const std::string value = text(name);
		return value.empty() ? defaultNumber : parseNumber(value.c_str());
	}

	Rgb color(const char *name)
	{
		bool isKnown = false;
		const Rgb value = the<LayoutStyles>().color(text(name), &isKnown);
		if(!isKnown)
			reportProblem("color " + text(name));
		return value;
	}

	// Reads the name of a frame or picture file. Reports a problem if it doesn't exist.
	std::string frame(const char *name)
	{
		// An empty name is allowed and isn't reported, since many pictures are optional, such as a
		// button's "on" and "off".
		const std::string value = text(name);
		if(!value.empty() && !the<Frames>().findOrLoad(value))
			reportProblem("frame " + value);
		return value;
	}

	// Reads a text, which the layout file contains directly or by its key in the text table.
	std::string caption()
	{
		// Both are read before one is chosen, so that neither is reported as unknown. The key
		// takes precedence, and a key without a text is itself shown.
		const std::string key = text("key"), directText = text("text");
		if(key.empty())
			return directText;

		const auto &findText = the<LayoutStyles>().findText;
		const std::string *found = findText ? findText(key) : nullptr;
		if(!found)
			reportProblem("text " + key);
		return found ? *found : key;
	}

	TextStyle textStyle()
	{
		TextStyle result;
		result.size = number("size", 20);
		result.bold = number("bold", 1);
		result.outline = number("outline");
		result.space = number("space");
		if(has("ink"))
			result.outlineColor = color("ink");
		return result;
	}

	// Collects the name in the layout, which later compares the collected names with the handlers
	// that were set.
	std::string handlerName()
	{
		const std::string name = text("handler");
		if(!name.empty())
			layout.handlerNames.insert(name);
		return name;
	}

	// Looks the handler up at the time of the tap, since it may be set after loading. A tap without a handler does
	// nothing.
	void setTapHandler(MenuItem &item)
	{
		const std::string name = handlerName();
		if(name.empty())
			return;
		// The layout owns the tree that contains this control, so a shared pointer here would form
		// a cycle and neither would be freed. Locking it keeps the layout alive while the handler
		// runs, even if the handler drops the last other reference.
		item.onTap = [weakLayout = std::weak_ptr<Layout>(owner()), name](int tag, MenuItem &control) {
			const auto layout = weakLayout.lock();
			if(layout && layout->handlers.contains(name))
				callIfSet(layout->handlers[name], tag, control);
		};
	}

	std::shared_ptr<Layout> owner() { return layout.weak_from_this().lock(); }

	void reportProblem(const std::string &problem) { layout.reportProblem(problem); }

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
		// The letters can be combined: "xy" mirrors the sprite in both directions.
		sprite->setMirrored(flip.find('x') != flip.npos, flip.find('y') != flip.npos);
		sprite->setGrey(number("grey"));
		sprite->setAdditive(number("light"));
		return sprite;
	}

	std::shared_ptr<Node> makePanel()
	{
		Insets borders;
		const auto insets = parseNumbers(text("insets"));
		// The insets count only if there are exactly four. Otherwise the panel keeps the default
		// borders.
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

		const Align align = parseAlign(text("align"));
		label->setAlign(align);
		// With both lengths, the text is aligned within a fixed box. Otherwise the alignment
		// decides which point of the text lies at x: with align="right" the anchor is 1, so the
		// text ends there. "valign" is read only for a box, so elsewhere it is reported as
		// unknown.
		if(has("w") && has("h"))
			label->setFixedSize(size(), align, parseAlign(text("valign")));
		else if(!has("anchor"))
			label->setAnchor({anchorForAlign(align), 0.5f});
		return label;
	}

	std::shared_ptr<Node> makeButton()
	{
		std::shared_ptr<MenuItem> item;
		if(element.name() == std::string_view("press"))
			item = std::make_shared<PushButton>();
		else
			item = std::make_shared<MenuItem>();
		item->setFrames(frame("frame"), frame("on"), frame("off"));
		setTapHandler(*item);

		const std::string title = caption(), titleName = text("title");
		// A title name without a text still creates a label, so that code can find it and fill it
		// in later.
		if(title.empty() && titleName.empty())
			return item;
		auto label = std::make_shared<Label>(title, textStyle());
		const Rgb normalColor = has("titleColor") ? color("titleColor") : Rgb{};
		const Rgb pressedColor = has("titleOn") ? color("titleOn") : normalColor;
		const Rgb disabledColor = has("titleOff") ? color("titleOff") : normalColor;
		item->setTitle(label, {normalColor, pressedColor, disabledColor});
		// The title doesn't pass through addNode, so its name has to be registered here.
		if(!titleName.empty()) {
			label->name = titleName;
			layout.names[titleName] = label;
		}
		return item;
	}

	std::shared_ptr<Node> makeGauge()
	{
		// The empty key stands for a missing attribute, so only unknown words are reported. These
		// fill to the right as well.
		static const std::map<std::string, Gauge::FillDirection> DIRECTIONS = {
			{"", Gauge::FillDirection::toRight},	   {"right", Gauge::FillDirection::toRight},
			{"left", Gauge::FillDirection::toLeft},	   {"up", Gauge::FillDirection::toTop},
			{"down", Gauge::FillDirection::toBottom},  {"out", Gauge::FillDirection::outwards},
			{"clock", Gauge::FillDirection::clockwise}};

		auto direction = Gauge::FillDirection::toRight;
		const auto found = DIRECTIONS.find(text("way"));
		if(found == DIRECTIONS.end())
			reportProblem("way " + text("way"));
		else
			direction = found->second;

		auto gauge = std::make_shared<Gauge>(frame("frame"), direction);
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
		box->setInputKind(parseInputKind(text("kind")));
		// The two colours belong together: with "textColor" but no "hintColor", color() reports a
		// problem and returns white.
		if(has("textColor"))
			box->setColors(color("textColor"), color("hintColor"));
		return box;
	}

	std::shared_ptr<Node> makeScroll()
	{
		const auto direction = parseScrollDirection(text("way"));
		const Size window = size();
		auto view = std::make_shared<ScrollView>(window, direction);
		// Percentages refer to the visible window here, not to the parent: with a window 400 wide,
		// contentW="150%" gives 600. Without these attributes, the content is as large as the
		// window.
		view->setContentSize(
			{length("contentW", window.width, window.width), length("contentH", window.height, window.height)});
		return view;
	}

	std::shared_ptr<Node> makeClip() { return std::make_shared<ClipBox>(size()); }

	std::shared_ptr<Node> makeFigure()
	{
		const std::string name = text("file"), movement = text("play");
		if(!the<Armatures>().load(name))
			reportProblem("figure " + name);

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
		pugi::xml_document document;
		const std::string path = the<Files>().findPath(text("file") + ".xml");
		const auto result = document.load_file(path.c_str());
		// The list holds just the files that are open at this moment, so a layout may include the
		// same file several times side by side, but not within itself.
		const bool includesItself = std::ranges::count(includedPaths, path);
		if(!result || includesItself) {
			reportProblem("layout " + text("file") + describeParseError(result, path));
			return node;
		}

		// The file name is the default name. place() replaces it if the element has a name of its
		// own.
		node->name = text("file");
		// The size must be set before the children are read, which happens here and thus before
		// place(). Without "w" and "h" it is 0 by 0, and percentages in the included layout come
		// to 0.
		node->setSize(size());
		includedPaths.push_back(path);
		readChildren(document.child("layout"), *node);
		includedPaths.pop_back();
		return node;
	}

	Layout &layout;

	// The element that is being read:
	pugi::xml_node element;
	// Points into the map of LayoutStyles; null if the element has no known style.
	const LayoutStyles::Attributes *style = nullptr;
	std::set<std::string, std::less<>> readAttributes;
	Size parentSize;

	std::vector<std::string> includedPaths; // the nested layouts that are being read, to prevent cycles
};

// A new kind of element needs a maker and an entry here. "button" and "press" share a maker, which
// tells them apart by the element's name.
const std::map<std::string_view, LayoutReader::Make> LayoutReader::MAKERS = {
	{"node", &LayoutReader::makeNode},		{"block", &LayoutReader::makeBlock},
	{"sprite", &LayoutReader::makeSprite},	{"panel", &LayoutReader::makePanel},
	{"fill", &LayoutReader::makeFill},		{"label", &LayoutReader::makeLabel},
	{"button", &LayoutReader::makeButton},	{"press", &LayoutReader::makeButton},
	{"gauge", &LayoutReader::makeGauge},	{"slider", &LayoutReader::makeSlider},
	{"input", &LayoutReader::makeInput},	{"scroll", &LayoutReader::makeScroll},
	{"clip", &LayoutReader::makeClip},		{"figure", &LayoutReader::makeFigure},
	{"include", &LayoutReader::makeInclude}};

// Never returns null. After a failure, the layout still has its root node, without children, and
// loadFailed() is true.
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
	const auto result = document.load_file(file.c_str());
	const pugi::xml_node rootElement = document.child("layout");
	// A file that parses but has no "layout" element at its root counts as failed too.
	layout->isLoaded = result && rootElement;
	if(layout->loadFailed()) {
		layout->reportProblem("layout" + describeParseError(result, file));
		return layout;
	}

	// The sheets come first, since reading the elements looks up their frames by name.
	for(auto &sheet : splitWords(rootElement.attribute("sheets").value()))
		if(!the<Frames>().preloadSheet(sheet))
			layout->reportProblem("sheet " + sheet);
	LayoutReader(*layout).readChildren(rootElement, *layout->top);

	// Handlers may still be set after loading, so they are checked in the layout's first frame on the stage.
	if(!layout->handlerNames.empty())
		layout->top->run(call([weakLayout = std::weak_ptr<Layout>(layout)] {
			const auto layout = weakLayout.lock();
			const auto &report = the<LayoutStyles>().onProblem;
			if(!layout || !report)
				return;
			for(auto &problem : layout->missingHandlers())
				report(layout->file, problem);
		}));
	return layout;
}

// A missing or invalid file is skipped silently here; load() reports it when the layout is opened.
void Layout::preloadPictures(const std::string &path)
{
	const std::string file = the<Files>().findPath(path + ".xml");
	pugi::xml_document document;
	if(file.empty() || !document.load_file(file.c_str()))
		return;
	for(auto &sheet : splitWords(document.child("layout").attribute("sheets").value()))
		the<Frames>().preloadSheet(sheet);
}

Node *Layout::findNode(const std::string &name) const
{
	const auto found = names.find(name);
	// The map doesn't keep nodes alive, so a node that has been destroyed gives null. The caller
	// gets a plain pointer, valid only as long as something else owns the node.
	return found == names.end() ? nullptr : found->second.lock().get();
}

Node &Layout::getPlaceholder(const std::string &name, const std::type_info &type, std::shared_ptr<Node> (*make)())
{
	// The type is part of the key because node() casts the result without a check. Asking for one
	// name as two types gives two placeholders. Each is reported once, when it is created, and
	// lives as long as the layout, so references to it stay valid.
	auto &placeholder = placeholders[name + type.name()];
	if(!placeholder) {
		reportProblem("node " + name);
		placeholder = make();
	}
	return *placeholder;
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
	// The handler is stored even if no control calls it.
	setOptionalHandler(name, std::move(handler));
}

std::vector<std::string> Layout::missingHandlers() const
{
	std::vector<std::string> problems;
	for(auto &name : handlerNames)
		if(!handlers.contains(name))
			problems.push_back("code for the handler " + name);
	return problems;
}

std::vector<std::string> Layout::problems() const
{
	// Starts from a copy and adds the handlers missing at this moment, so the result gets shorter
	// as handlers are set.
	std::vector<std::string> allProblems = loadProblems;
	for(auto &problem : missingHandlers())
		allProblems.push_back(problem);
	return allProblems;
}

void LayoutStyles::load()
{
	// Set before anything else, because color() is called below and would otherwise start loading
	// again without end. It also means that a failed load isn't repeated.
	loaded = true;
	pugi::xml_document document;
	const std::string path = the<Files>().findPath("ui/styles.xml");
	const auto result = document.load_file(path.c_str());
	if(!result) {
		// The styles file is optional: only one that exists but can't be parsed is reported.
		if(onProblem && !path.empty())
			onProblem("ui/styles", "styles" + describeParseError(result, path));
		return;
	}

	const pugi::xml_node rootElement = document.child("styles");
	for(auto &sheet : splitWords(rootElement.attribute("sheets").value()))
		the<Frames>().preloadSheet(sheet);

	for(pugi::xml_node element : rootElement.children()) {
		const std::string name = element.attribute("name").value();
		if(element.name() == std::string_view("color")) {
			// The value may also be the name of a colour defined further up, since color()
			// searches those already read.
			colors[name] = color(element.attribute("value").value());
			continue;
		}

		// Any other element is a style. If two have the same name, their attributes are merged and
		// the later values win.
		auto &attributes = styles[name];
		for(pugi::xml_attribute attribute : element.attributes())
			attributes[attribute.name()] = attribute.value();
		// Otherwise text("name") would find it in the style and give each unnamed element with
		// this style the style's name.
		attributes.erase("name");
	}
}

const LayoutStyles::Attributes *LayoutStyles::style(const std::string &name)
{
	if(!loaded)
		load();
	const auto found = styles.find(name);
	// The pointer stays valid, since entries of a std::map don't move and the styles change only
	// in load().
	return found == styles.end() ? nullptr : &found->second;
}

Rgb LayoutStyles::color(const std::string &nameOrHex, bool *known)
{
	if(!loaded)
		load();
	const auto found = colors.find(nameOrHex);
	const bool hasName = found != colors.end();
	const bool isHex = nameOrHex.size() == 7 && nameOrHex[0] == '#';
	if(known)
		*known = hasName || isHex;
	if(hasName)
		return found->second;

	constexpr unsigned long WHITE = 0xFFFFFF; // for unknown colours
	const unsigned long rgb = isHex ? std::strtoul(nameOrHex.c_str() + 1, nullptr, 16) : WHITE;
	// The casts keep the lowest 8 bits of each shifted value: "#FF8000" gives 255, then 0xFF80 cut
	// to 128, then 0.
	return {static_cast<uint8_t>(rgb >> 16), static_cast<uint8_t>(rgb >> 8), static_cast<uint8_t>(rgb)};
}
