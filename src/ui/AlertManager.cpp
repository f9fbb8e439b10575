/*
 * Builds alerts from layouts or ready-made nodes and remembers the one shown last as the current
 * alert. The constructors fill in the texts and connect the buttons through closeOnClick, which
 * closes the alert before it runs the callback. showAlert turns down an alert during a fight
 * unless its `inFights` is set, so callers must be ready for a null result. Otherwise it removes
 * the current alert and puts the new one on the stage.
 */
#include "ui/AlertManager.h"
#include "app/GameMgr.h"
#include "core/Log.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "engine/Theatre.h"
#include "features/recharge/RechargeController.h"
#include "features/role/RoleController.h"
#include "scene/SceneEntry.h"
#include "ui/Dialog.h"
#include "ui/NodeTools.h"
#include "ui/TipsManager.h"
#include "ui/UnwantedTaps.h"

namespace {
struct CurrentAlert {
	std::shared_ptr<Alert> alert;
};

// Breaks a text that is slightly too long for one line after its last comma. Otherwise a single character might be left
// for the second line.
void breakAtComma(Label &content)
{
	const std::string COMMA = "，";
	const std::string &text = content.text();
	const size_t lastComma = text.rfind(COMMA);
	if(lastComma == text.npos || text.find('\n') != text.npos)
		return;

	const float lineWidth = content.size().width;
	const float textLength = textWidth(text, content.style());
	// The size of the comma is counted in bytes, so the whole character stays on the first line.
	const float firstLength = textWidth(text.substr(0, lastComma + COMMA.size()), content.style());
	const float restLength = textLength - firstLength;
	// With a line width of 300 and a text of 320 whose last comma ends at 200, the rest is 120 and
	// the text wraps at 200. If the comma ended at 100, the rest of 220 wouldn't fit below it, and
	// the text would stay as it is.
	const bool fitsInTwoLines = firstLength <= lineWidth && restLength <= firstLength;
	if(textLength > lineWidth && fitsInTwoLines)
		content.setWrapWidth(std::ceil(firstLength));
}
}

Alert::Alert(AlertOK options) : inFights(options.inFights)
{
	const bool hasList = options.nodeListContent != nullptr;
	useLayout(Layout::load(hasList ? "ui/alert/alert_ok_list" : "ui/alert/alert_ok"));

	setTitle(options.title);
	setContent(options.content);
	addToNode("nodeContent", std::move(options.nodeContent));
	addToNode("nodeList", std::move(options.nodeListContent));
	closeOnClick("menuItemOKclick", std::move(options.okCallback));
	closeOnClick("onCloseClick", std::move(options.closeCallback));

	if(auto *ok = find<MenuItem>("btnOk")) { // alerts with a list have no OK button
		writeLabel("ttfOKContent", options.okContent);
		ok->setEnabled(options.okBtnEnabled);
		ok->setVisible(options.okBtnVisible);
	}
}

Alert::Alert(AlertOKCancel options) : inFights(options.inFights)
{
	useLayout(Layout::load("ui/alert/alert_okcancel"));
	layout->setOptionalHandler("menuItemNotPrompt", {}); // the checkbox is hidden by default and does nothing
	// This must come before setContent, which reserves room for the checkbox only if it is
	// visible. It also replaces the empty handler set above.
	if(options.notPrompt)
		showDontAskAgain(*options.notPrompt);

	setContent(options.content);
	writeLabel("ttfOKContent", options.okContent);
	writeLabel("ttfCancelContent", options.cancelContent);
	addToNode("nodeContent", std::move(options.nodeContent));

	closeOnClick("menuItemOKclick", std::move(options.okCallback));
	closeOnClick("menuItemCancelclick", std::move(options.cancelCallback));
	// The close button runs no callback, not even the one for cancelling.
	closeOnClick("onCloseClick", {});
	if(options.btnCloseVisible && find("btnClose"))
		find("btnClose")->setVisible(true);
}

Alert::Alert(std::shared_ptr<Layout> customLayout)
{
	useLayout(std::move(customLayout));
}

Alert::Alert(std::shared_ptr<Node> node)
{
	node->setScale(the<GameMgr>().getScaleFactor());
	addAndBlockTouches(std::move(node));
}

// If the layout is missing, the alert shows nothing and must not block the screen.
void Alert::useLayout(std::shared_ptr<Layout> newLayout)
{
	layout = std::move(newLayout);
	if(layout->loadFailed())
		return;
	scaleBlocksToScreen(*layout->root());
	addAndBlockTouches(layout->root());
}

// Blocks touches for everything behind the alert. The alert's own buttons get them first.
void Alert::addAndBlockTouches(std::shared_ptr<Node> content)
{
	add(std::move(content), 0, CONTENT_TAG);
	blockTouchesBehind(*this);
}

void Alert::closeOnClick(const std::string &handler, std::function<void()> callback)
{
	layout->setOptionalHandler(handler, [this, callback = std::move(callback)](int, Node &) {
		the<SoundManager>().playButtonClickEffect();
		hideAlert(self());
		// A quick second tap was meant for the alert, not for the nodes below it.
		ignoreDoubleTap(*the<Theatre>().stage());
		// The alert is already gone here, so the callback can show another one without this tap
		// closing it.
		if(callback)
			callback();
	});
}

