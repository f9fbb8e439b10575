/*
 * Shows the yard of the barracks from the data held by the controller behind camp(), and redraws
 * parts of it when events report a change. The tile map supplies the positions: NPCs take its
 * first row of spots, and visitors draw random spots from the rows after it. A tap on a visitor
 * goes to the controller or opens a dialog. The figure leaves once an event reports the
 * assignment, and a recruit or rider then starts work in a field or stable. A visitor's figure and
 * its spot are released together, so figures must leave through takeVisitorFigure.
 */
#include "features/camp/CampUI.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/CampCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/Random.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Gauge.h"
#include "engine/ScrollView.h"
#include "engine/Theatre.h"
#include "engine/TileMap.h"
#include "features/camp/CampAboutUI.h"
#include "features/camp/CampController.h"
#include "features/camp/CampEvents.h"
#include "features/camp/CampGambleUI.h"
#include "features/camp/CampGrownPanel.h"
#include "features/camp/CampPlace.h"
#include "features/campwar/CampWarController.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/Dialog.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/Growth.h"

namespace {
using enum VisitorType::Value;
constexpr const char *MAP = "map/41990001.tmx", *MAP_PICTURE = "map/41990001.jpg";
// Visitors who walk in start here, and those without a field or stable to go to leave here. The
// negative x lies to the left of the map's origin.
constexpr Vec2 GATE{-100, 200};
constexpr bool WALKS_IN = true, IS_ALREADY_THERE = false; // how a visitor appears

const char *visitorSignFrame(VisitorType::Value type)
{
	switch(type) {
	case VISITOR_TYPE_RECRUIT: return "by_xinbing.png";
	case VISITOR_TYPE_RIDER: return "by_qibing.png";
	case VISITOR_TYPE_SOLDIER: return "by_dudaxiao.png";
	case VISITOR_TYPE_MERCHANT: return "by_touzi.png";
	// Vagrants and all types without a case of their own share this sign.
	default: return "by_tongqian.png";
	}
}

// The NPCs' columns in the first row. The layout has no place for the pedlar.
enum { BANK = 1, PEDLAR, MANAGER };
// `slot` serves twice: as the tag of the NPC's node in the layout, and as the one-based number of
// the NPC's spot on the map.
constexpr struct {
	int slot, resId;
	const char *screen;
} NPCS[] = {{BANK, 42020101, "CampBankUI"}, {PEDLAR, 42020102, "CampBusinessUI"}, {MANAGER, 42020103, "CampManagerUI"}};

const char *managerSignFrame(bool hasRewards)
{
	// Waiting rewards come first. The two signs that depend on is_auto appear only when there is
	// nothing to collect.
	if(hasRewards)
		return "by_kelingjiang.png";
	return camp().is_auto() ? "by_tuoguanzhong.png" : "by_ketuoguan.png";
}

// The visitors that the tutorial asks for.
VisitorType::Value getTutorialVisitorType(const std::string &target)
{
	if(target == "visitor1")
		return VISITOR_TYPE_RECRUIT;
	if(target == "visitor2")
		return VISITOR_TYPE_RIDER;
	// Any other target name ends up here too, so a further kind of visitor needs its own test
	// above.
	return VISITOR_TYPE_VAGRANT;
}
}

std::vector<int> CampUI::onPullData()
{
	camp().query_camp_visitor_num();
	camp().query_camp_info();
	return replyCommandNumbers<BarracksState>();
}

void CampUI::initUI()
{
	// The map comes first because it fills `spots`, `yard` and `places`. showNpcs needs the spots,
	// and the event handlers look up the places. If the map can't be loaded, all three stay empty
	// and lookups find nothing.
	createMap();
	showBalance(node<Label>("ttfCoin"), node("nodeCoin"), RewardType::eCoin);
	showBalance(node<Label>("ttfGold"), node("nodeGold"), RewardType::eGold);
	onButton("menuItemRefreshUseGold", [this] { askToBuyVisitors(); });
	onButton("showAbout", [] { CampAboutUI::showDlg(); });
	onButton("menuItemEnterCampWar", [] { the<CampWarController>().enter_camp_war(); });

	showNpcs();
	subscribeToCampEvents();
	showCampWarStatus();
	// The time left shrinks without any event, so it has to be read again every second.
	node("ttfExploitLeftTime").run(forever(sequence(wait(1), call([this] { showCampWarStatus(); }))));
	hideTownWhileOpen();
}

void CampUI::destroy(bool)
{
	camp().query_camp_visitor_num();
}

