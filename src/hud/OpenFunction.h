#pragma once
#include "core/Event.h"
#include "engine/Geometry.h"
#include <memory>
#include <set>
#include <vector>

class Node;

// A new function has taken its place in town: its guide may begin.
inline constexpr EventName<int> SHOW_OPEN_FUNCTION_GUIDE{"SHOW_OPEN_FUNCTION_GUIDE"};

// The groups of icons on the town's HUD.
enum class IconGroup { none, modules, activities, misc, functions };

// Shows the player what is new, one after the other, the highest id first, and lets all fly to their places in town at
// once. It waits for the town where there is none.
class OpenFunction {
public:
	void showOpenFunctionEffect(int id); // of FunctionIDS, or a skill that can be learnt now
	void showNext(); // what waited for this town
	void leaveTown(); // what hasn't landed is shown again in the next one

	bool isShowingOpenFunction() const { return showing; }
	int getNewlyOpenFunctionsNum() const { return newly.size(); } // shown, but not yet in their places

	// For the HUD, when it has drawn a group anew: whether the icon is new, once; and lets the guides of the group
	// begin.
	bool takeNewlyOpen(IconGroup group, int icon) { return fresh.erase({group, icon}); }
	void showOpenFuntionGuide(IconGroup group);

private:
	struct Entry {
		const char *icon = nullptr; // null for a skill
		IconGroup group = IconGroup::none;
		int target = 0;
	};
	struct Presented {
		int id;
		Entry entry;
		std::shared_ptr<Node> node;
	};
	static Entry getOpenFunctionConf(int id);

	std::shared_ptr<Node> begin();
	void showEffect();
	void present(const Presented &it);
	void endOfShow();
	void flyToCorrespond(const Presented &it);
	void landed(Node &node);
	void setLocked(bool on);

	std::vector<int> queue; // to be shown
	std::vector<int> newly; // whose guides haven't begun, in the order in which they were shown
	std::vector<Presented> shown; // until they land
	std::set<std::pair<IconGroup, int>> fresh;
	std::shared_ptr<Node> show, curtain; // which takes every touch meanwhile
	bool showing = false; // or about to, but not while they fly
};
