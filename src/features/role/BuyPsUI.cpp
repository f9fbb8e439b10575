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
constexpr double ANIMATION_SECONDS = 0.2;
}

Vec2 getRecoveryPanelPosition(Vec2 anchor, Size windowSize)
{
	constexpr float MARGIN = 400, SHIFT = 100;
	const Vec2 middle{windowSize.width / 2, windowSize.height / 2};
	const float minX = std::min(MARGIN, middle.x), maxX = std::max(windowSize.width - MARGIN, middle.x);
	const float x = std::clamp(anchor.x, minX, maxX);
	const float y = std::clamp(anchor.y, 0.0f, windowSize.height);
	const bool isInUpperHalf = y > middle.y;
	return {x, isInUpperHalf ? y - SHIFT : y + SHIFT};
}

// False while the previous panel is still closing.
bool BuyPsUI::canOpen()
{
	const BuyPsUI *screen = getInstance();
	if(screen && screen->isClosing)
		return false;
	const auto dialogs = the<UIMgr>().getShowingDlgs();
	return std::ranges::none_of(dialogs, [](Dialog *dialog) {
		const bool isClosing = !dialog->isShow();
		return isClosing && dialog->getRes() == std::string_view(getDialogInfo(NAME).layout);
	});
}

void BuyPsUI::showDlg(const std::string &title)
{
	if(canOpen())
		Screen::showDlg(title);
}

void BuyPsUI::showDlg(Vec2 besidePoint)
{
	if(canOpen())
		Screen::showDlg(besidePoint);
}

void BuyPsUI::closeDlgWithAnimate()
{
	BuyPsUI *screen = getBuiltInstance();
	if(!screen)
		return;
	screen->isClosing = true;
	Node &panel = screen->node("nodeCheck");
	panel.stopActions();
	panel.run(sequence(ease(Ease::backIn, scaleTo(ANIMATION_SECONDS, 0.01f)), call([screen] { screen->hideDlg(); })));
}

void BuyPsUI::showStaminaRecoveryWhileHeld(PushButton &button)
{
	button.onTouchStage = [&button](PushButton::TouchStage stage) {
		if(stage == PushButton::TouchStage::down)
			showDlg(button.localToWorld({}));
		else
			closeDlgWithAnimate();
	};
}

std::vector<int> BuyPsUI::onPullData()
{
	the<RoleController>().request_buy_ps_remain_times();
	if(!isRecoveryPanel())
		return replyCommandNumbers<StaminaTerms>();
	overrideAnimation(DialogInfo::Show::none); // the panel opens at once, and is filled when the reply arrives
	return {};
}

void BuyPsUI::initUI()
{
	onButton("onBuyPs", [] { the<RoleController>().buy_ps(); });
	node("nodeBuy").setVisible(!isRecoveryPanel());
	node("nodeCheck").setVisible(isRecoveryPanel());
	if(!title.empty())
		node<Label>("labelTitle").setText(title);
	if(isRecoveryPanel())
		initRecoveryPanel();
}

std::string BuyPsUI::getVipBonusText() const
{
	const auto &role = the<RoleController>();
	const int extraStamina = role.get_vip_extra_add_ps();
	return extraStamina > 0 ? text("buy_ps.vip_extra_add_ps", role.get_vip(), extraStamina) : std::string();
}

void BuyPsUI::refresh()
{
	const auto &role = the<RoleController>();
	node<Label>("ttfRemainTimes").setText(std::to_string(role.get_buy_ps_remain_times()));
	node<Label>("ttfGold").setText(std::to_string(role.get_buy_ps_gold()));
	node<Label>("labelVipExtraAddPs").setText(getVipBonusText());
}

void BuyPsUI::initRecoveryPanel()
{
	Node &panel = node("nodeCheck");
	updateNodeCheck({});
	panel.setScale(0.01f);
	panel.run(ease(Ease::backOut, scaleTo(ANIMATION_SECONDS, 1)));
	panel.addTouchListener(
		{.began = [](const Touch &) { return true; }, .ended = [this](const Touch &) { hideDlg(); }});
	keepSubscription(
		the<Event>().Register(FINISH_PULL_PS_DATA, [this](const StaminaTerms &data) { updateNodeCheck(data); }));
}

void BuyPsUI::resizeStage()
{
	Screen::resizeStage();
	if(!isRecoveryPanel())
		return;
	Node &panel = node("nodeCheck");
	const Vec2 position = getRecoveryPanelPosition(*panelAnchor, the<Theatre>().visibleSize());
	panel.setPosition(panel.parent()->worldToLocal(position));
}

void BuyPsUI::updateNodeCheck(const StaminaTerms &data)
{
	const auto &role = the<RoleController>();
	timePerPoint = data.recover_interval;
	timeToNextPoint = data.next_recovery_left_time;
	timeToLastPoint = data.recover_all_left_time;
	isRecovering = timeToLastPoint > 0 && role.get_ps() < role.get_ps_lim();

	const int purchasesPerDay = data.bought_times + data.remain_times;
	node<Label>("labelPurchasedTime").setText(fillPlaceholders("%d/%d", {data.bought_times, purchasesPerDay}));
	node<Label>("labelRecoverTimeInterval").setText(numberToText(timePerPoint / 60.0) + text("common.minute"));
	node<Label>("labelVipExtraAddPs2").setText(getVipBonusText());
	showRecoveryTimes();

	clock = the<Timers>().every(1, [this](double) { updateTime(); });
}

void BuyPsUI::updateTime()
{
	if(isRecovering) {
		timeToNextPoint--;
		if(timeToNextPoint < 0) { // the recovery of the next point begins
			const auto &role = the<RoleController>();
			const bool isFull = role.get_ps() >= role.get_ps_lim();
			timeToNextPoint = isFull ? 0 : timePerPoint - 1;
		}
		timeToLastPoint = std::max(0, timeToLastPoint - 1);
	}
	showRecoveryTimes();
}

void BuyPsUI::showRecoveryTimes()
{
	char currentTime[32];
	const std::tm time = the<WallClock>().localTime();
	std::strftime(currentTime, sizeof currentTime, "%X", &time);
	node<Label>("labelCurTime").setText(currentTime);
	node<Label>("labelNextRecoverTime").setText(format_time1(isRecovering ? timeToNextPoint : 0));
	node<Label>("labelAllRecoverTime").setText(format_time(isRecovering ? timeToLastPoint : 0));
}