void CampUI::subscribeToCampEvents()
{
	const auto subscribe = [this](auto event, auto handler) {
		// The handlers capture `this` and must not be called after the screen is gone, so each
		// registration is handed to keepSubscription.
		keepSubscription(the<Event>().Register(event, handler));
	};
	subscribe(ON_CAMP_GENERAL_INFO_UPDATE, [this] { showHeader(); });
	subscribe(ON_CAMP_VISITOR_ARRIVE, [this](const std::vector<DATA_CAMP_VISITOR> &newVisitors) {
		for(const DATA_CAMP_VISITOR &visitor : newVisitors)
			addVisitor(visitor, WALKS_IN);
	});
	subscribe(ON_CAMP_VISITOR_ASSIGNED_SUCCESS, [this](const BarracksVisitorLeft &reply) { onVisitorAssigned(reply); });
	subscribe(ON_CAMP_FACILITY_INFO_UPDATE, [this](const DATA_CAMP_FACILITY &facility, bool canOpen) {
		if(CampPlace *place = findPlace(facility.type, facility.id))
			place->showFacility(facility, canOpen);
		else
			ccerr("[Camp]: Can't find facilities Node for type %d, id %d", facility.type, facility.id);
	});
	subscribe(ON_CAMP_UPGRADE_SUCCESS, [this] { CampGrownPanel::showOn(*dialog()); });
	subscribe(ON_CAMP_NPC_STATE_CHANGE, [this] { showNpcSigns(); });
	subscribe(ON_CHECK_NOTICE_UPDATE, [this] { showCampWarStatus(); });
}

void CampUI::refresh()
{
	// takeVisitorFigure erases the entry, which lets this loop end, and frees the spot for the
	// visitors added below. A range-based loop over the map would break on that erasure.
	while(!visitorFigures.empty())
		takeVisitorFigure(visitorFigures.begin()->first)->remove();
	for(auto &[id, visitor] : camp().get_visitors())
		addVisitor(visitor, IS_ALREADY_THERE);

	showFacilities();
	showNpcSigns();
	showHeader();
}

// ---------------------------------------------------------------- the map

// The map is as high as the screen, so it can only be dragged sideways.
void CampUI::createMap()
{
	const auto map = the<TileMaps>().load(MAP);
	if(!map)
		return ccerr("[Camp]: no map %s", MAP);

	auto &view = node<ScrollView>("layerMovable");
	view.setBounces(false);
	view.setContentSize(map->size());
	// Fits the height of the map to the view: a view 600 high and a map 1200 high give a scale of
	// 0.5. Whatever is placed in the container keeps using map coordinates.
	view.container().setScale(view.size().height / map->size().height);
	auto &picture = node("nodeBG").addNew<Sprite>(MAP_PICTURE);
	picture.setAnchor({});
	// Spots and effects are given in map coordinates, so the picture needs the size of the map for
	// them to match what is painted on it.
	picture.stretchTo(map->size());

	readVisitorSpots(*map);
	addMapEffects(*map);
	createPlaces();
}

void CampUI::addMapEffects(const TileMap &map)
{
	const auto *group = map.findGroup("effects");
	if(!group)
		return;
	for(auto &object : group->objects) {
		// The name of the object in the map is the number of the effect. atoi returns 0 for a name
		// that doesn't begin with a number.
		const auto effect = SceneEffect::create(std::atoi(object.name.c_str()), {.removes = false});
		effect->setPosition(object.at);
		// The lower something stands, the further in front it is drawn: y 50 gives depth -50,
		// which is in front of depth -200 for y 200. addFigure uses the same rule, so effects and
		// people overlap correctly.
		node("nodeVisitors").add(effect, -object.at.y);
	}
}

// The layout contains a node for each field and stable, sorted by type. The names of their handlers end with type and
// id.
void CampUI::createPlaces()
{
	for(Node *typeNode : node("nodeFacilities").children())
		for(Node *slot : typeNode->children()) {
			const int type = typeNode->tag, id = slot->tag;
			CampPlace &place = slot->addNew<CampPlace>(FacilityType::Value(type), id);
			place.setDepth(-1); // behind the slot's button
			places[{type, id}] = &place;
			// Type 2 and id 3 give "menuItemClickFacility23". The names stay distinct only while
			// ids are below 10, since type 1 with id 12 would give 22, just like type 2 with id 2.
			on("menuItemClickFacility" + std::to_string(type * 10 + id), [&place] { place.onTapped(); });
		}
}

