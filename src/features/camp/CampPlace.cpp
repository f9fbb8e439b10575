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
constexpr int BROOM = 73, SHOVEL = 74, HORSE = 71, OPENED = 52, FARMER = 42990203; // figure ids
constexpr Rgb BUSY{255, 224, 138}, FREE{143, 224, 138}, WAITS{255, 179, 122}, SHUT{190, 160, 130};

// How fields and stalls differ.
struct Shape {
	const char *frames;
	float middle, board, tool; // heights above the lower edge
	Vec2 tips; // position of the tips, where they don't cover the broom
} constexpr FIELD{"barracks_field_", 24, -14, 4, {50, 46}}, STALL{"barracks_stall_", 54, -20, 22, {0, 86}};

const Shape &shapeOf(FacilityType::Value type)
{
	return type == FacilityType::FACILITY_TYPE_FIELD ? FIELD : STALL;
}

// A broom or shovel. Calls `onUsed` at the end of its working animation.
class Tool : public Graph {
public:
	Tool(int resId, std::function<void()> used) : Graph(resId), used(std::move(used)) { runAnimation("stand"); }

protected:
	void animationHandler(const std::string &movement) override
	{
		if(movement != "hit1")
			return;
		runAnimation("stand");
		used();
	}

private:
	const std::function<void()> used;
};
}

CampPlace::CampPlace(FacilityType::Value type, int id) : type(type), id(id)
{
	const Shape &shape = shapeOf(type);
	ground = &addNew<Sprite>();
	ground->setY(shape.middle);
	workers = &addNew<Node>();
	lock = &addNew<Sprite>("common_suoto.png");
	lock->setY(shape.middle + 4);
	tools = &addNew<Node>();
	tools->setY(shape.tool);
	tools->setScale(0.7f);
	board = &addNew<Panel>("barracks_board.png", Size{80, 52});
	board->setY(shape.board - 10);
	state = &addNew<Label>("", 17);
	tips = &addNew<Label>("", TextStyle{.size = 15, .outline = 2});
	tips->setPosition(shape.tips);
	for(Label *label : {state, tips})
		label->setAnchor({0.5f, 0.5f});
	state->setY(shape.board);
}

void CampPlace::setGround(const std::string &how, bool locked)
{
	stopActions();
	tips->setText("");
	workers->removeChildren();
	lock->setVisible(locked);
	ground->setFrame(shapeOf(type).frames + how + ".png");
}

void CampPlace::setStateText(const std::string &words, Rgb color)
{
	constexpr float BORDERS = 14, LEAST = 86;
	state->setText(words);
	state->setColor(color);
	board->setSize({std::max(LEAST, state->size().width + BORDERS), board->size().height});
}

std::string CampPlace::requiredLevelText() const
{
	const auto &table = the<CampCfg>();
	const bool field = type == FacilityType::FACILITY_TYPE_FIELD;
	return text("camp.facility_state_not_activated_open_lv",
				field ? table.get_field_open_lv(id) : table.get_stable_open_lv(id));
}

void CampPlace::showLocked()
{
	setGround("lock", true);
	removeTool();
	setStateText(requiredLevelText(), SHUT);
}

void CampPlace::showFacility(const DATA_CAMP_FACILITY &facility, bool canOpen)
{
	const bool field = type == FacilityType::FACILITY_TYPE_FIELD;
	switch(facility.state) {
	case CAMP_FACILITY_STATE_NOT_OPENED:
		if(canOpen && tool.expired())
			showTool(SHOVEL, [this] { the<CampController>().activate_facility(type, id); });
		setGround(field ? "shut" : "lock", tool.expired());
		return canOpen ? setStateText(text("camp.facility_state_not_activated_0"), WAITS)
					   : setStateText(requiredLevelText(), SHUT);
	case CAMP_FACILITY_STATE_NORMAL:
		setGround("free", false);
		removeTool();
		return setStateText(text("camp.facility_state_1"), FREE);
	case CAMP_FACILITY_STATE_CD:
		setGround("work", false);
		removeTool();
		return showWorkers();
	case CAMP_FACILITY_STATE_CLEAN_REQUIRED:
		setGround("sweep", false);
		showBroom();
		return setStateText(text("camp.facility_state_3"), WAITS);
	}
}

