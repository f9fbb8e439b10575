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

void Screens::enter(const std::string &name, std::function<void(const ScreenArg &)> show)
{
	shows[dialogInfo(name).name] = std::move(show);
}

void Screens::show(const std::string &name, const ScreenArg &arg)
{
	if(!showIfEntered(name, arg))
		showFailMsg(text("common.function_not_open"));
}

bool Screens::showIfEntered(const std::string &name, const ScreenArg &arg)
{
	const Monitored here("Screens::show");
	const auto it = shows.find(dialogInfo(name).name);
	if(it == shows.end())
		return false;
	if(DialogUI *screen = current(it->first)) // the screen with the link may cover this one
		screen->comeForward();
	it->second(arg);
	return true;
}

bool Screens::open(const std::string &name, std::shared_ptr<DialogUI> screen)
{
	screen->info = dialogInfo(name);
	if(the<SceneEntry>().isInFight() && !isForFights(screen->info.layout)) {
		cclog("%s isn't shown because the player is in a fight", name);
		return false;
	}
	auto &mine = running[name];
	if(mine && mine->built()) // keep an instance that is already visible
		others.push_back(std::move(mine));
	mine = screen;
	screen->show();
	return true;
}

bool Screens::showsAgain(const std::string &name, bool tells)
{
	DialogUI *screen = current(name);
	if(!screen)
		return false;
	using Again = DialogInfo::Again;
	const Again again = screen->info.again;
	if(again == Again::anew)
		return false;
	if(screen->late()) { // the replies to the earlier request are lost, so send it again
		end(*screen);
		return false;
	}
	if(tells && screen->covered()) { // the link in the covering screen may ask for other contents
		screen->hideDlg(true);
		return false;
	}
	screen->comeForward();
	if(again == Again::asks)
		screen->pull(screen->askedAgain);
	if(again == Again::locks)
		the<ScreenLock>().showLoadingEffect(0); // ends with the next frame, since no reply is expected
	return true;
}

DialogUI *Screens::current(const std::string &name) const
{
	const auto it = running.find(name);
	return it == running.end() ? nullptr : it->second.get();
}

bool Screens::holdPlayer() const
{
	return std::ranges::any_of(all(), [](auto &screen) { return !screen->late() && screen->holdsPlayer(); });
}

void Screens::end(const DialogUI &screen)
{
	std::erase_if(running, [&](auto &entry) { return entry.second.get() == &screen; });
	std::erase_if(others, [&](auto &it) { return it.get() == &screen; });
}

void Screens::closePulling()
{
	for(auto &screen : all())
		if(screen->pulling())
			screen->hideDlg();
}

std::vector<std::shared_ptr<DialogUI>> Screens::all() const
{
	auto list = others;
	for(auto &[name, screen] : running)
		list.push_back(screen);
	return list;
}

void Screens::finishPullCmd(int command)
{
	for(auto &screen : all())
		screen->finishPullData(command);
	the<SourceFinder>().finishPullCmd(command);
}

void Screens::refusePullCmd(int command)
{
	for(auto &screen : all())
		screen->refusePullData(command);
}
