/*
 * Draws one field or stable and turns taps on it into requests to the controller. showFacility
 * picks the ground, tool and board text from the state it is given, whereas taps and the countdown
 * look the record up again by type and id. A tap starts the broom at once, but asks for gold
 * before it starts the shovel. The request goes out when the tool's working animation ends, or
 * immediately if an opening is confirmed and there is no shovel. The picture of the new state
 * comes from a later call of showFacility.
 */
#include "features/camp/CampPlace.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/CampCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "features/camp/CampController.h"
#include "ui/AlertManager.h"
#include "ui/Formats.h"

namespace {
using enum FacilityState::Value;
constexpr int BROOM = 73, SHOVEL = 74, HORSE = 71, OPENED_EFFECT = 52, FARMER = 42990203; // figure ids
constexpr Rgb WORKING_COLOR{255, 224, 138}, FREE_COLOR{143, 224, 138}, TO_DO_COLOR{255, 179, 122},
	LOCKED_COLOR{190, 160, 130};

// How fields and stables differ.
struct PlaceLayout {
	const char *framePrefix;
	float middleY, boardY, toolY; // heights above the lower edge
	Vec2 tipsPosition; // where the tips don't cover the broom
} constexpr FIELD{"barracks_field_", 24, -14, 4, {50, 46}}, STABLE{"barracks_stall_", 54, -20, 22, {0, 86}};

const PlaceLayout &getLayout(FacilityType::Value type)
{
	return type == FacilityType::FACILITY_TYPE_FIELD ? FIELD : STABLE;
}

// A broom or shovel. Calls `onUsed` at the end of its working animation.
class Tool : public Graph {
public:
	Tool(int resId, std::function<void()> onUsed) : Graph(resId), onUsed(std::move(onUsed)) { runAnimation("stand"); }

protected:
	void animationHandler(const std::string &movement) override
	{
		if(movement != "hit1")
			return;
		// The tool returns to its resting pose before onUsed runs, because onTapped accepts only a
		// tool in "stand", and onUsed may already lead to the tool's removal.
		runAnimation("stand");
		onUsed();
	}

private:
	const std::function<void()> onUsed;
};
}

// The layers are created once and stay for the life of the place, so the plain pointers to them
// remain valid. Later methods change only their content.
CampPlace::CampPlace(FacilityType::Value type, int id) : type(type), id(id)
{
	const PlaceLayout &layout = getLayout(type);
	ground = &addNew<Sprite>();
	ground->setY(layout.middleY);
	workers = &addNew<Node>();
	lock = &addNew<Sprite>("common_suoto.png");
	lock->setY(layout.middleY + 4);
	tools = &addNew<Node>();
	tools->setY(layout.toolY);
	tools->setScale(0.7f);

	board = &addNew<Panel>("barracks_board.png", Size{80, 52});
	board->setY(layout.boardY - 10);
	state = &addNew<Label>("", 17);
	state->setAnchor({0.5f, 0.5f});
	state->setY(layout.boardY);
	tips = &addNew<Label>("", TextStyle{.size = 15, .outline = 2});
	tips->setAnchor({0.5f, 0.5f});
	tips->setPosition(layout.tipsPosition);
}

bool CampPlace::isField() const
{
	return type == FacilityType::FACILITY_TYPE_FIELD;
}

// The common first step of every state. Stopping the actions ends the countdown from showWorkers;
// otherwise a second update during the work would leave two of them running, and the time would
// fall twice as fast. The tool is left alone, since showClosed and showBroom keep one that is
// already there.
void CampPlace::showGround(const std::string &condition)
{
	stopActions();
	tips->setText("");
	workers->removeChildren();
	lock->setVisible(false);
	ground->setFrame(getLayout(type).framePrefix + condition + ".png");
}

void CampPlace::setStateText(const std::string &stateText, Rgb color)
{
	constexpr float BORDERS = 14, MIN_BOARD_WIDTH = 86;
	state->setText(stateText);
	state->setColor(color);
	// The board grows with the text but never gets narrower than 86: a text 60 wide would need
	// only 74 and gets 86, and one 100 wide gets 114.
	board->setSize({std::max(MIN_BOARD_WIDTH, state->size().width + BORDERS), board->size().height});
}

std::string CampPlace::requiredLevelText() const
{
	const auto &table = the<CampCfg>();
	const int level = isField() ? table.get_field_open_lv(id) : table.get_stable_open_lv(id);
	return text("camp.facility_state_not_activated_open_lv", level);
}

void CampPlace::showLocked()
{
	showGround("lock");
	lock->setVisible(true);
	removeTool();
	setStateText(requiredLevelText(), LOCKED_COLOR);
}

void CampPlace::showFacility(const DATA_CAMP_FACILITY &facility, bool canOpen)
{
	switch(facility.state) {
	case CAMP_FACILITY_STATE_NOT_OPENED: return showClosed(canOpen);
	case CAMP_FACILITY_STATE_NORMAL:
		showGround("free");
		removeTool();
		return setStateText(text("camp.facility_state_1"), FREE_COLOR);
	case CAMP_FACILITY_STATE_CD:
		showGround("work");
		removeTool();
		return showWorkers();
	case CAMP_FACILITY_STATE_CLEAN_REQUIRED:
		showGround("sweep");
		showBroom();
		return setStateText(text("camp.facility_state_3"), TO_DO_COLOR);
	}
}