void CampPlace::showWorkers()
{
	if(type == FacilityType::FACILITY_TYPE_FIELD)
		for(const float x : {-44.f, 44.f}) {
			constexpr float SMALL = 0.56f, FURROW = 4;
			const auto farmer = RoleGraph::create(FARMER);
			farmer->addNew<Sprite>("hs.png").setDepth(-1);
			farmer->setScale(SMALL);
			farmer->setPosition(x, FURROW);
			x < 0 ? farmer->turnRight() : farmer->turnLeft();
			workers->add(farmer);
		}
	else {
		const auto horse = SceneEffect::create(HORSE, {.removes = false});
		horse->setScale(0.5f);
		horse->setY(STALL.middle);
		workers->add(horse);
	}
	if(const auto *its = the<CampController>().findFacility(type, id))
		setStateText(format_time(its->cd), BUSY);
	run(forever(sequence(wait(1), call([this] { updateCountdown(); }))));
}

// Counts down the seconds in the controller's record. The server reports when the work is really done.
void CampPlace::updateCountdown()
{
	auto *its = the<CampController>().findFacility(type, id);
	if(!its || its->cd <= 0)
		return;
	setStateText(format_time(its->cd), BUSY);
	its->cd--;
}

void CampPlace::playOpenedEffect()
{
	add(SceneEffect::create(OPENED));
}

// ---------------------------------------------------------------- broom and shovel

void CampPlace::showTool(int resId, std::function<void()> onUsed)
{
	removeTool();
	const auto its = std::make_shared<Tool>(resId, std::move(onUsed));
	tools->add(its);
	its->loadAnimate();
	tool = its;
}

void CampPlace::removeTool()
{
	tools->removeChildren();
	tool.reset();
}

void CampPlace::showBroom()
{
	constexpr double FALLS = 0.1;
	if(const auto held = tool.lock(); !held || held->mResId != BROOM)
		showTool(BROOM, [this] {
			the<CampController>().clean_camp_facility(type, id);
			if(const auto broom = tool.lock())
				broom->run(sequence(wait(FALLS), removeSelf()));
		});
	tips->setText(text("camp.facility_clean_tips"));
}

void CampPlace::onTapped()
{
	the<SoundManager>().playButtonClickEffect();
	if(!the<CampController>().get_facilities_by_type(type))
		return ccerr("[Camp]:Can't find facilitiesInfo for type %d", type);
	const auto *its = the<CampController>().findFacility(type, id);
	const auto held = tool.lock();
	if(!its || !held || held->currentAnimation() != "stand")
		return;
	if(its->state == CAMP_FACILITY_STATE_CLEAN_REQUIRED)
		held->runAnimation("hit1");
	else if(its->state == CAMP_FACILITY_STATE_NOT_OPENED)
		askToOpen();
}

void CampPlace::askToOpen()
{
	constexpr int GOLD = 10;
	showUseGoldAlert({.goldNum = GOLD,
					  .content = text("camp.activate_facility_info"),
					  .buy = whileAlive(*this, [this] { openFacility(); }),
					  .notPrompt = &the<CampController>().activateNotPrompt});
}

void CampPlace::openFacility()
{
	if(const auto *its = the<CampController>().findFacility(type, id);
	   !its || its->state != CAMP_FACILITY_STATE_NOT_OPENED)
		return; // already opened while the question was on the screen
	if(const auto shovel = tool.lock())
		shovel->runAnimation("hit1");
	else
		the<CampController>().activate_facility(type, id);
}
