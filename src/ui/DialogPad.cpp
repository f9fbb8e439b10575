#include "ui/DialogPad.h"
#include "engine/Theatre.h"
#include "ui/AlertManager.h"
#include "ui/Dialog.h"
#include "ui/TipsManager.h"
#include "ui/UIMgr.h"

namespace {
constexpr double CALM = 0.3; // whoever still fights doesn't answer by accident
}

void DialogPad::standsOver(Node &it)
{
	panel = it.weak_from_this();
}

Node *DialogPad::inFront() const
{
	for(Node *it : the<Theatre>().stage()->children())
		if(dynamic_cast<Alert *>(it))
			return it;
	if(const auto it = panel.lock(); it && it->running() && PadFocus::findsAnything(*it))
		return it.get();
	const auto open = the<UIMgr>().getShowingDlgs();
	return open.empty() || !open.back()->isShow() ? nullptr : open.back();
}

void DialogPad::update(double dt, const std::set<std::string> &pressed)
{
	Node *now = inFront();
	if(now != front.lock().get()) {
		focus.leave();
		front = now ? now->weak_from_this() : std::weak_ptr<Node>();
		rested = 0;
	}
	if(!now)
		return;
	if(rested < CALM) {
		rested = pressed.empty() ? rested + dt : 0;
		return;
	}
	if(now == the<TipsManager>().standing() && pressed.contains("buttonB"))
		return the<TipsManager>().hideTips(); // as a touch beside it would
	focus.update(*now, pressed);
}
