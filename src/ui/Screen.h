#pragma once
#include "engine/Layout.h"
#include "ui/DialogTable.h"
#include "ui/Screens.h"
#include <span>

class Dialog;

// A node that the tutorial points at in a step of a guide.
struct GuideTarget {
	int guide, step;
	const char *node;
	const char *shape = nullptr; // the frame that cuts the hole; null for the usual one
};

// The replies that a screen waits for: return awaits<SCMD13302>();
template <class... Replies> std::vector<int> awaits()
{
	return {Replies::command.number...};
}

// A screen: what it asks the server before anything shows, how it fills its layout, what its controls do. It is made by
// `showDlg` of its class, built when every reply is in, and ends when its dialog starts to hide.
class DialogUI : public std::enable_shared_from_this<DialogUI> {
public:
	virtual ~DialogUI() = default;

	// What a screen overrides, in this order.
	virtual std::vector<int> onPullData() { return {}; } // sends its queries; the replies to wait for
	virtual void initUI() {}							 // fills the layout
	virtual void resizeStage();							 // the blocks tagged 1000, 2000 ... to the screen's scale
	virtual void finishAnimation() {}					 // it stands
	virtual void destroy(bool /*keepTextures*/) {}		 // it starts to hide; its subscriptions have ended
	virtual void hideCompletely() {}					 // it is gone
	virtual std::span<const GuideTarget> guideTargets() const { return {}; }

	void show();
	void hideDlg(bool keepTextures = false);
	void finishPullData(int command);
	bool pulling() const { return !waiting.empty(); }
	bool built() const { return dlg != nullptr; }
	Dialog *dialog() const { return dlg; }

	// For what is loaded: see Layout.
	template <class T = Node> T &node(const std::string &name) const { return layout().node<T>(name); }
	template <class T = Node> T *find(const std::string &name) const { return layout().find<T>(name); }

protected:
	// What a control of the layout does, by the name that it calls. Also without the control's tag.
	void on(const std::string &handler, std::function<void(int tag)> call);
	void on(const std::string &handler, std::function<void()> call);
	void onButton(const std::string &handler, std::function<void()> call); // with the click sound
	// In place of how the table says that it comes and goes; while it asks the server.
	void comeWith(DialogInfo::Show action) { info.show = action; }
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
	void pull();
	void pullAgain();
	void showReal();
	void cleanup(bool keepTextures);
	bool late() const; // the replies should long be here

	DialogInfo info{};
	Dialog *dlg = nullptr;
	std::vector<Wait> waiting, askedAgain;
	double pulledAt = 0;
	std::vector<Subscription> subscriptions;
};

// The base of every screen's class, which names itself as in the table of dialogs:
//
//	class MailUI : public Screen<MailUI> {
//		static constexpr const char *NAME = "MailUI";
template <class T> class Screen : public DialogUI {
public:
	template <class... Args> static void showDlg(Args &&...args)
	{
		auto &screens = the<Screens>();
		if(!screens.showsAgain(T::NAME))
			screens.open(T::NAME, std::make_shared<T>(std::forward<Args>(args)...));
	}
	static void closeDlg()
	{
		if(T *screen = getInstance())
			screen->hideDlg();
	}
	static T *getInstance() { return static_cast<T *>(the<Screens>().current(T::NAME)); }
};
