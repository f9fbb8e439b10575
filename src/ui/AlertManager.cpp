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

namespace {
struct CurrentAlert {
	std::shared_ptr<Alert> alert;
};

// Breaks a text that is slightly too long for one line after its last comma. Otherwise a single character might be left
// for the second line.
void breakAtComma(Label &content)
{
	const std::string comma = "，";
	const std::string &text = content.text();
	const size_t at = text.rfind(comma);
	if(at == text.npos || text.find('\n') != text.npos)
		return;
	const float line = content.size().width, all = textWidth(text, content.style()),
				first = textWidth(text.substr(0, at + comma.size()), content.style());
	if(all > line && first <= line && all - first <= first)
		content.setWrapWidth(std::ceil(first));
}
}

Alert::Alert(AlertOK options) : inFights(options.inFights)
{
	const bool list = options.nodeListContent != nullptr;
	useLayout(Layout::load(list ? "ui/alert/alert_ok_list" : "ui/alert/alert_ok"));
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
	if(options.notPrompt)
		showDontAskAgain(*options.notPrompt);
	setContent(options.content);
	writeLabel("ttfOKContent", options.okContent);
	writeLabel("ttfCancelContent", options.cancelContent);
	addToNode("nodeContent", std::move(options.nodeContent));
	closeOnClick("menuItemOKclick", std::move(options.okCallback));
	closeOnClick("menuItemCancelclick", std::move(options.cancelCallback));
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
	swallowTouches(*this);
}

void Alert::closeOnClick(const std::string &handler, std::function<void()> callback)
{
	layout->setOptionalHandler(handler, [this, callback = std::move(callback)](int, Node &) {
		the<SoundManager>().playButtonClickEffect();
		hideAlert(self());
		// A quick second tap was meant for the alert, not for the nodes below it.
		ignoreSecondTap(*the<Theatre>().stage());
		if(callback)
			callback();
	});
}

void Alert::showDontAskAgain(bool &flag)
{
	layout->node("nodeNotPrompt").setVisible(true);
	layout->setOptionalHandler("menuItemNotPrompt", [this, &flag](int, Node &) {
		the<SoundManager>().playTabClickEffect();
		flag = !flag;
		layout->node<MenuItem>("btnNotPrompt").setSelected(flag);
	});
}

void Alert::writeLabel(const std::string &labelName, const std::string &text)
{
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
	// EDGES is the height of the title and the buttons together, TOGGLE that of the checkbox above the buttons.
	constexpr float EDGES = 150, TOGGLE = 36;
	writeLabel("ttfContent", text);
	Node *ground = find("bg"), *head = find("nodeHead"), *foot = find("nodeFoot"), *toggle = find("nodeNotPrompt");
	if(!ground || !head || !foot)
		return;
	Label &content = layout->node<Label>("ttfContent");
	breakAtComma(content);
	const float below = toggle && toggle->visible() ? TOGGLE : 0;
	const float usual = ground->size().height - extraHeight;
	const float needed = content.size().height - (usual - EDGES - below);
	const float more =
		std::max(0.f, 2 * std::ceil(needed / 2)) - extraHeight; // even, to keep the edges on whole pixels
	extraHeight += more;
	if(extraHeight > 0)
		content.setAlign(Align::start);
	ground->setSize({ground->size().width, usual + extraHeight});
	head->setY(head->position().y + more / 2);
	foot->setY(foot->position().y - more / 2);
	content.setY((head->position().y + foot->position().y + below) / 2);
}

void Alert::addToNode(const std::string &nodeName, std::shared_ptr<Node> node)
{
	if(node)
		layout->node(nodeName).add(std::move(node));
}

std::shared_ptr<Alert> showAlert(std::shared_ptr<Alert> alert, int depth)
{
	if(the<SceneEntry>().isInFight() && !alert->inFights) {
		const Label *words = alert->find<Label>("ttfContent");
		cclog("an alert isn't shown because the player is in a fight: %s", words ? words->text() : "");
		return nullptr;
	}
	hideAlert();
	the<CurrentAlert>().alert = alert;
	the<Theatre>().stage()->add(alert, depth);
	ignoreSecondTap(*alert);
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
	const auto standing = std::move(the<CurrentAlert>().alert);
	if(const auto &gone = alert ? alert : standing)
		gone->remove();
}

Alert *currentAlert()
{
	const auto &alert = the<CurrentAlert>().alert;
	// The alert may have been removed together with its scene.
	return alert && alert->isOnStage() ? alert.get() : nullptr;
}

void showUseGoldAlert(UseGold options)
{
	const auto purchase = [price = options.goldNum, buy = std::move(options.buy)] {
		if(the<RoleController>().get_gold() < price)
			the<RechargeController>().showRechargeAlert();
		else if(buy)
			buy();
	};
	if(options.notPrompt && *options.notPrompt)
		return purchase();
	showAlert(AlertOKCancel{.content = std::move(options.content),
							.okCallback = purchase,
							.cancelCallback = std::move(options.cancel),
							.notPrompt = options.notPrompt});
}
