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

// The argument for a screen that is opened by a link or a function id.
struct ScreenArg {
	std::optional<int> number; // a tab, barrier or activity, depending on the screen
	std::function<void()> onBuilt; // called when the screen has been set up
	std::any record; // other data, in the type that the screen expects

	template <class T> const T *recordAs() const // null if there is no record; throws if it has another type
	{
		return record.has_value() ? &std::any_cast<const T &>(record) : nullptr;
	}
};

// All open and loading screens by name. A screen is current from its first request to the server until its dialog
// starts to hide.
class Screens {
public:
	Screens();
	~Screens();

	// Registers a screen that tutorials, links and function ids can open by name. Each controller registers those of
	// its feature in `start`:
	//
	//	the<Screens>().registerScreen<MailUI>();
	//
	// A screen that accepts an argument has a constructor with a ScreenArg.
	template <class T> void registerScreen()
	{
		registerScreen(T::NAME, [](const ScreenArg &arg) {
			if constexpr(std::is_constructible_v<T, const ScreenArg &>)
				T::showDlg(arg);
			else
				T::showDlg();
		});
	}
	void registerScreen(const std::string &name, std::function<void(const ScreenArg &arg)> show);
	// Opens a screen, or brings it to the front if it is already open. If it isn't registered, as in the developers'
	// test scenes, the player is told that it isn't open yet. Throws if there is no dialog with this name.
	void show(const std::string &name, const ScreenArg &arg = {});
	bool showIfRegistered(const std::string &name, const ScreenArg &arg = {}); // false if it isn't registered

	// Shows a screen, after its requests to the server if it has any. False if it may not open because the player is in
	// a fight.
	bool openScreen(const std::string &name, std::shared_ptr<DialogUI> screen);
	// Handles a call of `showDlg` for a screen that is already open, as set in the table of dialogs. Returns false if a
	// new instance should be opened instead. `hasArguments` means that the call has arguments: then a screen that is
	// covered by others is replaced, since it may show something else.
	bool showAgainIfOpen(const std::string &name, bool hasArguments = false);
	DialogUI *findScreen(const std::string &name) const;
	// Whether `blocksInterruptions` is true for any screen, including those still waiting for replies.
	bool isInterruptionBlocked() const;
	void removeScreen(const DialogUI &screen);
	void closeScreensWaitingForReplies(); // closes screens that are still waiting for replies

	// Called for each message after its listeners have stored it. Tells the screens that wait for it, and the source
	// finder.
	void finishPullCmd(int command);
	// The server refused the request: unlocks the screen, so that the player can try again.
	void onRequestRefused(int command);

private:
	std::map<std::string, std::function<void(const ScreenArg &)>> registered;
	std::map<std::string, std::shared_ptr<DialogUI>> currentScreens;
	std::vector<std::shared_ptr<DialogUI>> allScreens() const;

	std::vector<std::shared_ptr<DialogUI>> olderInstances; // older instances of screens that can be open more than once
};