void Alert::showDontAskAgain(bool &flag)
{
	// The handler keeps a reference to the flag, which therefore must outlive the alert. Each tap
	// changes the flag at once, even if the player cancels afterwards.
	layout->node("nodeNotPrompt").setVisible(true);
	layout->setOptionalHandler("menuItemNotPrompt", [this, &flag](int, Node &) {
		the<SoundManager>().playTabClickEffect();
		flag = !flag;
		layout->node<MenuItem>("btnNotPrompt").setSelected(flag);
	});
}

void Alert::writeLabel(const std::string &labelName, const std::string &text)
{
	// An empty text leaves the label as the layout has it.
	if(!text.empty())
		layout->node<Label>(labelName).setText(text);
}

void Alert::setTitle(const std::string &text)
{
	writeLabel("ttfTitle", text);
	if(auto *plaque = find<Panel>("plaque"))
		fitPanelToTitle(*plaque, layout->node<Label>("ttfTitle"));
}

void Alert::setContent(const std::string &text)
{
	constexpr float TITLE_AND_BUTTONS_HEIGHT = 150, CHECKBOX_HEIGHT = 36;
	writeLabel("ttfContent", text);
	Node *background = find("bg"), *title = find("nodeHead"), *buttons = find("nodeFoot");
	// A layout without these three nodes gets its text but can't grow.
	if(!background || !title || !buttons)
		return;
	Label &content = layout->node<Label>("ttfContent");
	breakAtComma(content);

	const Node *checkbox = find("nodeNotPrompt");
	const float checkboxHeight = checkbox && checkbox->visible() ? CHECKBOX_HEIGHT : 0;
	// `extraHeight` is what earlier calls have added. Without subtracting it, the alert would grow
	// further with each new text.
	const float usualHeight = background->size().height - extraHeight;
	const float usualSpace = usualHeight - TITLE_AND_BUTTONS_HEIGHT - checkboxHeight;

	// An even number keeps the edges on whole pixels.
	const float missingSpace = std::max(0.f, 2 * std::ceil((content.size().height - usualSpace) / 2));
	// The change since the last call, negative if the new text needs less room. With a usual
	// height of 250 there is room for 100, so a text of 131 adds 32, and the title and buttons
	// each move by 16. A short text afterwards gives -32 and moves them back.
	const float growth = missingSpace - extraHeight;
	extraHeight += growth;
	if(extraHeight > 0)
		content.setAlign(Align::start);

	background->setSize({background->size().width, usualHeight + extraHeight});
	title->setY(title->position().y + growth / 2);
	buttons->setY(buttons->position().y - growth / 2);
	// The title and buttons must have moved before this. The text sits midway between them, raised
	// by half the checkbox height to leave room for it.
	content.setY((title->position().y + buttons->position().y + checkboxHeight) / 2);
}

void Alert::addToNode(const std::string &nodeName, std::shared_ptr<Node> node)
{
	if(node)
		layout->node(nodeName).add(std::move(node));
}

std::shared_ptr<Alert> showAlert(std::shared_ptr<Alert> alert, int depth)
{
	if(the<SceneEntry>().isInFight() && !alert->inFights) {
		const Label *content = alert->find<Label>("ttfContent");
		cclog("an alert isn't shown because the player is in a fight: %s", content ? content->text() : "");
		return nullptr;
	}

	// This follows the check for a fight, so an alert that is turned down leaves the current one
	// open.
	hideAlert();
	the<TipsManager>().hideTips(); // an open tip would cover the alert, and the first tap would only close the tip
	the<CurrentAlert>().alert = alert;
	the<Theatre>().stage()->add(alert, depth);
	ignoreDoubleTap(*alert);
	return alert;
}

std::shared_ptr<Alert> showAlert(AlertOK options, int depth)
{
	return showAlert(std::make_shared<Alert>(std::move(options)), depth);
}

std::shared_ptr<Alert> showAlert(AlertOKCancel options, int depth)
{
	return showAlert(std::make_shared<Alert>(std::move(options)), depth);
}

void hideAlert(const std::shared_ptr<Alert> &alert)
{
	// The pointer is moved out before the removal, so there is no current alert any more while
	// remove() runs. Without an argument, the current alert is the one to remove, and if there is
	// none, nothing happens.
	const auto openAlert = std::move(the<CurrentAlert>().alert);
	const auto &hiddenAlert = alert ? alert : openAlert;
	if(hiddenAlert)
		hiddenAlert->remove();
}

Alert *currentAlert()
{
	const auto &alert = the<CurrentAlert>().alert;
	// The alert may have been removed together with its scene.
	return alert && alert->isOnStage() ? alert.get() : nullptr;
}

void showUseGoldAlert(UseGold options)
{
	// The gold is compared when the purchase runs, not when the alert opens, since the amount may
	// change in between. Having exactly the price is enough.
	const auto purchase = [price = options.goldNum, buy = std::move(options.buy)] {
		if(the<RoleController>().get_gold() < price)
			the<RechargeController>().showRechargeAlert();
		else if(buy)
			buy();
	};

	// A player who ticked the checkbox earlier isn't asked again, but the gold is still checked.
	if(options.notPrompt && *options.notPrompt)
		return purchase();
	showAlert(AlertOKCancel{.content = std::move(options.content),
							.okCallback = purchase,
							.cancelCallback = std::move(options.cancel),
							.notPrompt = options.notPrompt});
}
