#pragma once
#include "core/Enums.h"
#include "engine/Layout.h"

// Alerts tell or ask the player something and take every touch until they are answered. One stands at a time: a new
// one takes the place of the old, whose callbacks are not called.
//
//	showAlert(AlertOK{.content = text("dungeon.retry_leave_dungeon")});
//	showAlert(AlertOKCancel{.content = text("mystic_mall.confirm_refresh"),
//							.okCallback = whileAlive(*this, [this] { refresh(); })});
//
// A screen that asks may be gone before the answer: hence whileAlive. Controllers, which stay, need none.
//
// A text or callback that is left out leaves what the layout has, or nothing to do. Buttons close their alert first, so
// a callback may show the next one.
//
// They belong to the town: where the player fights, or is on his way there, only those come up that say so.

struct AlertOK {
	std::string title, content, okContent;
	bool inFights = false; // it may come up there, too
	std::shared_ptr<Node> nodeContent; // stands round the middle
	std::shared_ptr<Node> nodeListContent; // stands in a place of nodeListSize, without an OK button
	std::function<void()> okCallback, closeCallback = okCallback;
	bool okBtnEnabled = true, okBtnVisible = true;
};

struct AlertOKCancel {
	std::string content, okContent, cancelContent;
	bool inFights = false;
	std::shared_ptr<Node> nodeContent;
	std::function<void()> okCallback, cancelCallback;
	bool *notPrompt = nullptr; // offers to be spared the question; a controller's flag
	bool btnCloseVisible = false;
};

inline constexpr Size nodeListSize{500, 230};
inline constexpr float nodeListExtraHeight = 30;

class Alert : public Node {
public:
	explicit Alert(AlertOK what);
	explicit Alert(AlertOKCancel what);
	explicit Alert(std::shared_ptr<Layout> layout); // a layout of the caller's, whose handlers call hideAlert
	explicit Alert(std::shared_ptr<Node> node);

	void setTitle(const std::string &text);
	void setContent(const std::string &text); // the panel grows with it
	void addNodeContent(std::shared_ptr<Node> node) { fillSlot("nodeContent", std::move(node)); }
	template <class T = Node> T *find(const std::string &name) const
	{
		return layout ? layout->find<T>(name) : nullptr;
	}

	const bool inFights = false;

private:
	static constexpr int CONTENT_TAG = 10000;

	void take(std::shared_ptr<Layout> shown);
	void hold(std::shared_ptr<Node> shown);
	void closeOn(const std::string &handler, std::function<void()> callback);
	void offerNotToAsk(bool &flag);
	void write(const std::string &name, const std::string &text);
	void fillSlot(const std::string &name, std::shared_ptr<Node> node);
	std::shared_ptr<Alert> self() { return std::static_pointer_cast<Alert>(shared_from_this()); }

	std::shared_ptr<Layout> layout;
	float grown = 0;
};

// Null when it is left out.
std::shared_ptr<Alert> showAlert(std::shared_ptr<Alert> alert, int depth = LayerOrder::eULAlert);
std::shared_ptr<Alert> showAlert(AlertOK what, int depth = LayerOrder::eULAlert);
std::shared_ptr<Alert> showAlert(AlertOKCancel what, int depth = LayerOrder::eULAlert);
// The one that stands, or the one given. Either way no alert counts as standing afterwards.
void hideAlert(const std::shared_ptr<Alert> &alert = nullptr);
Alert *standingAlert(); // null for none
inline bool isAlertActive()
{
	return standingAlert();
}

// The question before gold is spent. Who lacks the gold is offered to buy some.
struct UseGold {
	int goldNum = 0;
	std::string content;
	std::function<void()> buy, cancel;
	bool *notPrompt = nullptr; // as with AlertOKCancel; once true, nobody is asked
};
void showUseGoldAlert(UseGold what);
