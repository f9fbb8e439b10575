/*
 * Runs the screen of the demon hunt. onPullData() asks the server for the data, initUI() builds
 * three page objects that fill the four tabs, and later replies lead to refresh(). The list of
 * demons is updated separately, by ON_DEMON_INFO_UPDATE. Taps are passed on to DemonController.
 * The result of a fight comes as the argument of the screen and opens a dialog of its own.
 */
#include "features/demon/DemonUI.h"
#include "app/update/UpdateController.h"
#include "core/MultiLang.h"
#include "core/SettingManager.h"
#include "core/SoundManager.h"
#include "features/demon/DemonResultUI.h"
#include "features/task/TaskController.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/AlertManager.h"
#include "ui/Formats.h"
#include "ui/NodeTools.h"
#include "ui/ReplyEvents.h"
#include "ui/ScreenLock.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/CountDown.h"

namespace {
DemonController &hunt()
{
	return the<DemonController>();
}

bool isAutoBuyOn()
{
	return the<SettingManager>().getSettingByKey(SETTING_KEY_DEMON_AUTOBUY_HEROCARD) == 1;
}
}

void DemonUI::showDlg(const ScreenArg &arg)
{
	// A closed screen opens from the callback of the resource check, which has its own copy of
	// `arg`. In that case finishAnimation() shows the result, so the code below is just for a
	// screen that is already open.
	if(!the<Screens>().showAgainIfOpen(NAME))
		return the<UpdateController>().check_res_by_scene(DEMON_SCENE_ID, [arg] { Screen::showDlg(arg); });

	// The result of a fight may arrive late, when the player has already opened this screen again.
	if(const auto *result = arg.recordAs<DemonFightResult>())
		DemonResultUI::showDlg(*result);
}

std::vector<int> DemonUI::onPullData()
{
	hunt().query_info();
	hunt().query_contribution_reward_states();
	hunt().query_rank_rewards();
	hunt().query_rank_info();
	hunt().query_rank_yesterday();
	// The rankings aren't named here. They are among the replies that initUI() passes to
	// refreshOnReplies(), so they can update the screen later.
	return replyCommandNumbers<DemonHuntState, DemonRankRewards>();
}

void DemonUI::initUI()
{
	refreshOnReplies<HeroCardBought, HeroCardRegained, DemonRanking, DemonMeritRewards, DemonMeritRewardsClaimed,
					 DemonFighterChanged, YesterdaysDemonRanking>();
	// The pages come first, because the tabs, the buttons and the subscription below use them.
	demons = std::make_unique<DemonPage>(*this);
	merit = std::make_unique<DemonMeritPage>(*this);
	ranks = std::make_unique<DemonRankPages>(*this);
	initTabs();
	initHeroCards();
	initFight();
	initRewardButtons();

	keepSubscription(the<Event>().Register(ON_DEMON_INFO_UPDATE, [this] { demons->showDemons(); }));
	// The event reports only later changes, so the list has to be filled once here.
	demons->showDemons();
	if(arg.number)
		tabs.set_cur_tab(*arg.number, true);
}

// Doesn't call showDemons(), which would move the selection back to the first entry and could
// close the choice of cards while the player is using it.
void DemonUI::refresh()
{
	showHeroCards();
	demons->showCurrentFighter();
	merit->refresh();
	ranks->refresh();
}

void DemonUI::finishAnimation()
{
	if(const auto *result = arg.recordAs<DemonFightResult>())
		DemonResultUI::showDlg(*result);
}

void DemonUI::resizeStage()
{
	DialogUI::resizeStage();
	scaleBlocksToScreen(node("demonEntryView"));
}

// If the demon has interrupted the hero on the way to a task, the hero walks on when the player closes this screen. If
// something else takes its place, like another dialog or the presentation of a new function, the hero has to wait.
void DemonUI::destroy(bool keepTextures)
{
	const bool isReplaced = keepTextures;
	const MainRole *hero = the<Game>().getMainRole();
	// The hero may be null. If the hero isn't on a path, the other branch is taken even when the
	// screen is replaced.
	if(isReplaced && hero && hero->path.isFindingPath())
		the<TaskController>().markWalkInterrupted();
	else
		the<TaskController>().resumeInterruptedWalk();
}

// ---------------------------------------------------------------- tabs

void DemonUI::initTabs()
{
	// Buttons and views belong together by their position, so both lists need the same order,
	// which must also fit the tab numbers in onTabChanged().
	tabs = Tab({.items = nodes<MenuItem>({"btnDemonTab", "btnConRewardTab", "btnRankTab", "btnRankRewardTab"}),
				.views = nodes({"demonView", "contributionRewardView", "rankView", "rankRewardView"}),
				.clickHandler = [this](int newTab, int oldTab) {
					// A tap on the open tab is ignored, so the list there keeps its page.
					if(newTab != oldTab)
						onTabChanged(newTab);
				}});

	using enum DemonRankPages::Day;
	onButton("menuItemShowRankToday", [this] { ranks->selectDay(today); });
	onButton("menuItemShowRankYesterday", [this] { ranks->selectDay(yesterday); });
}