void CampUI::readVisitorSpots(const TileMap &map)
{
	if(const auto *group = map.findGroup("objs"))
		for(auto &object : group->objects)
			spots.push_back(object.at);
	// The division drops an incomplete last row: with three columns, 11 spots make 3 rows, which
	// leaves 2 for visitors. Without spots the result would be -1, hence the max.
	const int rowCount = spots.size() / VisitorSpots::COLUMNS;
	yard = VisitorSpots(std::max(0, rowCount - 1)); // the NPCs stand in the first row
}

CampPlace *CampUI::findPlace(int type, int id) const
{
	const auto it = places.find({type, id});
	return it == places.end() ? nullptr : it->second;
}

// Only the first closed field and the first closed stable can be opened.
void CampUI::showFacilities()
{
	// `places` is sorted by type and then id, so one remembered type is enough. If fields 3 and 4
	// are both closed, field 3 sets this variable and field 4 then finds its own type in it. The
	// start value 0 must not be a real type.
	int lastClosedType = 0;
	for(auto &[typeAndId, place] : places) {
		const auto [type, id] = typeAndId;
		const auto *facility = camp().findFacility(type, id);
		// A place without a record is locked. It doesn't count as closed, so it never uses up the
		// one place per type that can be opened.
		if(!facility) {
			place->showLocked();
			continue;
		}

		const bool isClosed = facility->state == FacilityState::CAMP_FACILITY_STATE_NOT_OPENED;
		const bool isFirstClosed = isClosed && lastClosedType != type;
		place->showFacility(*facility, isFirstClosed);
		if(isClosed)
			lastClosedType = type;
	}
}

void CampUI::showFacilityActivateSuccessEffect(FacilityType::Value type, int id, const std::function<void()> &onDone)
{
	CampUI *screen = getBuiltInstance();
	CampPlace *place = screen ? screen->findPlace(type, id) : nullptr;
	// `onDone` isn't called in this case, so callers can't count on it for work that must happen.
	if(!place)
		return;
	place->playOpenedEffect();
	onDone();
}

// ---------------------------------------------------------------- the header

void CampUI::showHeader()
{
	node<Label>("ttfCampLv").setText(std::to_string(camp().get_camp_lv()));
	showExperience();

	const CampLevelRow *levelRow = camp().getLevelRow();
	const int limit = levelRow ? levelRow->visitor_num_limit_simultaneously : 0;
	node<Label>("ttfVisitorCount").setText(std::to_string(camp().get_visitors().size()) + "/" + std::to_string(limit));
	countDown(node<Label>("ttfNextVisitorLeftTime"), camp().get_next_refresh_time(), format_time);
}

// At the highest level there is no experience to reach, so the bar is full.
void CampUI::showExperience()
{
	// The argument counts from the current level, so 1 asks for the row of the next one.
	const CampLevelRow *nextLevel = camp().getLevelRow(1);
	const int exp = camp().get_camp_exp(), neededExp = nextLevel ? nextLevel->exp : 0;
	auto &label = node<Label>("ttfCampExp");
	auto &bar = node<Gauge>("sprCampExp");
	// This also keeps the division below from dividing by zero. With 30 of 120 points the bar
	// shows 25 percent; the float factor prevents an integer division.
	if(neededExp) {
		label.setText(std::to_string(exp) + "/" + std::to_string(neededExp));
		bar.setPercent(100.f * exp / neededExp);
	} else {
		label.setText(std::to_string(exp));
		bar.setPercent(100);
	}
}

void CampUI::showCampWarStatus()
{
	const auto &war = the<CampWarController>();
	const auto secondsLeft = war.get_exploit_left_time();
	node<Label>("ttfExploitLeftTime").setText(format_time(secondsLeft));
	node("nodeExploit").setVisible(secondsLeft > 0);
	node("sprCampWarNotice").setVisible(war.has_rewards() || war.has_unread_report());
}

void CampUI::incomeEffect(int)
{
	constexpr int INCOME_EFFECT = 51, PLACE_TAG = 1;
	CampUI *screen = getBuiltInstance();
	if(!screen)
		return;
	Node &incomeNode = screen->node("incomeNode");
	const auto coins = SceneEffect::create(INCOME_EFFECT, {.movement = "stand"});
	// The layout marks the position with a tagged child. Without it, the effect plays at its
	// default position in the node.
	if(const Node *place = incomeNode.findChild(PLACE_TAG))
		coins->setPosition(place->position());
	incomeNode.add(coins);
}

