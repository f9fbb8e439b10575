/*
 * Shows the experience barriers as a paged row of posts and enters the selected one. A click on a
 * post, by the player or by initUI(), goes through select(), which stores the row for challenge()
 * and shows its possible rewards. Attempts are counted for the whole dungeon and not per barrier,
 * so they appear once on the screen and come from PlayingMethodController, while the open state of
 * each post comes from Campaign.
 */
#include "features/dungeon/ExpDungeonUI.h"
#include "config/tables/BarrierCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/dungeon/DungeonWidgets.h"
#include "features/main/PlayingMethodController.h"
#include "features/role/BuyPsUI.h"
#include "features/role/RoleController.h"
#include "hud/NoticeEvents.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/PageList.h"

namespace {
int getRemainingAttempts()
{
	// One counter serves all posts; the remain_times of a single barrier plays no part here.
	return the<PlayingMethodController>().getTimesLeft(FunctionIDS::ExpDungeon);
}
}

void ExpDungeonUI::initUI()
{
	onButton("menuItemEnterDungeon", [this] { challenge(); });
	onButton("onBuyPs", [] { BuyPsUI::showDlg(); });
	on("menuItemPrev", [this] { turnPage(*posts, -1); });
	on("menuItemNext", [this] { turnPage(*posts, 1); });
	BuyPsUI::showStaminaRecoveryWhileHeld(node<PushButton>("btnPs"), BuyPsUI::PressSound::click);

	constexpr int POSTS_PER_PAGE = 4;
	posts = &List<const BarrierRow *>::createIn(node("listViewBG"), {.repeat_x = POSTS_PER_PAGE, .align_page = true});
	autoDisablePageButtons(*posts, node<MenuItem>("btnPrev"), node<MenuItem>("btnNext"));
	// Both handlers must be in place before set_data() and click_item() below, which rely on them
	// for the cells and the first selection.
	posts->renderItemHandler = [this](ListItem &cell, const BarrierRow *row) { renderBarrier(cell, *row); };
	posts->clickItemHandler = [this](const BarrierRow *row, ListTap tap) { select(*row, tap.byCode); };

	const auto barriers = getBarriersByType(DungeonType::eExp);
	posts->set_data(barriers);
	const int position = findPositionToSelect(barriers, target);
	// Rounds up to the page that holds the position: 4 gives page 1, and 6 gives (6 + 3) / 4 = 2.
	posts->set_page((position + POSTS_PER_PAGE - 1) / POSTS_PER_PAGE);
	posts->click_item(position);

	showRemainingAttempts();
	showBalance(node<Label>("labelPs"), node("nodePs"), CurrencyType::ePs);
	// Updates only the number of attempts; the posts aren't drawn again.
	keepSubscription(the<Event>().Register(ON_CHECK_FUNCTION_NOTICE_UPDATE, [this] { showRemainingAttempts(); }));
}

void ExpDungeonUI::showRemainingAttempts()
{
	node<Label>("ttfRemainTimes").setText(std::to_string(getRemainingAttempts()));
}

void ExpDungeonUI::renderBarrier(ListItem &cell, const BarrierRow &row)
{
	const bool isOpen = getBarrierInfoOrDefault(row.id).enable == 1;
	Layout &form = cell.load("ui/jingyanfuben_item");
	form.node<Sprite>("sprPost").setFrame(isOpen ? "trials_post.png" : "trials_post_off.png");
	form.node<Label>("ttfName").setText(row.name);
	form.node<Label>("ttfPower").setText(std::to_string(row.power));
	form.node<Label>("ttfPS").setText(std::to_string(row.phy_strength));
	form.node<Label>("ttfEnableLv").setText(levelText(row.enable_lv));
	form.node("nodeOpen").setVisible(isOpen);
	form.node("nodeLock").setVisible(!isOpen);
	// The place for stars holds a single experience icon on each post, whatever the player's
	// evaluation is.
	form.node("nodeStars").addNew<Sprite>("jyfuben_exp.png");
	showEnemyPortrait(form.node("nodeIcon"), row);
}

void ExpDungeonUI::select(const BarrierRow &row, bool isAutomatic)
{
	// The first selection in initUI() is made by code and shouldn't sound like a tap.
	if(!isAutomatic)
		the<SoundManager>().playTabClickEffect();
	// Points to the same row as the list entry, not to a copy. It stays null until a post has been
	// clicked, which challenge() checks.
	selected = &row;
	node("nodePossibleRewards").removeChildren();
	showGoodTips(rewardsStrToRewardItems(row.possible_reward), node("nodePossibleRewards"),
				 {.gap = 10, .align = Align::start});
}

void ExpDungeonUI::challenge()
{
	if(!selected)
		return;
	if(getBarrierInfoOrDefault(selected->id).enable != 1)
		return showFailMsg(text("elitedungeon.barrier_not_enabled"));
	// Lack of attempts is reported only when the stamina suffices; otherwise enterBarrier()
	// reports the stamina. With both missing, the player therefore sees the stamina message.
	if(the<RoleController>().get_ps() >= selected->phy_strength && getRemainingAttempts() < 1)
		return showFailMsg(text("elitedungeon.no_enter_times"));
	// Passes no callback, so unlike the elite screen this one doesn't close itself here.
	enterBarrier(selected->id);
}
