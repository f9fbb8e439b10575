#pragma once
#include "engine/Runtime.h"
#include "engine/Signal.h"
#include <any>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class DialogUI;

// What a link or a function id hands to the screen that it opens.
struct ScreenArg {
	std::optional<int> number; // a tab, a barrier, an activity: as the screen takes it
	std::function<void()> built; // called when the screen stands
	std::any record; // what a number can't say, of the type that the screen asks for

	template <class T> const T *as() const // null when there is none; one of another type throws
	{
		return record.has_value() ? &std::any_cast<const T &>(record) : nullptr;
	}
};

// All screens by name. A screen counts as current from the moment it asks the server until its dialog starts to hide.
class Screens {
public:
	Screens();
	~Screens();

	// Screens that guides, links and function ids open by name. Each controller enters those of its feature in `start`:
	//
	//	the<Screens>().enter<MailUI>();
	//
	// A screen that can be told what to show has a constructor that takes the ScreenArg.
	template <class T> void enter()
	{
		enter(T::NAME, [](const ScreenArg &arg) {
			if constexpr(std::is_constructible_v<T, const ScreenArg &>)
				T::showDlg(arg);
			else
				T::showDlg();
		});
	}
	void enter(const std::string &name, std::function<void(const ScreenArg &)> show);
	// When nobody has entered the screen, as in the developers' scenes, where no controller starts, the player is told
	// that it isn't open. One that stands already comes forward. A name that no dialog has throws.
	void show(const std::string &name, const ScreenArg &arg = {});
	bool showIfEntered(const std::string &name, const ScreenArg &arg = {}); // for who has another answer then

	// Whether it comes up, or asks the server first: what belongs to the town stays away from fights, whoever opens it.
	bool open(const std::string &name, std::shared_ptr<DialogUI> screen);
	// Does what showing a screen once more does, by its row in the table; false when a new one is to be opened, also in
	// the place of one that lies below others and is now told what to show.
	bool showsAgain(const std::string &name, bool tells = false);
	DialogUI *current(const std::string &name) const;
	bool holdPlayer() const; // one of those that stand or are on their way
	void end(const DialogUI &screen);
	void closePulling(); // those that still ask the server: they don't show any more

	// A reply was stored, as every message is once its listeners have heard it: for every screen that waits for it, and
	// the source finder.
	void finishPullCmd(int command);
	void refusePullCmd(int command); // it was refused: the player may go on, and try again

private:
	std::map<std::string, std::function<void(const ScreenArg &)>> shows;
	std::map<std::string, std::shared_ptr<DialogUI>> running;
	std::vector<std::shared_ptr<DialogUI>> all() const;

	std::vector<std::shared_ptr<DialogUI>> others; // of screens that may stand more than once, the older ones
};