void DemonUI::onTabChanged(int tab)
{
	if(tab == MERIT)
		merit->turnToFirstReadyReward();
	if(tab == RANKS)
		ranks->turnRankingToStart();
	if(tab == REWARDS)
		ranks->turnRewardsToStart();
}

// ---------------------------------------------------------------- hero cards and fights

void DemonUI::initHeroCards()
{
	onButton("menuItemBuyHeroCard", [this] { askToBuyCard(); });
	onButton("menuItemAutoBuy", [this] {
		the<SettingManager>().changeSetting(SETTING_KEY_DEMON_AUTOBUY_HEROCARD, !isAutoBuyOn());
		// Read back from the settings, so the button shows what is stored.
		node<MenuItem>("btnAutoBuy").setSelected(isAutoBuyOn());
	});
	node<MenuItem>("btnAutoBuy").setSelected(isAutoBuyOn());
}

// Before a fight, the player chooses how many hero cards to spend.
void DemonUI::initFight()
{
	Node &entryView = node("demonEntryView");
	entryView.setVisible(false);
	blockTouchesWhileVisible(entryView);
	// Capturing this reference captures the node and not a local variable, so the handler can use
	// it after initFight() has returned.
	onButton("menuItemChallenge", [&entryView] { entryView.setVisible(true); });
	onButton("hideDemonEntryView", [&entryView] { entryView.setVisible(false); });
	for(const char *button : {"menuItemFightDemon_1", "menuItemFightDemon_2", "menuItemFightDemon_3"})
		on(button, [this](int cards) { requestFight(cards); });
}

void DemonUI::showHeroCards()
{
	const std::string cards =
		std::to_string(hunt().get_hero_card_num()) + "/" + std::to_string(DemonController::MAX_HERO_CARD_NUM);
	node<Label>("ttfHeroCardNum").setText(cards);
	node<Label>("ttfEntryCardNum").setText(cards);
	countDown(node<Label>("ttfHeroCardRecoverTime"), hunt().getTimeToNextCard(), format_time);
	// With all 12 cards, there is no next card to wait for. With 11 or fewer, the time is shown.
	node("ttfHeroCardRecoverTime").setVisible(hunt().get_hero_card_num() < DemonController::MAX_HERO_CARD_NUM);
}

void DemonUI::askToBuyCard()
{
	// The alert gets a pointer to a field of DemonController, not of this screen, so the value is
	// kept when the screen closes.
	showUseGoldAlert({.goldNum = DemonController::HERO_CARD_PRICE,
					  .content = text("demon.buy_hero_card_confirm"),
					  .buy = [] { hunt().buy_hero_card(); },
					  .notPrompt = &hunt().buysCardsUnasked});
}

void DemonUI::requestFight(int cardsToSpend)
{
	constexpr double REPLY_TIMEOUT = 5; // seconds
	const ObjId demon = demons->getSelectedDemon();
	// The id is 0 for the entry where a demon is called. Nothing is sent then, and the screen
	// isn't locked.
	if(!demon)
		return;

	the<SoundManager>().playButtonClickEffect();
	// Locked before the request goes out, so the player can't send another one meanwhile. The time
	// limit keeps a lost reply from blocking the screen for good.
	the<ScreenLock>().showLoadingEffect(REPLY_TIMEOUT);
	hunt().fight_demon(demon, cardsToSpend, isAutoBuyOn());
}

// ---------------------------------------------------------------- rewards

void DemonUI::initRewardButtons()
{
	onButton("menuItemGetContributionReward", [] { hunt().take_contribution_rewards(); });
	onButton("menuItemTakeFoundRewards", [this] { takeFinderReward(); });

	// If the server refuses the reward, for example because the bag is full, the player can try again.
	keepSubscription(the<Event>().Register(ON_REFUSED, [this](int command) {
		// The event comes for other commands too. updateButtons() decides by the stored demon,
		// whose reward is still unclaimed after a refusal, so the button that takeFinderReward()
		// disabled works again.
		if(command == DemonRewardClaimed::command.number)
			demons->updateButtons();
	}));
}

void DemonUI::takeFinderReward()
{
	hunt().take_found_rewards(demons->getSelectedDemon());
	// Disabled at once and not on the reply, so that a second tap can't send the request twice.
	node<MenuItem>("btnTakeFoundRewards").setEnabled(false);
}
