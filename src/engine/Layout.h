#pragma once
#include "engine/Node.h"
#include <map>
#include <set>
#include <typeinfo>

// A tree of nodes built from a layout file, whose nodes and controls are reached by name. res/ui/README.md tells how to
// write one.
class Layout : public std::enable_shared_from_this<Layout> {
public:
	using Handler = std::function<void(int tag, Node &control)>;
	using Handlers = std::map<std::string, Handler>;

	// The path is given without its ending. The root is as large as the room, or as the screen. A file that is absent
	// or broken gives an empty layout.
	static std::shared_ptr<Layout> load(const std::string &path, Handlers handlers = {}, Size room = {});

	static void expect(const std::string &path); // it is soon loaded: unpacks its pictures ahead

	bool absent() const { return !read; }
	const std::shared_ptr<Node> &root() const { return top; }

	// Null when there is none, for what a layout may lack.
	template <class T = Node> T *find(const std::string &name) const { return dynamic_cast<T *>(named(name)); }
	// What the layout must have. A missing one is reported and stood in for by a node that nobody sees.
	template <class T = Node> T &node(const std::string &name)
	{
		if(T *found = find<T>(name))
			return *found;
		return static_cast<T &>(
			standIn(name, typeid(T), []() -> std::shared_ptr<Node> { return std::make_shared<T>(); }));
	}

	// Handlers may also come after loading, until the layout has been on the stage for a frame. For a control that it
	// may have, or must have.
	void handle(const std::string &name, Handler call) { handlers[name] = std::move(call); }
	void control(const std::string &name, Handler call);

	// Frames, texts and handlers that are named but not there, and words the loader doesn't know.
	std::vector<std::string> problems() const;

private:
	friend class LayoutReader;
	Node *named(const std::string &name) const;
	Node &standIn(const std::string &name, const std::type_info &type, std::shared_ptr<Node> (*make)());
	void missing(const std::string &what);
	std::vector<std::string> unheard() const; // controls whose handler nobody gave

	std::string file;
	std::shared_ptr<Node> top;
	bool read = false;
	std::unordered_map<std::string, std::weak_ptr<Node>> names;
	std::unordered_map<std::string, std::shared_ptr<Node>> standIns;
	Handlers handlers;
	std::set<std::string> asked; // handler names in the file
	std::vector<std::string> faults;
};

// What layouts of this run have in common: styles, colours and where texts come from.
class LayoutStyles {
public:
	using Attributes = std::map<std::string, std::string>;

	std::function<const std::string *(const std::string &key)> text; // null when there is no such text
	std::function<void(const std::string &path, const std::string &what)> report;

	const Attributes *style(const std::string &name);
	Rgb color(const std::string &nameOrHex, bool *known = nullptr);

private:
	void load(); // from ui/styles.xml, when first asked
	bool loaded = false;
	std::map<std::string, Attributes> styles;
	std::map<std::string, Rgb> colors;
};
