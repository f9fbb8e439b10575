#pragma once
#include "core/Event.h"
#include <memory>
#include <optional>
#include <set>
#include <vector>

class FunctionShow;
class Node;

// The icon of a new function has reached its place in town, so the function's lesson may begin.
inline constexpr EventName<int> SHOW_OPEN_FUNCTION_GUIDE{"SHOW_OPEN_FUNCTION_GUIDE"};

// The groups of icons on the town's HUD.
enum class IconGroup { modules, activities, misc, functions };

// A function that has just opened, or a skill that can be learnt now.
struct NewFunction {
	int id = 0;
	const char *iconName = nullptr; // null for a skill
	IconGroup group = IconGroup::modules; // the group and the icon to which its own icon flies
	int target = 0;

	bool isSkill() const { return !iconName; }
	bool operator==(const NewFunction &) const = default;
};

// Decides which new functions are presented, the highest id first, and when their lessons begin. Functions that open
// elsewhere are presented when the player is back in town. FunctionShow is what the player sees.
class OpenFunction {
public:
	OpenFunction();
	~OpenFunction();

	void showOpenFunctionEffect(int id); // queues a FunctionIDS or a skill, and presents it as soon as possible
	void scheduleShow(); // presents the queued functions, if there are any, when nothing else is announced
	void onTownLeft(); // functions whose icons haven't reached their places are presented again in the next town

	// True during the presentation and shortly before it, but not while the icons fly to their places.
	bool isShowingOpenFunction() const;
	// The number of functions that were presented, but whose lessons haven't begun.
	int getNewlyOpenFunctionsNum() const { return functionsWithoutLesson.size(); }

	// The HUD calls these two functions after drawing a group of icons again. The first returns true once for each new
	// icon. The second starts the lessons about the group's new functions; its name keeps the old spelling.
	bool removeFromNewIcons(IconGroup group, int icon) { return newIcons.erase({group, icon}); }
	void showOpenFuntionGuide(IconGroup group);

private:
	static std::optional<NewFunction> getOpenFunctionConf(int id);
	std::shared_ptr<Node> beginShow();
	void showEffect(); // presents the next function, or ends the show if there is none
	void markAsPresented(const NewFunction &function);
	void returnToQueue(const NewFunction &function); // undoes markAsPresented
	void onIconsLanded();

	std::vector<NewFunction> queue; // functions that are still to be presented
	// Presented functions whose lessons haven't begun, in this order, and icons that haven't glowed yet. They wait
	// until the HUD draws their group again.
	std::vector<NewFunction> functionsWithoutLesson;
	std::set<std::pair<IconGroup, int>> newIcons;
	bool isShowDue = false; // a show begins as soon as nothing else is in the middle of the screen
	std::shared_ptr<FunctionShow> show; // null unless functions are presented or their icons fly
};
