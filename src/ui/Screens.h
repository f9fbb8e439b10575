#pragma once
#include "engine/Runtime.h"
#include "engine/Signal.h"
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class DialogUI;
struct GuideTarget;

// What a link or a function id hands to the screen that it opens.
struct ScreenArg {
	std::optional<int> number;	 // a tab, a barrier, an activity: as the screen takes it
	std::function<void()> built; // called when the screen stands
};

// All screens by name. A screen counts as current from the moment it asks the server until its dialog starts to hide.
class Screens {
public:
	~Screens();

	// Screens that guides, links and function ids open by name; entered by the start list.
	template <class Show> void enter(const std::string &name, Show show) // with or without a ScreenArg
	{
		if constexpr(std::is_invocable_v<Show &, const ScreenArg &>)
			shows[name] = std::move(show);
		else
			shows[name] = [show = std::move(show)](const ScreenArg &) mutable { show(); };
	}
	bool show(const std::string &name, const ScreenArg &arg = {}); // false when no such screen is entered

	void open(const std::string &name, std::shared_ptr<DialogUI> screen);
	// Does what showing a screen once more does, by its row in the table; false when a new one is to be opened.
	bool showsAgain(const std::string &name);
	DialogUI *current(const std::string &name) const;
	void end(const DialogUI &screen);

	// A reply was processed: for every screen that waits for it, and the source finder.
	template <class Reply>
	requires requires { Reply::command.number; }
	void finishPullCmd(const Reply &) { finishPullCmd(Reply::command.number); }
	void finishPullCmd(int command);
	void refusePullCmd(int command); // it was refused: the player may go on, and try again

	GuideTarget guideTarget(const std::string &name, int guide, int step) const; // nothing unless the screen stands

private:
	std::map<std::string, std::function<void(const ScreenArg &)>> shows;
	std::map<std::string, std::shared_ptr<DialogUI>> running;
	std::vector<std::shared_ptr<DialogUI>> all() const;

	std::vector<std::shared_ptr<DialogUI>> others; // of screens that may stand more than once, the older ones
};