void CampPlace::showClosed(bool canOpen)
{
	// A tool that is still there is kept, so that an update in the middle of the digging doesn't
	// replace the shovel and lose its pending request.
	if(canOpen && tool.expired())
		showTool(SHOVEL, [this] { the<CampController>().activate_facility(type, id); });
	// Read after the step above, so that a shovel added just now already hides the lock.
	const bool hasShovel = !tool.expired();
	showGround(isField() ? "shut" : "lock");
	lock->setVisible(!hasShovel);
	if(canOpen)
		setStateText(text("camp.facility_state_not_activated_0"), TO_DO_COLOR);
	else
		setStateText(requiredLevelText(), LOCKED_COLOR);
}

void CampPlace::showWorkers()
{
	constexpr float FARMER_X = 44;
	if(isField()) {
		addFarmer(-FARMER_X);
		addFarmer(FARMER_X);
	} else
		addHorse();

	// Writes the time at once, because the first tick comes a second later.
	if(const auto *facility = the<CampController>().findFacility(type, id))
		setStateText(format_time(facility->cd), WORKING_COLOR);
	run(forever(sequence(wait(1), call([this] { updateCountdown(); }))));
}

// The farmers look at each other.
void CampPlace::addFarmer(float x)
{
	constexpr float SCALE = 0.56f, Y = 4;
	const auto farmer = RoleGraph::create(FARMER);
	farmer->addNew<Sprite>("hs.png").setDepth(-1);
	farmer->setScale(SCALE);
	farmer->setPosition(x, Y);
	if(x < 0)
		farmer->turnRight();
	else
		farmer->turnLeft();
	workers->add(farmer);
}

void CampPlace::addHorse()
{
	const auto horse = SceneEffect::create(HORSE, {.removes = false});
	horse->setScale(0.5f);
	horse->setY(STABLE.middleY);
	workers->add(horse);
}

// Counts down the seconds in the controller's record. The server reports when the work is really done.
void CampPlace::updateCountdown()
{
	auto *facility = the<CampController>().findFacility(type, id);
	// At zero the board keeps its last text and the place waits for a new state.
	if(!facility || facility->cd <= 0)
		return;
	setStateText(format_time(facility->cd), WORKING_COLOR);
	// Lowered after it is shown: from 2 the ticks write 2 and then 1, and leave 0 in the record.
	// As the record itself changes, a redrawn place goes on from the current value.
	facility->cd--;
}

void CampPlace::playOpenedEffect()
{
	add(SceneEffect::create(OPENED_EFFECT));
}

// ---------------------------------------------------------------- broom and shovel

void CampPlace::showTool(int resId, std::function<void()> onUsed)
{
	// There is at most one tool, so a broom takes the place of a shovel that is left over.
	removeTool();
	const auto newTool = std::make_shared<Tool>(resId, std::move(onUsed));
	tools->add(newTool);
	newTool->loadAnimate();
	// The tools node owns the tool and this pointer only watches it. It expires when the node lets
	// go of the tool, which is how showClosed notices that a new shovel is needed.
	tool = newTool;
}

void CampPlace::removeTool()
{
	tools->removeChildren();
	tool.reset();
}

void CampPlace::showBroom()
{
	constexpr double SECONDS_UNTIL_REMOVED = 0.1;
	const auto currentTool = tool.lock();
	const bool hasBroom = currentTool && currentTool->mResId == BROOM;
	// A broom that is already there stays, so repeated updates don't interrupt its sweeping.
	if(!hasBroom)
		showTool(BROOM, [this] {
			the<CampController>().clean_camp_facility(type, id);
			// The broom can't be removed right here, because this function belongs to it and is
			// still running. A short action removes it afterwards. The pointer is checked because
			// the request may already have led to a change of tool.
			if(const auto broom = tool.lock())
				broom->run(sequence(wait(SECONDS_UNTIL_REMOVED), removeSelf()));
		});
	// Set on each call, even for an old broom, because showGround has cleared the tips.
	tips->setText(text("camp.facility_clean_tips"));
}

void CampPlace::onTapped()
{
	the<SoundManager>().playButtonClickEffect();
	if(!the<CampController>().get_facilities_by_type(type))
		return ccerr("[Camp]:Can't find facilitiesInfo for type %d", type);

	const auto *facility = the<CampController>().findFacility(type, id);
	const auto currentTool = tool.lock();
	// While the tool is working its animation isn't "stand", so impatient taps don't send a second
	// request.
	const bool isToolReady = currentTool && currentTool->currentAnimation() == "stand";
	if(!facility || !isToolReady)
		return;
	if(facility->state == CAMP_FACILITY_STATE_CLEAN_REQUIRED)
		currentTool->runAnimation("hit1");
	else if(facility->state == CAMP_FACILITY_STATE_NOT_OPENED)
		askToOpen();
}

// The answer can come much later, when this place may no longer exist; whileAlive ties the
// callback to its life. The flag for skipping the question lives in the controller and so applies
// to all places.
void CampPlace::askToOpen()
{
	constexpr int PRICE = 10;
	showUseGoldAlert({.goldNum = PRICE,
					  .content = text("camp.activate_facility_info"),
					  .buy = whileAlive(*this, [this] { openFacility(); }),
					  .notPrompt = &the<CampController>().activateNotPrompt});
}

void CampPlace::openFacility()
{
	const auto *facility = the<CampController>().findFacility(type, id);
	if(!facility || facility->state != CAMP_FACILITY_STATE_NOT_OPENED)
		return; // already opened while the question was on the screen

	// The shovel's own callback sends the request when the digging ends, so it must not be sent
	// here as well.
	if(const auto shovel = tool.lock())
		shovel->runAnimation("hit1");
	else
		the<CampController>().activate_facility(type, id);
}
