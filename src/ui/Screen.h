#pragma once
#include "engine/Layout.h"
#include "ui/DialogTable.h"
#include "ui/Screens.h"
#include <set>

class Dialog;

// The command numbers of messages, as onPullData returns them: return replyCommandNumbers<MailList>();
template <class... Replies> std::vector<int> replyCommandNumbers()
{
	return {Replies::command.number...};
}

// The base class of all screens. A screen requests its data from the server, fills its layout and handles its controls.
// `showDlg` of its class creates it. It is built when all replies have arrived, and ends when its dialog starts to
// hide. While it is open, each further reply of these types refreshes it, no matter who sent the request. Its
// controller only stores the data.
//
// A new screen needs a class, a layout, a row in the table of dialogs, and replies from the test server. If it is
// opened by name, its controller registers it in `start`.
class DialogUI : public std::enable_shared_from_this<DialogUI> {
public:
	virtual ~DialogUI();

	// Override these as needed. From onPullData to hideCompletely, they are called in this order.
	virtual std::vector<int> onPullData() { return {}; } // sends the requests; returns the replies to wait for
	// Sets up lists and controls, once. If there is nothing to show, call hideDlg here, and the screen doesn't appear.
	virtual void initUI() {}
	virtual void refresh() {} // shows the current data
	virtual void resizeStage(); // scales the blocks tagged 1000, 2000 ... to the screen
	virtual void finishAnimation() {} // the show animation is over
	virtual void destroy(bool /*keepTextures*/) {} // the hide animation starts; subscriptions have ended
	virtual void hideCompletely() {} // the hide animation is over
	// Whether lessons and other things that start by themselves must wait while this screen is open; see Turns.
	virtual bool blocksInterruptions() const { return false; }
	// Finds the target of a tutorial step if its node has no fixed name in the layout. The tutorial's table then
	// contains "@" and `what`, a text that this screen understands. Null if there is no such node now.
	virtual Node *findTutorialTarget(const std::string & /*what*/) { return nullptr; }

	void show();
	void hideDlg(bool keepTextures = false);
	void bringToFront();
	void finishPullData(int command);
	void onRequestRefused(int command);
	bool isWaitingForReplies() const { return !awaitedReplies.empty(); }
	bool isBuilt() const { return dlg && !hasEnded; }
	Dialog *dialog() const { return dlg; } // null until the screen is built; still valid during the hide animation

	// Find nodes in the layout; see Layout. Once built, the layout exists as long as the screen, so late callbacks may
	// use it.
	template <class T = Node> T &node(const std::string &name) const { return layout().node<T>(name); }
	template <class T = Node> T *find(const std::string &name) const { return layout().find<T>(name); }
	template <class T = Node> std::vector<T *> nodes(std::initializer_list<const char *> names) const
	{
		std::vector<T *> all;
		for(const char *name : names)
			all.push_back(&node<T>(name));
		return all;
	}

protected:
	// Set the action of a control, by the handler's name in the layout. The callback may take the control's tag.
	void on(const std::string &handlerName, std::function<void(int tag)> callback);
	void on(const std::string &handlerName, std::function<void()> callback);
	void onButton(const std::string &handlerName, std::function<void()> callback); // with the click sound
	// Overrides the animation in the table of dialogs. Must be called before the screen is built.
	void overrideAnimation(DialogInfo::Show animation) { info.show = animation; }
	// For screens that fill the window: the town behind them isn't drawn while they are open.
	void hideTownWhileOpen() { hidesTown = true; }
	// More replies that refresh the screen, besides those it waits for: refreshOnReplies<VipGiftClaimed,
	// SignedInToday>();
	template <class... Replies> void refreshOnReplies() { (refreshingReplies.insert(Replies::command.number), ...); }
	// Keeps a subscription until the screen ends.
	void keepSubscription(Subscription subscription) { subscriptions.push_back(std::move(subscription)); }

private:
	friend class Dialog;
	friend class Screens;
	struct Wait {
		int command;
		bool received = false;
	};

	Layout &layout() const;
	void requestData(std::vector<Wait> &replies);
	void buildAndShow();
	void cleanup(bool keepTextures);
	bool areRepliesOverdue() const;
	bool isCovered() const; // whether another screen covers this one

	DialogInfo info{};
	Dialog *dlg = nullptr;
	bool hasEnded = false; // the screen is hiding, or will never show
	bool hidesTown = false;
	std::shared_ptr<Layout> form;
	std::set<int> refreshingReplies; // command numbers
	std::vector<Wait> awaitedReplies; // replies that must arrive before the screen is built
	// Replies requested because `showDlg` was called again. When all have arrived, the screen is unlocked.
	std::vector<Wait> repeatedRequests;
	double replyDeadline = 0; // the time from which replies count as lost
	std::vector<Subscription> subscriptions;
};

// The base class of each screen. NAME is its name in the table of dialogs:
//
//	class MailUI : public Screen<MailUI> {
//		static constexpr const char *NAME = "MailUI";
//
// Similar screens can share another base class: Screen<RingResultUI, DuelResult>.
template <class T, class Base = DialogUI> class Screen : public Base {
public:
	using Base::Base;

	// Returns false if the screen doesn't open because the player is in a fight; see DialogInfo::IN_FIGHTS.
	template <class... Args> static bool showDlg(Args &&...args)
	{
		auto &screens = the<Screens>();
		return screens.showAgainIfOpen(T::NAME, sizeof...(Args) > 0) ||
			   screens.openScreen(T::NAME, std::make_shared<T>(std::forward<Args>(args)...));
	}
	static void closeDlg()
	{
		if(T *screen = getInstance())
			screen->hideDlg();
	}
	// Null if the screen isn't open. Also returns a screen that is still waiting for replies.
	static T *getInstance() { return static_cast<T *>(the<Screens>().findScreen(T::NAME)); }
	// Like getInstance, but null until the screen is built. For code that changes what the screen shows.
	static T *getBuiltInstance()
	{
		T *screen = getInstance();
		return screen && screen->isBuilt() ? screen : nullptr;
	}
};
