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
	the<GameSocket>().handled = [this](int command) { finishPullCmd(command); };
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
	if(DialogUI *screen = current(it->first)) // it may lie below what leads to it
		screen->comeForward();
	it->second(arg);
	return true;
}

bool Screens::open(const std::string &name, std::shared_ptr<DialogUI> screen)
{
	screen->info = dialogInfo(name);
	if(the<SceneEntry>().isInFight() && !isForFights(screen->info.layout)) {
		cclog("%s is left out: the player fights", name);
		return false;
	}
	auto &mine = running[name];
	if(mine && mine->built()) // else this one comes in its place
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
	if(screen->late()) { // its reply got lost: start over with what is asked now
		end(*screen);
		return false;
	}
	if(tells && screen->covered()) { // who led there has come forward, and may mean another one now
		screen->hideDlg(true);
		return false;
	}
	screen->comeForward();
	if(again == Again::asks)
		screen->pull(screen->askedAgain);
	if(again == Again::locks)
		the<ScreenLock>().showLoadingEffect(0); // until the next frame: nothing is awaited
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
