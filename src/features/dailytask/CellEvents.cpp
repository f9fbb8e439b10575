#include "features/dailytask/CellEvents.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/DailyTaskCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Theatre.h"
#include "features/dailytask/BoardThrow.h"
#include "features/dailytask/CellMarkers.h"
#include "features/dailytask/CityAlert.h"
#include "features/dailytask/DailyTaskController.h"
#include "features/dailytask/DailyTaskRole.h"
#include "features/dailytask/DailyTaskUI.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/NodeTools.h"
#include "ui/UnwantedTaps.h"

CellEvents::CellEvents(DailyTaskUI &screen, BoardThrow &boardThrow, CellMarkers &markers, DailyTaskRole &piece)
	: screen(screen), boardThrow(boardThrow), markers(markers), piece(piece)
{
}

void CellEvents::start(const DiceThrow &thrown)
{
	const RichCellRow &row = the<DailyTaskCfg>().getRichCellCfg().at(thrown.pos);

	bool isPartOfThrow = false;
	switch(row.type) {
	case CellType::DICE: isPartOfThrow = showGainedDie(thrown.gainedDie); break;
	case CellType::BOX: isPartOfThrow = openBox(row); break;
	case CellType::DIVINATION:
		startDivination();
		isPartOfThrow = true;
		break;
	default: break;
	}
	if(isPartOfThrow)
		return;

	endThrow();
	switch(row.type) {
	case CellType::CITY: return boardGameController().requestCityInfo();
	case CellType::GAMBLE: return DailyTaskUI::showGambleUI();
	case CellType::BASIN: return boardGameController().challengeBasin();
	case CellType::MIRROR:
		// Reset the flag. It may be left over from a duel after which the connection was lost.
		boardGameController().checkAndResetMirrorDuelEnded();
		return boardGameController().query_mirror_info();
	default: return;
	}
}

void CellEvents::endThrow()
{
	boardThrow.end();
	screen.showDiceAndPoints();
}

// For what follows an alert. The callbacks of its buttons aren't enough, since another alert may replace it.
void CellEvents::callWhen(std::function<bool()> condition, std::function<void()> callback)
{
	screen.node("nodeEffect").run(sequence(waitUntil(std::move(condition)), call(std::move(callback))));
}

// ---------------------------------------------------------------- dice, boxes and cities

bool CellEvents::showGainedDie(DieKind kind)
{
	constexpr int NORMAL_DIE_EFFECT = 405, LUCKY_DIE_EFFECT = 406;
	const bool isLucky = kind == DieKind::lucky;
	if(kind != DieKind::normal && !isLucky)
		return false;

	showMsg(text(isLucky ? "daily_task.get_lucky_dice" : "daily_task.get_normal_dice"));
	const auto effect =
		SceneEffect::create(isLucky ? LUCKY_DIE_EFFECT : NORMAL_DIE_EFFECT, {.onEnded = [this] { endThrow(); }});
	effect->setY(piece.getResourceHeight() * 0.7f);
	piece.add(effect);
	return true;
}

bool CellEvents::openBox(const RichCellRow &row)
{
	const bool hasBox = markers.openBox(row.id, [this] { endThrow(); });
	if(hasBox)
		showMsg(text("daily_task.get_box_rewards_" + std::to_string(row.other_data)));
	return hasBox;
}

// If another alert replaces the question, the player is asked again after that alert has closed.
void CellEvents::askAboutCity(const BoardCity &city)
{
	const std::weak_ptr<Alert> question = showAlert(createCityAlert(city));
	const auto isClosed = [question] { return question.expired(); };
	const auto isNoAlertOpen = [] { return !isAlertActive(); };
	const auto askAgain = [city] { DailyTaskUI::showCityAlert(city); };

	callWhen(isClosed, [=, this] {
		const bool isReplaced = isAlertActive();
		if(isReplaced)
			callWhen(isNoAlertOpen, askAgain);
	});
}

// ---------------------------------------------------------------- divination

