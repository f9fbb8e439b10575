/*
 * Keeps the open and waiting screens and decides whether a call for one opens a new instance or
 * reuses the old. showDlg first asks showAgainIfOpen and, if that returns false, calls openScreen;
 * screens registered by their class reach the same path through show. Messages handled by
 * GameSocket go to the current and older instances, and then to the source finder.
 */
#include "ui/Screens.h"
#include "core/FunctionMonitor.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "net/GameSocket.h"
#include "scene/SceneEntry.h"
#include "ui/FloatingMsg.h"
#include "ui/Screen.h"
#include "ui/ScreenLock.h"
#include "ui/SourceFinder.h"

Screens::Screens()
{
	the<GameSocket>().onMessageHandled = [this](int command) { finishPullCmd(command); };
}

Screens::~Screens() = default;

void Screens::registerScreen(const std::string &name, std::function<void(const ScreenArg &)> show)
{
	registered[getDialogInfo(name).name] = std::move(show);
}

void Screens::show(const std::string &name, const ScreenArg &arg)
{
	if(!showIfRegistered(name, arg))
		showFailMsg(text("common.function_not_open"));
}

bool Screens::showIfRegistered(const std::string &name, const ScreenArg &arg)
{
	const Monitored here("Screens::show");
	const auto entry = registered.find(getDialogInfo(name).name);
	if(entry == registered.end())
		return false;
	const auto &[screenName, showScreen] = *entry;
	if(DialogUI *screen = findScreen(screenName)) // the screen may be open, but covered by others
		screen->bringToFront();
	showScreen(arg);
	return true;
}

bool Screens::openScreen(const std::string &name, std::shared_ptr<DialogUI> screen)
{
	// Replaces the whole info after the constructor has run, so overrideAnimation has an effect
	// from show on, for instance in onPullData, but not in the constructor.
	screen->info = getDialogInfo(name);
	if(the<SceneEntry>().isInFight() && !(screen->info.flags & DialogInfo::IN_FIGHTS)) {
		cclog("%s isn't shown because the player is in a fight", name);
		return false;
	}

	auto &currentInstance = currentScreens[name];
	if(currentInstance && currentInstance->isBuilt()) // keep an instance that is already visible
		olderInstances.push_back(std::move(currentInstance));
	// Stored before show, which may build the screen at once and close it again through
	// removeScreen. That erases the entry, so currentInstance must not be used afterwards.
	currentInstance = screen;
	screen->show();
	return true;
}

bool Screens::showAgainIfOpen(const std::string &name, bool hasArguments)
{
	DialogUI *screen = findScreen(name);
	if(!screen)
		return false;

	using Again = DialogInfo::Again;
	const Again again = screen->info.again;
	if(again == Again::anew)
		return false;
	if(screen->areRepliesOverdue()) { // the replies to the earlier request are lost, so send it again
		removeScreen(*screen);
		return false;
	}
	if(hasArguments && screen->isCovered()) { // a link in the covering screen may have asked for other contents
		constexpr bool KEEP_TEXTURES = true;
		screen->hideDlg(KEEP_TEXTURES);
		return false;
	}

	screen->bringToFront();
	if(again == Again::asks)
		screen->requestData(screen->repeatedRequests);
	if(again == Again::locks)
		the<ScreenLock>().showLoadingEffect(0); // locks the screen for one frame only, since no reply is expected
	return true;
}

DialogUI *Screens::findScreen(const std::string &name) const
{
	const auto it = currentScreens.find(name);
	return it == currentScreens.end() ? nullptr : it->second.get();
}

bool Screens::isInterruptionBlocked() const
{
	// An overdue screen no longer blocks, or a lost reply would hold up interruptions for as long
	// as the screen is kept here.
	const auto blocks = [](auto &screen) { return !screen->areRepliesOverdue() && screen->blocksInterruptions(); };
	return std::ranges::any_of(allScreens(), blocks);
}

void Screens::removeScreen(const DialogUI &screen)
{
	// Compares the object, not the name, since several instances can share a name and only this
	// one is ending.
	std::erase_if(currentScreens, [&](auto &entry) { return entry.second.get() == &screen; });
	std::erase_if(olderInstances, [&](auto &it) { return it.get() == &screen; });
}

void Screens::closeScreensWaitingForReplies()
{
	for(auto &screen : allScreens())
		if(screen->isWaitingForReplies())
			screen->hideDlg();
}

std::vector<std::shared_ptr<DialogUI>> Screens::allScreens() const
{
	// Copies the shared pointers, so that callers can loop while a screen's callback opens or
	// removes screens, and no screen is destroyed during its call. A screen opened during the loop
	// doesn't get that message.
	auto list = olderInstances;
	for(auto &[name, screen] : currentScreens)
		list.push_back(screen);
	return list;
}

void Screens::finishPullCmd(int command)
{
	for(auto &screen : allScreens())
		screen->finishPullData(command);
	the<SourceFinder>().finishPullCmd(command);
}

void Screens::onRequestRefused(int command)
{
	for(auto &screen : allScreens())
		screen->onRequestRefused(command);
}