void CampUI::askToBuyVisitors()
{
	constexpr int PRICE = 10;
	if(the<GameSocket>().isReplyPending(
		   BarracksVisitorsCalled::command)) // the visitors of the last purchase haven't arrived yet
		return;

	const CampLevelRow *levelRow = camp().getLevelRow();
	int count = 0;
	if(levelRow)
		count = countBuyableVisitors(levelRow->visitor_num_limit_simultaneously, camp().get_visitors().size());
	// The count is also zero when the current level has no row, so nothing can be bought then
	// either.
	if(!count)
		return showFailMsg(text("camp.refresh_visitors_full"));

	// The flag belongs to the controller, so its value outlasts this screen.
	showUseGoldAlert({.goldNum = PRICE,
					  .content = text("camp.activate_refresh_use_gold", PRICE, count),
					  .buy = [] { camp().refresh_visitors_by_gold(); },
					  .notPrompt = &camp().refreshNotPrompt});
}

// ---------------------------------------------------------------- people in the yard

std::shared_ptr<CampFigure> CampUI::addFigure(int resId, Vec2 position, std::function<void()> onTapped)
{
	const auto figure = CampFigure::create(resId, position, std::move(onTapped));
	// The depth follows from the starting position, so a visitor who walks in is added with the
	// depth of the gate.
	node("nodeVisitors").add(figure, -position.y);
	return figure;
}

void CampUI::showNpcs()
{
	for(auto &npc : NPCS) {
		const bool hasPlace = node("nodeNpcs").findChild(npc.slot) && int(spots.size()) >= npc.slot;
		// The handler may keep a reference to `npc` because NPCS exists as long as the program
		// runs. Slots count from one, hence the index minus one.
		if(hasPlace)
			npcs[npc.slot] = addFigure(npc.resId, spots[npc.slot - 1], [&npc] { the<Screens>().show(npc.screen); });
	}
}

void CampUI::showNpcSigns()
{
	// NPCs without a place were never added. Using [] instead of find would insert a null figure
	// for them.
	const auto manager = npcs.find(MANAGER);
	if(manager != npcs.end()) {
		const bool hasRewards = camp().has_management_rewards();
		manager->second->showSign(managerSignFrame(hasRewards), hasRewards);
	}

	const auto bank = npcs.find(BANK);
	if(bank != npcs.end()) {
		const bool hasFreeTrade = camp().get_exchange_times() == 0;
		bank->second->showSign(hasFreeTrade ? "by_mianfeitongqian.png" : "by_qianzhuang.png");
	}
}

void CampUI::addVisitor(const DATA_CAMP_VISITOR &visitor, bool walksIn)
{
	const CampVisitorResRow *figures = the<CampCfg>().getVisitorFigures(visitor.type);
	if(!figures || figures->res_ids.empty())
		return ccerr("[Camp]: no figure for visitor type %d", visitor.type);
	// This has to happen before a spot is drawn. Otherwise the entry would be overwritten below,
	// and the old figure's spot would stay taken for good.
	if(const auto oldFigure = takeVisitorFigure(visitor.id)) // the previous visitor with this id has left
		oldFigure->remove();

	auto &random = the<ShowRandom>();
	const auto spot = yard.takeRandomSpot(random);
	// With three columns, row 1 and column 1 give index 3, the fourth spot and the first one after
	// the NPCs.
	const size_t spotIndex = spot.row * VisitorSpots::COLUMNS + spot.column - 1; // after the row of the NPCs
	const Vec2 destination = spotIndex < spots.size() ? spots[spotIndex] : GATE; // the map may have no spots
	const int resId = figures->res_ids[random.fromOneTo(figures->res_ids.size()) - 1];
	const auto figure =
		addFigure(resId, walksIn ? GATE : destination, [this, id = visitor.id] { onVisitorTapped(id); });
	figure->tapArea().name = "visitor" + std::to_string(visitor.id);
	// takeVisitorFigure reads the spot from the figure to free it.
	figure->spot = spot;
	figure->showSign(visitorSignFrame(visitor.type));
	if(walksIn)
		figure->walkTo(destination);
	visitorFigures[visitor.id] = figure;
}

// Removes a visitor from the list and frees the place. The caller decides what happens to the figure.
std::shared_ptr<CampFigure> CampUI::takeVisitorFigure(int visitorId)
{
	const auto it = visitorFigures.find(visitorId);
	if(it == visitorFigures.end())
		return nullptr;
	// This copy keeps the figure alive after its entry is erased, so that the caller can still let
	// it walk away.
	const auto figure = it->second;
	yard.freeSpot(figure->spot);
	visitorFigures.erase(it);
	return figure;
}