namespace {
// The type of the reward that a lot brings, or nothing if the lot has another effect.
std::optional<int> getRewardType(const BoardDivinationDrawn &lot)
{
	switch(lot.ret) {
	case Divination::GET_EXPERIENCE: return RewardType::eExperience;
	case Divination::GET_VITALITY: return RewardType::eVitality;
	case Divination::GET_COIN: return RewardType::eCoin;
	case Divination::GET_RICH_POINTS: return RewardType::eRichPoint;
	default: return {};
	}
}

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

std::shared_ptr<Alert> createLotAlert(const BoardDivinationDrawn &lot, const std::string &event)
{
	const std::string value = getRewardType(lot) ? std::to_string(lot.value) : "";
	const std::string nameOfLot = event.substr(0, event.find("："));

	const auto form = Layout::load("ui/alert/divinationUI");
	form->node<Label>("ttfContent").setText(event + value);
	form->node<Label>("ttfLot").setText(writeVertically(nameOfLot));
	onClick(*form, "onBtnConfirm", [] {
		hideAlert();
		ignoreDoubleTap(*the<Theatre>().stage()); // a second tap would throw a die
	});
	return std::make_shared<Alert>(form);
}
}

// Asks the server for a lot. The throw ends after the lot, or after a timeout if the server never replies.
void CellEvents::startDivination()
{
	constexpr int LOT_EFFECT = 408;
	constexpr double TIMEOUT = 12;
	Node &effects = screen.node("nodeEffect");
	effects.add(SceneEffect::create(LOT_EFFECT, {.onEnded = [] { boardGameController().divine(); }}));
	effects.run(sequence(wait(TIMEOUT), call([this] { endThrow(); })));
}

void CellEvents::showDivination(const BoardDivinationDrawn &lot)
{
	screen.node("nodeEffect").stopActions(); // the timeout that startDivination() has started

	const RichDivineRow *row = the<DailyTaskCfg>().getRichDivineCfgById(lot.ret);
	if(!row) {
		ccerr("unknown divination lot %d", int(lot.ret));
		return endThrow();
	}

	const std::weak_ptr<Alert> alert = showAlert(createLotAlert(lot, row->event));
	if(lot.ret == Divination::DICE_VALUE_DOUBLE) {
		piece.setTextAboveFigure("×2"); // the next throw counts double
		return endThrow();
	}
	callWhen([alert] { return alert.expired(); }, [=, this] { applyDivination(lot); });
}

void CellEvents::applyDivination(const BoardDivinationDrawn &lot)
{
	if(lot.ret == Divination::MOVE_TO_BEGINNING)
		return moveToBeginning();

	RichInfo &board = boardGameController().getRichInfo();
	if(const auto rewardType = getRewardType(lot))
		showRewardMsg({{*rewardType, lot.value}});

	if(lot.ret == Divination::DICE_NUM_MINUS_ONE && board.dice_num > 0) {
		board.dice_num--;
		showFloatingText("nodeDiceEffect", "-1");
	}
	if(lot.ret == Divination::LUCKY_DICE_PLUS_ONE) {
		board.lucky_dice_num++;
		showFloatingText("nodeLukyDiceEffect", "+1");
	}
	endThrow();
}

void CellEvents::moveToBeginning()
{
	if(!screen.isBuilt()) // the player has left the screen
		return;
	boardGameController().getRichInfo().round++;
	// When the player opens the board, the server may send a divination that an earlier throw has left unfinished.
	boardThrow.begin();
	piece.walkToCell(1, [this] { endThrow(); });
}

void CellEvents::showFloatingText(const char *nodeName, const char *change)
{
	constexpr double SECONDS = 1;
	constexpr TextStyle STYLE{.size = 30, .outline = 2.4f};
	constexpr Rgb LAMP{255, 214, 132};
	auto &label = screen.node(nodeName).addNew<Label>(change, STYLE);
	label.setColor(LAMP);
	label.setAnchor({0.5f, 0.5f});
	label.run(sequence(parallel(moveBy(SECONDS, {0, 60}), fadeOut(SECONDS)), removeSelf()));
}
