#include "ui/Screen.h"
#include "core/Log.h"
#include "core/SoundManager.h"
#include "engine/Theatre.h"
#include "scene/Game.h"
#include "ui/Dialog.h"
#include "ui/NodeTools.h"
#include "ui/Redraw.h"
#include "ui/ScreenLock.h"
#include "ui/UIMgr.h"
#include <utility>

namespace {
constexpr double PULL_LOCK = 5; // longest time, in seconds, for which waiting for replies locks the screen

void setTownVisible(bool visible)
{
	if(Node *layer = the<Game>().getGameLayer())
		layer->setVisible(visible);
}
}

DialogUI::~DialogUI() = default;

void DialogUI::on(const std::string &handlerName, std::function<void(int)> callback)
{
	layout().setHandler(handlerName, [callback = std::move(callback)](int tag, Node &) { callback(tag); });
}

void DialogUI::on(const std::string &handlerName, std::function<void()> callback)
{
	on(handlerName, [callback = std::move(callback)](int) { callback(); });
}

void DialogUI::onButton(const std::string &handlerName, std::function<void()> callback)
{
	on(handlerName, [callback = std::move(callback)] {
		the<SoundManager>().playButtonClickEffect();
		callback();
	});
}

Layout &DialogUI::layout() const
{
	if(!form)
		throw std::logic_error("a screen's layout was used before it was built");
	return *form;
}

void DialogUI::show()
{
	if(isBuilt())
		return;
	requestData(awaitedReplies);
	if(awaitedReplies.empty())
		buildAndShow();
	else
		Layout::preloadPictures(info.layout);
}

void DialogUI::requestData(std::vector<Wait> &replies)
{
	replies.clear();
	for(int command : onPullData()) {
		cclog("%s waits for message %d", info.name, command);
		replies.push_back({command});
		refreshingReplies.insert(command);
	}
	replyDeadline = the<Theatre>().engineTime() + PULL_LOCK;
	if(!replies.empty())
		the<ScreenLock>().showLoadingEffect(PULL_LOCK);
}

bool DialogUI::areRepliesOverdue() const
{
	return isWaitingForReplies() && the<Theatre>().engineTime() >= replyDeadline;
}

void DialogUI::finishPullData(int command)
{
	const auto finish = [&](std::vector<Wait> &list) {
		if(list.empty())
			return false;
		for(auto &it : list)
			it.received = it.received || it.command == command;
		if(!std::all_of(list.begin(), list.end(), [](auto &it) { return it.received; }))
			return false;
		list.clear();
		return true;
	};
	const bool again = finish(repeatedRequests);
	if(finish(awaitedReplies))
		return buildAndShow();
	if(again && isBuilt())
		the<ScreenLock>().unlockScreen();
	if(isBuilt() && refreshingReplies.contains(command))
		redraw(*dlg, [this] { refresh(); });
}

void DialogUI::onRequestRefused(int command)
{
	const auto awaited = [&](const std::vector<Wait> &list) {
		return std::any_of(list.begin(), list.end(), [&](auto &it) { return it.command == command; });
	};
	if(!awaited(awaitedReplies) && !awaited(repeatedRequests))
		return;
	repeatedRequests.clear();
	the<ScreenLock>().unlockScreen();
	if(!isBuilt())
		the<Screens>().removeScreen(*this);
}

void DialogUI::buildAndShow()
{
	const auto self = shared_from_this();
	const auto dialog = std::make_shared<Dialog>(info);
	if(dialog->layout()->loadFailed()) { // the screen can't show anything
		ccerr("the layout %s of %s is missing", info.layout, info.name);
		the<Screens>().removeScreen(*this);
		return the<ScreenLock>().unlockScreen();
	}
	dlg = dialog.get();
	form = dlg->layout();
	repeatedRequests.clear();
	dialog->owner = self;
	dialog->autolayout = [dialog = dlg] { dialog->setPosition(0, 0); };
	initUI();
	if(!hasEnded)
		refresh();
	if(hasEnded) { // initUI or refresh has closed the screen, because there is nothing to show
		dlg = nullptr;
		return the<ScreenLock>().unlockScreen();
	}
	swallowTouches(*dialog);
	dialog->show([this] {
		// Hide the town after the animation, because it is visible around the screen while the screen grows.
		if(hidesTown)
			setTownVisible(false);
		finishAnimation();
	});
	resizeStage();
	the<ScreenLock>().unlockScreen();
}

void DialogUI::resizeStage()
{
	scaleBlocksToScreen(*layout().root());
}

void DialogUI::hideDlg(bool keepTextures)
{
	if(dlg && !dlg->isShow() &&
	   !std::exchange(hasEnded, true)) // closed by initUI or refresh, before the dialog is shown
		return the<Screens>().removeScreen(*this);
	if(dlg)
		return dlg->hide(keepTextures);
	if(!isWaitingForReplies())
		return;
	awaitedReplies.clear(); // otherwise the reply would open the screen
	the<ScreenLock>().unlockScreen();
	the<Screens>().removeScreen(*this);
}

void DialogUI::bringToFront()
{
	if(dlg)
		the<UIMgr>().bringToFront(*dlg);
}

bool DialogUI::isCovered() const
{
	const auto open = the<UIMgr>().getShowingDlgs();
	const auto over = std::find(open.rbegin(), open.rend(), dlg);
	return over != open.rend() && std::any_of(open.rbegin(), over, [](auto *it) { return it->isShow(); });
}

void DialogUI::cleanup(bool keepTextures)
{
	cclog("cleanup %s", info.name);
	the<Screens>().removeScreen(*this);
	subscriptions.clear();
	if(hidesTown)
		setTownVisible(true);
	destroy(keepTextures);
	hasEnded = true;
}
