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
struct StandingAlert {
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

Alert::Alert(AlertOK what) : inFights(what.inFights)
{
	const bool list = what.nodeListContent != nullptr;
	take(Layout::load(list ? "ui/alert/alert_ok_list" : "ui/alert/alert_ok"));
	setTitle(what.title);
	setContent(what.content);
	fillSlot("nodeContent", std::move(what.nodeContent));
	fillSlot("nodeList", std::move(what.nodeListContent));
	closeOn("menuItemOKclick", std::move(what.okCallback));
	closeOn("onCloseClick", std::move(what.closeCallback));
	if(auto *ok = find<MenuItem>("btnOk")) { // alerts with a list have no OK button
		write("ttfOKContent", what.okContent);
		ok->setEnabled(what.okBtnEnabled);
		ok->setVisible(what.okBtnVisible);
	}
}

Alert::Alert(AlertOKCancel what) : inFights(what.inFights)
{
	take(Layout::load("ui/alert/alert_okcancel"));
	layout->setOptionalHandler("menuItemNotPrompt", {}); // the checkbox is hidden by default and does nothing
	if(what.notPrompt)
		offerNotToAsk(*what.notPrompt);
	setContent(what.content);
	write("ttfOKContent", what.okContent);
	write("ttfCancelContent", what.cancelContent);
	fillSlot("nodeContent", std::move(what.nodeContent));
	closeOn("menuItemOKclick", std::move(what.okCallback));
	closeOn("menuItemCancelclick", std::move(what.cancelCallback));
	closeOn("onCloseClick", {});
	if(what.btnCloseVisible && find("btnClose"))
		find("btnClose")->setVisible(true);
}

Alert::Alert(std::shared_ptr<Layout> shown)
{
	take(std::move(shown));
}

Alert::Alert(std::shared_ptr<Node> node)
{
	node->setScale(the<GameMgr>().getScaleFactor());
	hold(std::move(node));
}

// If the layout is missing, the alert shows nothing and must not block the screen.
void Alert::take(std::shared_ptr<Layout> shown)
{
	layout = std::move(shown);
	if(layout->loadFailed())
		return;
	scaleBlocks(*layout->root());
	hold(layout->root());
}

// Blocks touches for everything behind the alert. The alert's own buttons get them first.
void Alert::hold(std::shared_ptr<Node> shown)
{
	add(std::move(shown), 0, CONTENT_TAG);
	swallowTouches(*this);
}

void Alert::closeOn(const std::string &handler, std::function<void()> callback)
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

void Alert::offerNotToAsk(bool &flag)
{
	layout->node("nodeNotPrompt").setVisible(true);
	layout->setOptionalHandler("menuItemNotPrompt", [this, &flag](int, Node &) {
		the<SoundManager>().playTabClickEffect();
		flag = !flag;
		layout->node<MenuItem>("btnNotPrompt").setSelected(flag);
	});
}

void Alert::write(const std::string &name, const std::string &text)
{
	if(!text.empty())
		layout->node<Label>(name).setText(text);
}

void Alert::setTitle(const std::string &text)
{
	write("ttfTitle", text);
	if(auto *plaque = find<Panel>("plaque"))
		fitPlaque(*plaque, layout->node<Label>("ttfTitle"));
}

void Alert::setContent(const std::string &text)
{
	constexpr float EDGES = 150, TOGGLE = 36; // height of title and buttons; height of the checkbox above the buttons
	write("ttfContent", text);
	Node *ground = find("bg"), *head = find("nodeHead"), *foot = find("nodeFoot"), *toggle = find("nodeNotPrompt");
	if(!ground || !head || !foot)
		return;
	Label &content = layout->node<Label>("ttfContent");
	breakAtComma(content);
	const float below = toggle && toggle->visible() ? TOGGLE : 0;
	const float usual = ground->size().height - grown;
	const float needed = content.size().height - (usual - EDGES - below);
	const float more = std::max(0.f, 2 * std::ceil(needed / 2)) - grown; // even, to keep the edges on whole pixels
	grown += more;
	if(grown > 0)
		content.setAlign(Align::start);
	ground->setSize({ground->size().width, usual + grown});
	head->setY(head->position().y + more / 2);
	foot->setY(foot->position().y - more / 2);
	content.setY((head->position().y + foot->position().y + below) / 2);
}

void Alert::fillSlot(const std::string &name, std::shared_ptr<Node> node)
{
	if(node)
		layout->node(name).add(std::move(node));
}

std::shared_ptr<Alert> showAlert(std::shared_ptr<Alert> alert, int depth)
{
	if(the<SceneEntry>().isInFight() && !alert->inFights) {
		const Label *words = alert->find<Label>("ttfContent");
		cclog("an alert isn't shown because the player is in a fight: %s", words ? words->text() : "");
		return nullptr;
	}
	hideAlert();
	the<StandingAlert>().alert = alert;
	the<Theatre>().stage()->add(alert, depth);
	ignoreSecondTap(*alert);
	return alert;
}

std::shared_ptr<Alert> showAlert(AlertOK what, int depth)
{
	return showAlert(std::make_shared<Alert>(std::move(what)), depth);
}

std::shared_ptr<Alert> showAlert(AlertOKCancel what, int depth)
{
	return showAlert(std::make_shared<Alert>(std::move(what)), depth);
}

void hideAlert(const std::shared_ptr<Alert> &alert)
{
	const auto standing = std::move(the<StandingAlert>().alert);
	if(const auto &gone = alert ? alert : standing)
		gone->remove();
}

Alert *standingAlert()
{
	const auto &alert = the<StandingAlert>().alert;
	// The alert may have been removed together with its scene.
	return alert && alert->isOnStage() ? alert.get() : nullptr;
}

void showUseGoldAlert(UseGold what)
{
	const auto purchase = [price = what.goldNum, buy = std::move(what.buy)] {
		if(the<RoleController>().get_gold() < price)
			the<RechargeController>().showRechargeAlert();
		else if(buy)
			buy();
	};
	if(what.notPrompt && *what.notPrompt)
		return purchase();
	showAlert(AlertOKCancel{.content = std::move(what.content),
							.okCallback = purchase,
							.cancelCallback = std::move(what.cancel),
							.notPrompt = what.notPrompt});
}
