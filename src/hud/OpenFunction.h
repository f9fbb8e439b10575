#pragma once
#include "core/Event.h"
#include "engine/Geometry.h"
#include <memory>
#include <set>
#include <vector>

class Node;

// The icon of a new function has reached its place in town, so the function's lesson may begin.
inline constexpr EventName<int> SHOW_OPEN_FUNCTION_GUIDE{"SHOW_OPEN_FUNCTION_GUIDE"};

// The groups of icons on the town's HUD.
enum class IconGroup { none, modules, activities, misc, functions };

// Presents newly opened functions one after another, the highest id first. Then all icons fly to their places in town
// at the same time. Functions that open elsewhere are presented when the player is back in town.
class OpenFunction {
public:
	void showOpenFunctionEffect(int id); // a FunctionIDS, or a skill that can be learnt now
	void presentNewFunctions(); // does nothing if there are no new functions
	void onTownLeft(); // icons that haven't reached their places are presented again in the next town

	bool isShowingOpenFunction() const { return showing; }
	// The number of functions that were presented, but whose lessons haven't begun.
	int getNewlyOpenFunctionsNum() const { return functionsWithoutLesson.size(); }

	// The HUD calls these two functions after drawing a group of icons again. The first returns true once for each new
	// icon. The second starts the lessons about the group's new functions.
	bool removeFromNewIcons(IconGroup group, int icon) { return newIcons.erase({group, icon}); }
	void showOpenFuntionGuide(IconGroup group);

private:
	struct Entry {
		const char *icon = nullptr; // null for a skill
		IconGroup group = IconGroup::none;
		int target = 0;

		bool isSkill() const { return !icon; }
	};
	struct Presented {
		int id;
		Entry entry;
		std::shared_ptr<Node> node;
	};
	static Entry getOpenFunctionConf(int id);

	std::shared_ptr<Node> createPresentation();
	void showEffect(); // presents the next function, or ends the presentation if there is none
	void presentFunction(const Presented &function);
	void addBanner(Node &presentation, bool isSkill);
	void endOfShow(); // all icons fly to their places
	void flyToCorrespond(const Presented &function); // to its place in town
	void onIconFlightEnded(Node &node);
	void setTouchesLocked(bool on);

	std::vector<int> queue; // functions that are still to be presented
	std::vector<int> functionsWithoutLesson; // presented functions whose lessons haven't begun, in this order
	std::vector<Presented> presentedIcons; // icons that haven't reached their places
	std::set<std::pair<IconGroup, int>> newIcons;
	std::shared_ptr<Node> presentationLayer;
	std::shared_ptr<Node> touchBlocker; // null unless functions are presented
	bool showing = false; // during the presentation or shortly before it, but not while the icons fly
};
