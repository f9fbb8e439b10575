#pragma once
#include "engine/Node.h"
#include <map>
#include <set>
#include <typeinfo>

// A node tree built from a layout file. Its nodes and controls can be found by name. res/ui/README.md describes the
// file format.
class Layout : public std::enable_shared_from_this<Layout> {
public:
	using Handler = std::function<void(int tag, Node &control)>;
	using Handlers = std::map<std::string, Handler>;

	// Takes a path without extension. By default, the root node gets the size of the screen. If the file is missing or
	// invalid, the layout is empty.
	static std::shared_ptr<Layout> load(const std::string &path, Handlers handlers = {}, Size rootSize = {});

	static void preloadPictures(const std::string &path); // loads the pictures of a layout that will be opened soon

	bool loadFailed() const { return !isLoaded; }
	const std::shared_ptr<Node> &root() const { return top; }

	// For optional nodes: returns null if the layout doesn't have it.
	template <class T = Node> T *find(const std::string &name) const { return dynamic_cast<T *>(findNode(name)); }
	// For nodes that the layout must have. If one is missing, this is reported and the result is a placeholder that
	// isn't shown, so callers need no null check.
	template <class T = Node> T &node(const std::string &name)
	{
		if(T *found = find<T>(name))
			return *found;
		return static_cast<T &>(
			getPlaceholder(name, typeid(T), []() -> std::shared_ptr<Node> { return std::make_shared<T>(); }));
	}

	// Sets a handler after loading, for a control that the layout may lack. Controls that still have no handler after
	// the layout's first frame on the stage are reported.
	void setOptionalHandler(const std::string &name, Handler handler) { handlers[name] = std::move(handler); }
	// Sets a handler for a control that the layout must have. If the control is missing, this is reported.
	void setHandler(const std::string &name, Handler handler);

	// All problems in the file: missing frames, texts and handlers, and unknown elements and attributes.
	std::vector<std::string> problems() const;

private:
	friend class LayoutReader;
	Node *findNode(const std::string &name) const;
	Node &getPlaceholder(const std::string &name, const std::type_info &type, std::shared_ptr<Node> (*make)());
	void reportProblem(const std::string &problem);
	std::vector<std::string> missingHandlers() const;

	std::string file;
	std::shared_ptr<Node> top;
	bool isLoaded = false;
	std::unordered_map<std::string, std::weak_ptr<Node>> names;
	std::unordered_map<std::string, std::shared_ptr<Node>> placeholders;
	Handlers handlers;
	std::set<std::string> handlerNames; // names of all handlers in the layout file
	std::vector<std::string> loadProblems;
};

// What all layouts of a run share: styles, colours and the source of their texts.
class LayoutStyles {
public:
	using Attributes = std::map<std::string, std::string>;

	std::function<const std::string *(const std::string &key)> findText; // returns null if there is no such text
	std::function<void(const std::string &path, const std::string &what)> onProblem;

	const Attributes *style(const std::string &name);
	Rgb color(const std::string &nameOrHex, bool *known = nullptr);

private:
	void load(); // reads ui/styles.xml on first use
	bool loaded = false;
	std::map<std::string, Attributes> styles;
	std::map<std::string, Rgb> colors;
};