void CampUI::onVisitorTapped(int visitorId)
{
	// Merchants and soldiers need more from the player before they can go, so the tap first asks
	// for the investment or opens the gamble dialog. The others are assigned at once. None of
	// these branches touches the figure; that waits for onVisitorAssigned.
	const DATA_CAMP_VISITOR *visitor = camp().get_visitor_by_id(visitorId);
	if(visitor && visitor->type == VISITOR_TYPE_MERCHANT)
		camp().query_visitor_investment(visitorId);
	else if(visitor && visitor->type == VISITOR_TYPE_SOLDIER)
		CampGambleUI::showDlg(*visitor);
	else
		camp().assign_visitor(visitorId);
}

// The visitor walks to a field or stable to work there, or leaves through the gate.
void CampUI::onVisitorAssigned(const BarracksVisitorLeft &reply)
{
	const DATA_CAMP_VISITOR *visitor = camp().get_visitor_by_id(reply.visitor_id);
	// sendVisitorAway uses the figure without a check, so the figure must be known to exist here.
	if(!visitor || !visitorFigures.contains(reply.visitor_id))
		return;
	const bool isRecruit = visitor->type == VISITOR_TYPE_RECRUIT, isRider = visitor->type == VISITOR_TYPE_RIDER;
	if(!isRecruit && !isRider)
		return sendVisitorAway(reply.visitor_id, GATE);

	const auto type = isRecruit ? FacilityType::FACILITY_TYPE_FIELD : FacilityType::FACILITY_TYPE_STABLE;
	CampPlace *place = findPlace(type, reply.facility_id);
	if(!place)
		return ccerr("[Camp]:Can't find facility node for visitor type %d, facility id %d", visitor->type,
					 reply.facility_id);
	// Figures are children of nodeVisitors while the place hangs in another branch of the tree, so
	// its origin is converted by way of world coordinates.
	const Vec2 destination = node("nodeVisitors").worldToLocal(place->localToWorld({}));
	// The callback runs when the walk ends, long after `reply` is gone, so it takes copies of the
	// type and id.
	sendVisitorAway(reply.visitor_id, destination,
					[place, type, id = reply.facility_id] { startWork(*place, type, id); });
}

void CampUI::startWork(CampPlace &place, FacilityType::Value type, int facilityId)
{
	constexpr int16_t WORK_SECONDS = 600; // the server reports when the work is really done
	DATA_CAMP_FACILITY *facility = camp().findFacility(type, facilityId);
	if(!facility)
		return;
	facility->cd = WORK_SECONDS;
	facility->state = FacilityState::CAMP_FACILITY_STATE_CD;
	place.showFacility(*facility, CANT_OPEN);
}

void CampUI::sendVisitorAway(int visitorId, Vec2 destination, std::function<void()> onArrived)
{
	// The spot is free as soon as the visitor sets off. The visitor must be removed before the
	// event is triggered, because the header counts the visitors: 5/8 becomes 4/8. Pointers to the
	// visitor's record must not be used after this.
	const auto figure = takeVisitorFigure(visitorId);
	camp().remove_visitor(visitorId);
	the<Event>().Trigger(ON_CAMP_GENERAL_INFO_UPDATE);
	figure->walkAwayTo(destination, std::move(onArrived));
}

// For the tutorial: finds a recruit, a rider or a vagrant, and moves that visitor to a place that is always visible.
// The other visitors are hidden as long as the tutorial keeps calling this function.
Node *CampUI::findTutorialTarget(const std::string &target)
{
	constexpr Vec2 ALWAYS_VISIBLE_PLACE{600, 120};
	constexpr int SHOW_OTHERS_TAG = 1; // tag of the action that shows the other visitors again
	constexpr double SECONDS_UNTIL_OTHERS = 0.5;

	const auto wantedType = getTutorialVisitorType(target);
	const auto found = std::ranges::find_if(visitorFigures, [=](auto &entry) {
		const DATA_CAMP_VISITOR *visitor = camp().get_visitor_by_id(entry.first);
		return visitor && visitor->type == wantedType;
	});
	if(found == visitorFigures.end())
		return nullptr;

	const auto setOthersVisible = [this, foundId = found->first](bool isVisible) {
		// Goes through the current figures on each call, so visitors who came or left during the
		// wait cause no trouble.
		for(auto &[id, figure] : visitorFigures)
			figure->setVisible(isVisible || id == foundId);
	};
	setOthersVisible(false);
	found->second->setPosition(ALWAYS_VISIBLE_PLACE);
	Node &visitorsNode = node("nodeVisitors");
	// Each call restarts the wait. The others therefore reappear half a second after the last
	// call, and not in between.
	visitorsNode.stopActionsWithTag(SHOW_OTHERS_TAG);
	visitorsNode.run(sequence(wait(SECONDS_UNTIL_OTHERS), call([=] { setOthersVisible(true); })), SHOW_OTHERS_TAG);
	return &found->second->tapArea();
}
