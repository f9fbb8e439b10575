#pragma once
#include "engine/Layout.h"
#include "ui/DialogTable.h"
#include "ui/Screens.h"
#include <set>

class Dialog;

// The replies that a screen waits for: return awaits<SCMD13302>();
template <class... Replies> std::vector<int> awaits()
{
	return {Replies::command.number...};
}

// A screen: what it asks the server before anything shows, how it fills its layout, what its controls do. It is made by
// `showDlg` of its class, built when every reply is in, and ends when its dialog starts to hide. As long as it stands
// it is refreshed whenever such a reply comes once more, whoever asked; its controller only stores what came.
//
// A new one is a class of its own, its layout, a line in its controller's `start` if it is opened by name, and what the
// stand-in server answers it. Its row in the table of dialogs says the rest.
class DialogUI : public std::enable_shared_from_this<DialogUI> {
public:
	virtual ~DialogUI();

	// What a screen overrides, in this order.
	virtual std::vector<int> onPullData() { return {}; } // sends its queries; the replies to wait for
	virtual void initUI() {} // its lists and controls, once; with nothing to show it hides, and doesn't come up
	virtual void refresh() {} // fills them with what is known now
	virtual void resizeStage(); // the blocks tagged 1000, 2000 ... to the screen's scale
	virtual void finishAnimation() {} // it stands
	virtual void destroy(bool /*keepTextures*/) {} // it starts to hide; its subscriptions have ended
	virtual void hideCompletely() {} // it is gone
	virtual bool holdsPlayer() const { return false; } // nothing that begins by itself may take him from here
	// What the tutorial calls by a name with an @, since it has to be looked for; null while there is none. All else it
	// finds by the names of nodes.
	virtual Node *pointAt(const std::string & /*what*/) { return nullptr; }

	void show();
	void hideDlg(bool keepTextures = false);
	void comeForward(); // for who leads to it from a screen that was opened over it
	void finishPullData(int command);
	void refusePullData(int command);
	bool pulling() const { return !waiting.empty(); }
	bool built() const { return dlg && !over; }
	Dialog *dialog() const { return dlg; } // null until it is built; it also lasts while it hides

	// For what is loaded: see Layout. It lasts as long as the screen, so a late callback does no harm.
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
	// What a control does, by the handler that the layout names. Also without the control's tag.
	void on(const std::string &handler, std::function<void(int tag)> call);
	void on(const std::string &handler, std::function<void()> call);
	void onButton(const std::string &handler, std::function<void()> call); // with the click sound
	// In place of how the table says that it comes and goes; while it asks the server.
	void comeWith(DialogInfo::Show action) { info.show = action; }
	// It fills the window: the town isn't drawn behind it while it stands.
	void hideTown() { hidesTown = true; }
	// What else it shows anew, beside the replies that it waits for: refreshOn<SCMD13021, SCMD13261>();
	template <class... Told> void refreshOn() { (pulled.insert(Told::command.number), ...); }
	// A receiver that ends when the screen does.
	void keep(Subscription subscription) { subscriptions.push_back(std::move(subscription)); }

private:
	friend class Dialog;
	friend class Screens;
	struct Wait {
		int command;
		bool received = false;
	};

	Layout &layout() const;
	void pull(std::vector<Wait> &replies);
	void showReal();
	void cleanup(bool keepTextures);
	bool late() const; // no reply is to be expected any more
	bool covered() const; // by one that was opened since, or has come forward

	DialogInfo info{};
	Dialog *dlg = nullptr;
	bool over = false; // it hides, or never shows
	bool hidesTown = false;
	std::shared_ptr<Layout> form;
	std::set<int> pulled; // all replies that it ever asked for
	std::vector<Wait> waiting; // to be built
	std::vector<Wait> askedAgain; // since it was shown once more, built or not: these lift the lock again
	double patience = 0; // when the replies should be here
	std::vector<Subscription> subscriptions;
};

// The base of every screen's class, which names itself as in the table of dialogs:
//
//	class MailUI : public Screen<MailUI> {
//		static constexpr const char *NAME = "MailUI";
//
// Several that have much in common share a base of their own: Screen<RingResultUI, DuelResult>.
template <class T, class Base = DialogUI> class Screen : public Base {
public:
	using Base::Base;

	// False when it is left out, since the player fights: see isForFights.
	template <class... Args> static bool showDlg(Args &&...args)
	{
		auto &screens = the<Screens>();
		return screens.showsAgain(T::NAME, sizeof...(Args) > 0) ||
			   screens.open(T::NAME, std::make_shared<T>(std::forward<Args>(args)...));
	}
	static void closeDlg()
	{
		if(T *screen = getInstance())
			screen->hideDlg();
	}
	// Also while it asks the server.
	static T *getInstance() { return static_cast<T *>(the<Screens>().current(T::NAME)); }
	static T *standing() // null until it is built: for whoever changes what it shows
	{
		T *screen = getInstance();
		return screen && screen->built() ? screen : nullptr;
	}
};
