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
#include "ui/UnwantedTaps.h"

// The events that happen when the piece stops on a cell.
namespace {
// Puts each character on a line of its own, as on a fortune stick.
std::string writeVertically(const std::string &phrase)
{
	std::string lines;
	for(const char byte : phrase) {
		const bool isFirstByteOfCharacter = (byte & 0xC0) != 0x80; // in UTF-8
		if(isFirstByteOfCharacter && !lines.empty())
			lines += '\n';
		lines += byte;
	}
	return lines;
}

// Fills the alert of a city: who rules it, and what the player can gain or lose there.
void showCity(Layout &form, const BoardCity &city)
{
	form.node<Label>("labelTitle").setText(city.city_name);
	form.node<Sprite>("sprCity").setFrame(getCityFrame(city.city_id));

	const bool hasGuild = city.guild_id != ObjId();
	const bool isOwnGuild = hasGuild && city.is_my_guild == 1;
	const bool isOtherGuild = hasGuild && !isOwnGuild;
	form.node("nodeNoGuild").setVisible(!hasGuild);
	form.node("nodeNotMyGuild").setVisible(isOtherGuild);
	form.node("nodeMyGuild").setVisible(isOwnGuild);
	form.node("sprPole").setRotation(isOtherGuild ? 0 : -62); // the pole is down only in a city of another guild
	form.node("nodeHero").add(createHeroFigure());
	form.node<Label>("labelTaiShou").setText(hasGuild ? city.guarder_name : text("daily_task.tips_NA"));
	form.node<Label>("labelGuild").setText(hasGuild ? city.guild_name : text("daily_task.tips_NA"));

	if(const RichCityRow *row = the<DailyTaskCfg>().getRichCityCfgById(city.city_id)) {
		const std::string limit = text("common.chinese_character_" + std::to_string(row->pass_money_limit));
		form.node<Label>("labelRule")
			.setText(text("about_daily_task_city", row->pass_money, row->guild_contribute, row->name, limit));
	}
}

bool bringsReward(int lot)
{
	using namespace Divination;
	return lot == GET_EXPERIENCE || lot == GET_VITALITY || lot == GET_COIN || lot == GET_RICH_POINTS;
}
}

// Starts the event of the reached cell. If the event can't take place, the throw ends at once.
void DailyTaskUI::startCellEvent(const DiceThrow &thrown)
{
	if(!isBuilt())
		return;
	const RichCellRow &row = the<DailyTaskCfg>().getRichCellCfg().at(thrown.pos);

	// The throw ends when the effects of these cells have ended.
	switch(row.type) {
	case CellType::DICE: return gainDie(thrown.gained);
	case CellType::BOX:
		if(map->openBox(row.id, [this] { onCellEventEnded(); }))
			showMsg(text("daily_task.get_box_rewards_" + std::to_string(row.other_data)));
		else
			onCellEventEnded();
		return;
	case CellType::DIVINATION: {
		constexpr int LOT_EFFECT = 408;
		node("nodeEffect").add(SceneEffect::create(LOT_EFFECT, {.onEnded = [] { controller().divine(); }}));
		// End the throw even if the server never replies.
		constexpr double TIMEOUT = 12;
		node("nodeEffect").run(sequence(wait(TIMEOUT), call([this] { onCellEventEnded(); })), LOT_EFFECT);
		return;
	}
	default: break;
	}

	// The throw ends before the events of the other cells begin.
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
		const char *message;
		int effect;
	} DICE_GAINS[] = {{"daily_task.get_normal_dice", 405}, {"daily_task.get_lucky_dice", 406}};
	if(kind < 1 || kind > std::ssize(DICE_GAINS))
		return onCellEventEnded();

	const auto &gain = DICE_GAINS[kind - 1];
	showMsg(text(gain.message));
	const auto effect = SceneEffect::create(gain.effect, {.onEnded = [this] { onCellEventEnded(); }});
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

void DailyTaskUI::showCityAlert(const BoardCity &city)
{
	DailyTaskUI *screen = getBuiltInstance();
	if(!screen)
		return;

	const auto form = Layout::load("ui/alert/dailyTaskCityUI");
	const auto addAnswer = [&](const char *button, Call onChosen) {
		onClick(*form, button, [onChosen = std::move(onChosen)] {
			hideAlert();
			ignoreDoubleTap(*the<Theatre>().stage()); // a second tap would land on the board below
			onChosen();
		});
	};
	addAnswer("onBtnChallenge", [governor = city.guarder_id] { controller().challengeTaiShou(governor); });
	addAnswer("onBtnPayToll", [] { controller().payToll(); });
	addAnswer("onBtnReceiveGuildDonate", [] { controller().receiveGuildDonate(); });
	addAnswer("onBtnContinue", [] { controller().skipChallenge(); });

	showCity(*form, city);

	// If another alert has replaced the city's alert, show the city's alert again after the other one has closed.
	const std::weak_ptr<Alert> cityAlert = showAlert(std::make_shared<Alert>(form));
	Node &timer = screen->node("nodeEffect");
	const auto isClosed = [cityAlert] { return cityAlert.expired(); };
	const auto hasNoAlert = [] { return !isAlertActive(); };
	timer.run(sequence(waitUntil(isClosed), call([=, &timer] {
						   if(isAlertActive())
							   timer.run(sequence(waitUntil(hasNoAlert), call([city] { showCityAlert(city); })));
					   })));
}

// ---------------------------------------------------------------- divination

void DailyTaskUI::showDivinationAlert(const BoardDivinationDrawn &lot)
{
	DailyTaskUI *screen = getBuiltInstance();
	if(!screen)
		return;
	screen->node("nodeEffect").stopActions();

	const RichDivineRow *row = the<DailyTaskCfg>().getRichDivineCfgById(lot.ret);
	if(!row || lot.ret < Divination::GET_EXPERIENCE || lot.ret > Divination::GET_RICH_POINTS) {
		ccerr("unknown divination lot %d", int(lot.ret));
		return screen->onCellEventEnded();
	}

	const auto form = Layout::load("ui/alert/divinationUI");
	form->node<Label>("ttfContent").setText(row->event + (bringsReward(lot.ret) ? std::to_string(lot.value) : ""));
	form->node<Label>("ttfLot").setText(writeVertically(row->event.substr(0, row->event.find("："))));
	onClick(*form, "onBtnConfirm", [] {
		hideAlert();
		ignoreDoubleTap(*the<Theatre>().stage()); // a second tap would throw a die
	});

	const std::weak_ptr<Alert> alert = showAlert(std::make_shared<Alert>(form));
	const auto isClosed = [alert] { return alert.expired(); }; // also true if another alert has replaced this one
	screen->node("nodeEffect").run(sequence(waitUntil(isClosed), call([=] { screen->applyDivination(lot); })));
	if(lot.ret == Divination::DICE_VALUE_DOUBLE) {
		screen->role->setTextAboveFigure("×2");
		screen->onCellEventEnded();
	}
}

void DailyTaskUI::applyDivination(const BoardDivinationDrawn &lot)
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

void DailyTaskUI::showFloatingText(const char *nodeName, const char *change)
{
	constexpr double SECONDS = 1;
	constexpr TextStyle STYLE{.size = 30, .outline = 2.4f};
	constexpr Rgb LAMP{255, 214, 132};
	auto &label = node(nodeName).addNew<Label>(change, STYLE);
	label.setColor(LAMP);
	label.setAnchor({0.5f, 0.5f});
	label.run(sequence(parallel(moveBy(SECONDS, {0, 60}), fadeOut(SECONDS)), removeSelf()));
}
