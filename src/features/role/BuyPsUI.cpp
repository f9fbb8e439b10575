/*
 * Runs two forms of one screen from one layout: a dialog that sells stamina, and a panel that
 * unfolds beside a held button and folds up on release. The constructor decides the form, since
 * only the panel has an anchor. Both request the same terms from the server, but the dialog names
 * their reply as one to wait for, while the panel opens at once and fills itself later. canOpen()
 * guards both ways in, so that a new screen doesn't meet one still closing.
 */
#include "features/role/BuyPsUI.h"
#include "core/Event.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Theatre.h"
#include "engine/Touch.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "net/messages/pt_13.h"
#include "ui/Dialog.h"
#include "ui/UIMgr.h"

namespace {
constexpr double ANIMATION_SECONDS = 0.2;
constexpr float FOLDED_SCALE = 0.01f;
}

// In a window of 1280 by 720, the anchor (100, 600) gives x = 400, the left margin, and y = 500,
// as 600 lies in the upper half. In a window narrower than 800 the margins would cross, so min and
// max make both bounds the middle, which keeps them in order for clamp.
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
	// isClosing covers the folding animation; the search below covers a dialog that is no longer
	// shown but is still in the manager's list.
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
	// Set before the animation starts, so that canOpen() refuses a new panel until hideDlg() has
	// run.
	screen->isClosing = true;
	Node &panel = screen->node("nodeCheck");
	// A quick release can come while the panel is still unfolding, and both animations would then
	// set its scale.
	panel.stopActions();
	panel.run(
		sequence(ease(Ease::backIn, scaleTo(ANIMATION_SECONDS, FOLDED_SCALE)), call([screen] { screen->hideDlg(); })));
}

void BuyPsUI::showStaminaRecoveryWhileHeld(PushButton &button, PressSound sound)
{
	button.onTouchStage = [&button, sound](PushButton::TouchStage stage) {
		// Each stage other than down closes the panel, so it doesn't stay open however the press
		// ends.
		if(stage != PushButton::TouchStage::down)
			return closeDlgWithAnimate();
		if(sound == PressSound::click)
			the<SoundManager>().playButtonClickEffect();
		showDlg(button.localToWorld({}));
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

void BuyPsUI::initRecoveryPanel()
{
	refreshOnReplies<StaminaTerms>();
	// Default terms fill the panel until FINISH_PULL_PS_DATA brings the real ones.
	recovery.updateNodeCheck({}); // until the server has replied
	keepSubscription(the<Event>().Register(FINISH_PULL_PS_DATA,
										   [this](const StaminaTerms &terms) { recovery.updateNodeCheck(terms); }));

	Node &panel = node("nodeCheck");
	panel.setScale(FOLDED_SCALE);
	panel.run(ease(Ease::backOut, scaleTo(ANIMATION_SECONDS, 1)));
	// The panel accepts the touch in order to get its end, and then hides without folding.
	panel.addTouchListener(
		{.began = [](const Touch &) { return true; }, .ended = [this](const Touch &) { hideDlg(); }});
}

void BuyPsUI::refresh()
{
	const auto &role = the<RoleController>();
	node<Label>("ttfRemainTimes").setText(std::to_string(role.get_buy_ps_remain_times()));
	node<Label>("ttfGold").setText(std::to_string(role.get_buy_ps_gold()));

	const int extraStamina = role.get_vip_extra_add_ps();
	std::string vipBonus;
	// Without a bonus the text stays empty, which clears both labels.
	if(extraStamina > 0)
		vipBonus = text("buy_ps.vip_extra_add_ps", role.get_vip(), extraStamina);
	for(const char *label : {"labelVipExtraAddPs", "labelVipExtraAddPs2"})
		node<Label>(label).setText(vipBonus);
}

void BuyPsUI::resizeStage()
{
	Screen::resizeStage();
	if(!isRecoveryPanel())
		return;
	Node &panel = node("nodeCheck");
	// The position depends on the window's size, so it is worked out here and not once in
	// initUI(). The anchor is in world coordinates and has to be converted to those of the panel's
	// parent.
	const Vec2 position = getRecoveryPanelPosition(*panelAnchor, the<Theatre>().visibleSize());
	panel.setPosition(panel.parent()->worldToLocal(position));
}
