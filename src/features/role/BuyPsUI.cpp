#include "features/role/BuyPsUI.h"
#include "core/Event.h"
#include "core/MultiLang.h"
#include "core/WallClock.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Theatre.h"
#include "engine/Touch.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "ui/Dialog.h"
#include "ui/Formats.h"
#include "ui/UIMgr.h"

namespace {
constexpr double ANIMATION = 0.2;
constexpr float MARGIN = 400, SHIFT = MARGIN / 4;
}

Vec2 checkPanelPlace(Vec2 beside, Size window)
{
	const float x =
		std::clamp(beside.x, std::min(MARGIN, window.width / 2), std::max(window.width - MARGIN, window.width / 2));
	const float y = std::clamp(beside.y, 0.0f, window.height);
	return {x, y > window.height / 2 ? y - SHIFT : y + SHIFT};
}

// False while the previous panel is still closing.
bool BuyPsUI::mayShow()
{
	const BuyPsUI *screen = getInstance();
	if(screen && screen->shrinking)
		return false;
	const auto open = the<UIMgr>().getShowingDlgs();
	return std::none_of(open.begin(), open.end(), [](Dialog *dialog) {
		return !dialog->isShow() && dialog->getRes() == std::string_view(getDialogInfo(NAME).layout);
	});
}

void BuyPsUI::showDlg(const std::string &title)
{
	if(mayShow())
		Screen::showDlg(title);
}

void BuyPsUI::showDlg(Vec2 besidePoint)
{
	if(mayShow())
		Screen::showDlg(besidePoint);
}

void BuyPsUI::closeDlgWithAnimate()
{
	BuyPsUI *screen = getBuiltInstance();
	if(!screen)
		return;
	screen->shrinking = true;
	Node &panel = screen->node("nodeCheck");
	panel.stopActions();
	panel.run(sequence(ease(Ease::backIn, scaleTo(ANIMATION, 0.01f)), call([screen] { screen->hideDlg(); })));
}

void BuyPsUI::checkWhileHeld(PushButton &display)
{
	display.onTouchStage = [&display](PushButton::TouchStage what) {
		if(what == PushButton::TouchStage::down)
			showDlg(display.localToWorld({}));
		else
			closeDlgWithAnimate();
	};
}

std::vector<int> BuyPsUI::onPullData()
{
	the<RoleController>().request_buy_ps_remain_times();
	if(!check)
		return replyCommands<SCMD13041>();
	overrideAnimation(DialogInfo::Show::none); // the panel opens at once, and is filled when the reply arrives
	return {};
}

void BuyPsUI::initUI()
{
	onButton("onBuyPs", [] { the<RoleController>().buy_ps(); });
	node("nodeBuy").setVisible(!check);
	node("nodeCheck").setVisible(check.has_value());
	if(!title.empty())
		node<Label>("labelTitle").setText(title);
	if(check)
		initCheck();
}

std::string BuyPsUI::extraPs() const
{
	const auto &role = the<RoleController>();
	const int extra = role.get_vip_extra_add_ps();
	return extra > 0 ? text("buy_ps.vip_extra_add_ps", role.get_vip(), extra) : std::string();
}

void BuyPsUI::refresh()
{
	const auto &role = the<RoleController>();
	node<Label>("ttfRemainTimes").setText(std::to_string(role.get_buy_ps_remain_times()));
	node<Label>("ttfGold").setText(std::to_string(role.get_buy_ps_gold()));
	node<Label>("labelVipExtraAddPs").setText(extraPs());
}

void BuyPsUI::initCheck()
{
	Node &panel = node("nodeCheck");
	updateNodeCheck({});
	panel.setScale(0.01f);
	panel.run(ease(Ease::backOut, scaleTo(ANIMATION, 1)));
	panel.addTouchListener(
		{.began = [](const Touch &) { return true; }, .ended = [this](const Touch &) { hideDlg(); }});
	keepSubscription(
		the<Event>().Register(FINISH_PULL_PS_DATA, [this](const SCMD13041 &data) { updateNodeCheck(data); }));
}

void BuyPsUI::resizeStage()
{
	Screen::resizeStage();
	if(!check)
		return;
	Node &panel = node("nodeCheck");
	panel.setPosition(panel.parent()->worldToLocal(checkPanelPlace(*check, the<Theatre>().visibleSize())));
}

void BuyPsUI::updateNodeCheck(const SCMD13041 &data)
{
	const auto &role = the<RoleController>();
	interval = data.recover_interval;
	next = data.next_recovery_left_time;
	all = data.recover_all_left_time;
	recovering = all > 0 && role.get_ps() < role.get_ps_lim();
	node<Label>("labelPurchasedTime")
		.setText(fill("%d/%d", {data.bought_times, data.bought_times + data.remain_times}));
	node<Label>("labelRecoverTimeInterval").setText(numberToText(interval / 60.0) + text("common.minute"));
	node<Label>("labelVipExtraAddPs2").setText(extraPs());
	showTimes();
	clock = the<Timers>().every(1, [this](double) { updateTime(); });
}

void BuyPsUI::updateTime()
{
	const auto &role = the<RoleController>();
	if(recovering && --next < 0)
		next = role.get_ps() >= role.get_ps_lim() ? 0 : interval - 1; // the recovery of the next point begins
	if(recovering)
		all = std::max(0, all - 1);
	showTimes();
}

void BuyPsUI::showTimes()
{
	char now[32];
	const std::tm time = the<WallClock>().localTime();
	std::strftime(now, sizeof now, "%X", &time);
	node<Label>("labelCurTime").setText(now);
	node<Label>("labelNextRecoverTime").setText(format_time1(recovering ? next : 0));
	node<Label>("labelAllRecoverTime").setText(format_time(recovering ? all : 0));
}
