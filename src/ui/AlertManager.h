#pragma once
#include "core/Enums.h"
#include "engine/Layout.h"

// Alerts show the player a message or a question and block all other touches until they are answered. Only one alert is
// open at a time: a new one replaces the old one, whose callbacks aren't called.
//
//	showAlert(AlertOK{.content = text("dungeon.retry_leave_dungeon")});
//	showAlert(AlertOKCancel{.content = text("mystic_mall.confirm_refresh"),
//							.okCallback = whileAlive(*this, [this] { refresh(); })});
//
// A screen may close before the player answers, so it needs whileAlive. Controllers exist for the whole run and don't.
//
// Empty texts keep those of the layout, and empty callbacks do nothing. A button closes its alert before it calls the
// callback, so the callback may show another alert.
//
// During fights, and on the way into one, only alerts with `inFights` are shown.

struct AlertOK {
	std::string title, content, okContent;
	bool inFights = false; // may also be shown during fights
	std::shared_ptr<Node> nodeContent; // additional content, placed around the middle of the alert
	std::shared_ptr<Node> nodeListContent; // a list of size nodeListSize; it replaces the OK button
	std::function<void()> okCallback, closeCallback = okCallback;
	bool okBtnEnabled = true, okBtnVisible = true;
};

struct AlertOKCancel {
	std::string content, okContent, cancelContent;
	bool inFights = false;
	std::shared_ptr<Node> nodeContent;
	std::function<void()> okCallback, cancelCallback;
	// Adds a "don't ask again" checkbox that switches this flag; the flag must outlive the alert.
	bool *notPrompt = nullptr;
	bool btnCloseVisible = false;
};

inline constexpr Size nodeListSize{500, 230};
inline constexpr float nodeListExtraHeight = 30;

class Alert : public Node {
public:
	explicit Alert(AlertOK options);
	explicit Alert(AlertOKCancel options);
	explicit Alert(std::shared_ptr<Layout> layout); // a custom layout, whose handlers must call hideAlert
	explicit Alert(std::shared_ptr<Node> node);

	void setTitle(const std::string &text);
	void setContent(const std::string &text); // the panel grows with the text
	void addNodeContent(std::shared_ptr<Node> node) { addToNode("nodeContent", std::move(node)); }
	template <class T = Node> T *find(const std::string &name) const
	{
		return layout ? layout->find<T>(name) : nullptr;
	}

	const bool inFights = false;

private:
	static constexpr int CONTENT_TAG = 10000;

	void useLayout(std::shared_ptr<Layout> newLayout);
	void addAndBlockTouches(std::shared_ptr<Node> content);
	void closeOnClick(const std::string &handler, std::function<void()> callback);
	void showDontAskAgain(bool &flag);
	void writeLabel(const std::string &labelName, const std::string &text);
	void addToNode(const std::string &nodeName, std::shared_ptr<Node> node);
	std::shared_ptr<Alert> self() { return std::static_pointer_cast<Alert>(shared_from_this()); }

	std::shared_ptr<Layout> layout;
	float extraHeight = 0;
};

// These return null if the alert isn't shown because the player is in a fight.
std::shared_ptr<Alert> showAlert(std::shared_ptr<Alert> alert, int depth = LayerOrder::eULAlert);
std::shared_ptr<Alert> showAlert(AlertOK options, int depth = LayerOrder::eULAlert);
std::shared_ptr<Alert> showAlert(AlertOKCancel options, int depth = LayerOrder::eULAlert);
// Hides the given alert, or by default the open one. Always resets currentAlert() to null.
void hideAlert(const std::shared_ptr<Alert> &alert = nullptr);
Alert *currentAlert(); // the open alert, or null
inline bool isAlertActive()
{
	return currentAlert();
}

// Asks the player before gold is spent. If the player agrees but has too little gold, another alert offers to buy some.
struct UseGold {
	int goldNum = 0;
	std::string content;
	std::function<void()> buy, cancel;
	bool *notPrompt = nullptr; // as in AlertOKCancel; if it is true, the purchase needs no confirmation
};
void showUseGoldAlert(UseGold options);
