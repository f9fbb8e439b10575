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

void drawTown(bool to)
{
	if(Node *layer = the<Game>().getGameLayer())
		layer->setVisible(to);
}
}

DialogUI::~DialogUI() = default;

void DialogUI::on(const std::string &handler, std::function<void(int)> call)
{
	layout().setHandler(handler, [call = std::move(call)](int tag, Node &) { call(tag); });
}

void DialogUI::on(const std::string &handler, std::function<void()> call)
{
	on(handler, [call = std::move(call)](int) { call(); });
}

void DialogUI::onButton(const std::string &handler, std::function<void()> call)
{
	on(handler, [call = std::move(call)] {
		the<SoundManager>().playButtonClickEffect();
		call();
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
	if(built())
		return;
	pull(waiting);
	if(waiting.empty())
		showReal();
	else
		Layout::preloadPictures(info.layout);
}

void DialogUI::pull(std::vector<Wait> &replies)
{
	replies.clear();
	for(int command : onPullData()) {
		cclog("%s waits for message %d", info.name, command);
		replies.push_back({command});
		pulled.insert(command);
	}
	patience = the<Theatre>().time() + PULL_LOCK;
	if(!replies.empty())
		the<ScreenLock>().showLoadingEffect(PULL_LOCK);
}

bool DialogUI::late() const
{
	return pulling() && the<Theatre>().time() >= patience;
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
	const bool again = finish(askedAgain);
	if(finish(waiting))
		return showReal();
	if(again && built())
		the<ScreenLock>().unlockScreen();
	if(built() && pulled.contains(command))
		redraw(*dlg, [this] { refresh(); });
}

void DialogUI::refusePullData(int command)
{
	const auto awaited = [&](const std::vector<Wait> &list) {
		return std::any_of(list.begin(), list.end(), [&](auto &it) { return it.command == command; });
	};
	if(!awaited(waiting) && !awaited(askedAgain))
		return;
	askedAgain.clear();
	the<ScreenLock>().unlockScreen();
	if(!built())
		the<Screens>().end(*this);
}

void DialogUI::showReal()
{
	const auto self = shared_from_this();
	const auto dialog = std::make_shared<Dialog>(info);
	if(dialog->layout()->loadFailed()) { // the screen can't show anything
		ccerr("the layout %s of %s is missing", info.layout, info.name);
		the<Screens>().end(*this);
		return the<ScreenLock>().unlockScreen();
	}
	dlg = dialog.get();
	form = dlg->layout();
	askedAgain.clear();
	dialog->owner = self;
	dialog->autolayout = [dialog = dlg] { dialog->setPosition(0, 0); };
	initUI();
	if(!over)
		refresh();
	if(over) { // initUI or refresh has closed the screen, because there is nothing to show
		dlg = nullptr;
		return the<ScreenLock>().unlockScreen();
	}
	swallowTouches(*dialog);
	dialog->show([this] {
		// Only now, because the town is visible around the screen while it grows.
		if(hidesTown)
			drawTown(false);
		finishAnimation();
	});
	resizeStage();
	the<ScreenLock>().unlockScreen();
}

void DialogUI::resizeStage()
{
	scaleBlocks(*layout().root());
}

void DialogUI::hideDlg(bool keepTextures)
{
	if(dlg && !dlg->isShow() && !std::exchange(over, true)) // closed by initUI or refresh, before the dialog is shown
		return the<Screens>().end(*this);
	if(dlg)
		return dlg->hide(keepTextures);
	if(!pulling())
		return;
	waiting.clear(); // otherwise the reply would open the screen
	the<ScreenLock>().unlockScreen();
	the<Screens>().end(*this);
}

void DialogUI::comeForward()
{
	if(dlg)
		the<UIMgr>().bringForward(*dlg);
}

bool DialogUI::covered() const
{
	const auto open = the<UIMgr>().getShowingDlgs();
	const auto over = std::find(open.rbegin(), open.rend(), dlg);
	return over != open.rend() && std::any_of(open.rbegin(), over, [](auto *it) { return it->isShow(); });
}

void DialogUI::cleanup(bool keepTextures)
{
	cclog("cleanup %s", info.name);
	the<Screens>().end(*this);
	subscriptions.clear();
	if(hidesTown)
		drawTown(true);
	destroy(keepTextures);
	over = true;
}
