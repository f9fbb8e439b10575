#include "battle/show/SceneEffect.h"
#include "config/tables/DailyTaskCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "features/dailytask/DailyTaskController.h"
#include "features/dailytask/DailyTaskMap.h"
#include "features/dailytask/DailyTaskUI.h"
#include "features/dailytask/GambleUI.h"
#include "scene/Dress.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/NodeTools.h"

// The events that happen when the piece stops on a cell.
namespace {
// Puts each character on a line of its own, as on a fortune stick.
std::string writeVertically(const std::string &words)
{
	std::string lines;
	for(const char byte : words) {
		const bool begins = (byte & 0xC0) != 0x80;
		lines += begins && !lines.empty() ? std::string("\n") + byte : std::string(1, byte);
	}
	return lines;
}
}

// Starts the event of the reached cell. If the event can't take place, the throw ends at once.
void DailyTaskUI::startCellEvent(const DiceThrow &thrown)
{
	if(!isBuilt())
		return;
	const RichCellRow &row = the<DailyTaskCfg>().getRichCellCfg().at(thrown.pos);
	switch(row.type) {
	case CellType::DICE: return gainDie(thrown.gained);
	case CellType::BOX:
		if(map->openBox(row.id, [this] { onCellEventEnded(); }))
			showMsg(text("daily_task.get_box_rewards_" + std::to_string(row.other_data)));
		else
			onCellEventEnded();
		return;
	case CellType::DIVINATION: {
		constexpr int LOT = 408;
		node("nodeEffect").add(SceneEffect::create(LOT, {.onEnded = [] { controller().divine(); }}));
		// End the throw even if the server never replies.
		constexpr double PATIENCE = 12;
		node("nodeEffect").run(sequence(wait(PATIENCE), call([this] { onCellEventEnded(); })), LOT);
		return;
	}
	default: break;
	}
	onCellEventEnded();
	switch(row.type) {
	case CellType::CITY: return controller().requestCityInfo();
	case CellType::GAMBLE: return showGambleUI();
	case CellType::BASIN: return controller().challengeBasin();
	case CellType::MIRROR:
		// Reset the flag. It may be left over from a duel after which the connection was lost.
		controller().checkAndResetMirrorDuelEnded();
		return controller().query_mirror_info();
	default: break;
	}
}

void DailyTaskUI::gainDie(int kind)
{
	constexpr struct {
		const char *words;
		int effect;
	} GAINS[] = {{"daily_task.get_normal_dice", 405}, {"daily_task.get_lucky_dice", 406}};
	if(kind < 1 || kind > std::ssize(GAINS))
		return onCellEventEnded();
	showMsg(text(GAINS[kind - 1].words));
	const auto effect = SceneEffect::create(GAINS[kind - 1].effect, {.onEnded = [this] { onCellEventEnded(); }});
	effect->setY(role->getResourceHeight() * 0.7f);
	role->add(effect);
}

Node *DailyTaskUI::getDailyTaskRole()
{
	const DailyTaskUI *screen = getBuiltInstance();
	return screen ? screen->role.get() : nullptr;
}

void DailyTaskUI::rollDiceEventCompleted()
{
	if(DailyTaskUI *screen = getBuiltInstance())
		screen->onCellEventEnded();
}

void DailyTaskUI::showGambleUI()
{
	if(getBuiltInstance() && !GambleUI::getInstance())
		GambleUI::showDlg();
}

void DailyTaskUI::showCityAlert(const SCMD30131 &city)
{
	DailyTaskUI *screen = getBuiltInstance();
	if(!screen)
		return;
	const auto form = Layout::load("ui/alert/dailyTaskCityUI");
	const auto answer = [&](const char *button, Call call) {
		onClick(*form, button, [call = std::move(call)] {
			hideAlert();
			ignoreSecondTap(*the<Theatre>().stage()); // a second tap would land on the board below
			call();
		});
	};
	answer("onBtnChallenge", [governor = city.guarder_id] { controller().challengeTaiShou(governor); });
	answer("onBtnPayToll", [] { controller().payToll(); });
	answer("onBtnReceiveGuildDonate", [] { controller().receiveGuildDonate(); });
	answer("onBtnContinue", [] { controller().skipChallenge(); });
	form->node<Label>("labelTitle").setText(city.city_name);
	form->node<Sprite>("sprCity").setFrame("bangpaipvp_city_" + std::to_string(7 - city.city_id) + ".png");
	const bool held = city.guild_id != ObjId(), own = held && city.is_my_guild == 1;
	form->node("nodeNoGuild").setVisible(!held);
	form->node("nodeNotMyGuild").setVisible(held && !own);
	form->node("nodeMyGuild").setVisible(own);
	form->node("sprPole").setRotation(own || !held ? -62 : 0);
	form->node("nodeHero").add(createHeroFigure());
	form->node<Label>("labelTaiShou").setText(held ? city.guarder_name : text("daily_task.tips_NA"));
	form->node<Label>("labelGuild").setText(held ? city.guild_name : text("daily_task.tips_NA"));
	if(const RichCityRow *row = the<DailyTaskCfg>().getRichCityCfgById(city.city_id))
		form->node<Label>("labelRule")
			.setText(text("about_daily_task_city", row->pass_money, row->guild_contribute, row->name,
						  text("common.chinese_character_" + std::to_string(row->pass_money_limit))));
	const std::weak_ptr<Alert> shown = showAlert(std::make_shared<Alert>(form));
	Node &place = screen->node("nodeEffect");
	const auto isGone = [shown] { return shown.expired(); };
	const auto isFree = [] { return !isAlertActive(); };
	// If another alert has replaced the city's alert, show the city's alert again after the other one has closed.
	place.run(sequence(waitUntil(isGone), call([=, &place] {
						   if(isAlertActive())
							   place.run(sequence(waitUntil(isFree), call([city] { showCityAlert(city); })));
					   })));
}

