/*
 * Takes a screen from its data requests to its end. show sends the requests and locks the input if
 * it must wait; finishPullData ticks off the replies and builds the dialog with the last one, and
 * later replies refresh it. dlg, hasEnded and awaitedReplies tell whether the screen is waiting,
 * built or over, and the methods choose their path by them. removeScreen may drop the last
 * reference to the object that calls it.
 */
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
#include "ui/UnwantedTaps.h"
#include <utility>

namespace {
constexpr double MAX_REPLY_SECONDS = 5; // how long waiting for replies may lock the screen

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
	// on, node and find need the layout, so initUI is the first hook that can call them; in the
	// constructor they throw.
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
	replyDeadline = the<Theatre>().engineTime() + MAX_REPLY_SECONDS;
	if(!replies.empty())
		the<ScreenLock>().showLoadingEffect(MAX_REPLY_SECONDS);
}

bool DialogUI::areRepliesOverdue() const
{
	return isWaitingForReplies() && the<Theatre>().engineTime() >= replyDeadline;
}

void DialogUI::finishPullData(int command)
{
	// Returns true if this was the last missing reply.
	const auto receiveReply = [&](std::vector<Wait> &replies) {
		// all_of is true for an empty list, so without this check any message would count as the
		// last reply. A list waiting for 7 and 9 gives false for 9, true for 7, and false for
		// another 7.
		if(replies.empty())
			return false;
		for(auto &reply : replies)
			if(reply.command == command)
				reply.received = true;
		if(!std::all_of(replies.begin(), replies.end(), [](auto &reply) { return reply.received; }))
			return false;
		replies.clear();
		return true;
	};

	const bool hasRepeatedReplies = receiveReply(repeatedRequests);
	if(receiveReply(awaitedReplies))
		return buildAndShow();
	if(hasRepeatedReplies && isBuilt())
		the<ScreenLock>().unlockScreen();
	if(isBuilt() && refreshingReplies.contains(command))
		redraw(*dlg, [this] { refresh(); });
}

void DialogUI::onRequestRefused(int command)
{
	const auto isAwaited = [&](const std::vector<Wait> &replies) {
		return std::any_of(replies.begin(), replies.end(), [&](auto &reply) { return reply.command == command; });
	};
	if(!isAwaited(awaitedReplies) && !isAwaited(repeatedRequests))
		return;
	repeatedRequests.clear();
	the<ScreenLock>().unlockScreen();
	// A built screen stays open with the contents it has; one that isn't built can't be completed
	// without this data.
	if(!isBuilt())
		the<Screens>().removeScreen(*this);
}

void DialogUI::buildAndShow()
{
	// Keeps this object alive until the end, because removeScreen, called here or by a hideDlg in
	// initUI, can release the last other reference.
	const auto self = shared_from_this();
	const auto dialog = std::make_shared<Dialog>(info);
	if(dialog->layout()->loadFailed()) { // the screen can't show anything
		ccerr("the layout %s of %s is missing", info.layout, info.name);
		the<Screens>().removeScreen(*this);
		return the<ScreenLock>().unlockScreen();
	}

	// Set before initUI, which needs the layout for on and node, and in which hideDlg needs dlg to
	// notice the early closing.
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

	blockTouchesBehind(*dialog);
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
	// initUI or refresh may close the screen before its dialog is shown.
	const bool closesBeforeShown = dlg && !dlg->isShow() && !hasEnded;
	// Ends the screen without an animation; buildAndShow, which is still running, then sees
	// hasEnded, drops the dialog and unlocks.
	if(closesBeforeShown) {
		hasEnded = true;
		return the<Screens>().removeScreen(*this);
	}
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
	// The end of the list counts as the top. For A, mine, B the reverse search stops at mine and
	// leaves only B to check; if mine is last, nothing is left and the result is false.
	const auto openDialogs = the<UIMgr>().getShowingDlgs();
	const auto mine = std::find(openDialogs.rbegin(), openDialogs.rend(), dlg);
	if(mine == openDialogs.rend())
		return false;
	return std::any_of(openDialogs.rbegin(), mine, [](auto *dialog) { return dialog->isShow(); });
}

void DialogUI::cleanup(bool keepTextures)
{
	cclog("cleanup %s", info.name);
	// Comes first, so that a showDlg called from destroy opens a new instance instead of finding
	// this one.
	the<Screens>().removeScreen(*this);
	subscriptions.clear();
	if(hidesTown)
		setTownVisible(true);
	destroy(keepTextures);
	hasEnded = true;
}