// ---------------------------------------------------------------- divination

void DailyTaskUI::showDivinationAlert(const SCMD30137 &lot)
{
	DailyTaskUI *screen = getBuiltInstance();
	if(!screen)
		return;
	screen->node("nodeEffect").stopActions();
	const RichDivineRow *row = the<DailyTaskCfg>().getRichDivineCfgById(lot.ret);
	using namespace Divination;
	if(!row || lot.ret < GET_EXPERIENCE || lot.ret > GET_RICH_POINTS) {
		ccerr("unknown divination lot %d", int(lot.ret));
		return screen->onCellEventEnded();
	}
	const bool brings =
		lot.ret == GET_EXPERIENCE || lot.ret == GET_VITALITY || lot.ret == GET_COIN || lot.ret == GET_RICH_POINTS;
	const auto form = Layout::load("ui/alert/divinationUI");
	form->node<Label>("ttfContent").setText(row->event + (brings ? std::to_string(lot.value) : ""));
	form->node<Label>("ttfLot").setText(writeVertically(row->event.substr(0, row->event.find("："))));
	onClick(*form, "onBtnConfirm", [] {
		hideAlert();
		ignoreSecondTap(*the<Theatre>().stage()); // a second tap would throw a die
	});
	const std::weak_ptr<Alert> shown = showAlert(std::make_shared<Alert>(form));
	const auto isGone = [shown] { return shown.expired(); }; // also true if another alert has replaced this one
	screen->node("nodeEffect").run(sequence(waitUntil(isGone), call([=] { screen->applyDivination(lot); })));
	if(lot.ret == DICE_VALUE_DOUBLE) {
		screen->role->setTextAboveFigure("×2");
		screen->onCellEventEnded();
	}
}

void DailyTaskUI::applyDivination(const SCMD30137 &lot)
{
	const auto gain = [&](int type) {
		showRewardMsg({{type, lot.value}});
		onCellEventEnded();
	};
	switch(lot.ret) {
	case Divination::GET_EXPERIENCE: return gain(RewardType::eExperience);
	case Divination::GET_VITALITY: return gain(RewardType::eVitality);
	case Divination::GET_COIN: return gain(RewardType::eCoin);
	case Divination::GET_RICH_POINTS: return gain(RewardType::eRichPoint);
	case Divination::DICE_NUM_MINUS_ONE:
		if(board().dice_num > 0) {
			board().dice_num--;
			showFloatingText("nodeDiceEffect", "-1");
		}
		return onCellEventEnded();
	case Divination::LUCKY_DICE_PLUS_ONE:
		board().lucky_dice_num++;
		onCellEventEnded();
		return showFloatingText("nodeLukyDiceEffect", "+1");
	case Divination::MOVE_TO_BEGINNING:
		if(!isBuilt()) // the player has left the screen
			return;
		board().round++;
		beginThrow(); // the server may also send a divination without a throw, when the player opens the board
		node("nodeDice").stopActions();
		return walkToCell(1, [this] { onCellEventEnded(); });
	case Divination::DICE_VALUE_DOUBLE: return;
	}
}

void DailyTaskUI::showFloatingText(const char *nodeName, const char *words)
{
	constexpr double RISES = 1;
	constexpr TextStyle CHANGE{.size = 30, .outline = 2.4f};
	constexpr Rgb LAMP{255, 214, 132};
	auto &label = node(nodeName).addNew<Label>(words, CHANGE);
	label.setColor(LAMP);
	label.setAnchor({0.5f, 0.5f});
	label.run(sequence(parallel(moveBy(RISES, {0, 60}), fadeOut(RISES)), removeSelf()));
}
