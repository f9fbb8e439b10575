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
constexpr const char *MAP = "map/41990001.tmx", *YARD = "map/41990001.jpg";
constexpr Vec2 GATE{-100, 200};

const char *visitorSignFrame(VisitorType::Value type)
{
	switch(type) {
	case VISITOR_TYPE_RECRUIT: return "by_xinbing.png";
	case VISITOR_TYPE_RIDER: return "by_qibing.png";
	case VISITOR_TYPE_SOLDIER: return "by_dudaxiao.png";
	case VISITOR_TYPE_MERCHANT: return "by_touzi.png";
	default: return "by_tongqian.png";
	}
}

// The NPCs in the first row and their screens. The layout has no place for the second NPC, the pedlar.
constexpr struct {
	int slot, resId;
	const char *screen;
} NPCS[] = {{1, 42020101, "CampBankUI"}, {2, 42020102, "CampBusinessUI"}, {3, 42020103, "CampManagerUI"}};
enum { BANK = 1, MANAGER = 3 };
}

std::vector<int> CampUI::onPullData()
{
	camp().query_camp_visitor_num();
	camp().query_camp_info();
	return replyCommandNumbers<SCMD45001>();
}

void CampUI::initUI()
{
	createMap();
	showBalance(node<Label>("ttfCoin"), node("nodeCoin"), RewardType::eCoin);
	showBalance(node<Label>("ttfGold"), node("nodeGold"), RewardType::eGold);
	onButton("menuItemRefreshUseGold", [this] { askToBuyVisitors(); });
	onButton("showAbout", [] { CampAboutUI::showDlg(); });
	onButton("menuItemEnterCampWar", [] { the<CampWarController>().enter_camp_war(); });
	showNpcs();
	subscribeToCampEvents();
	showCampWarStatus();
	node("ttfExploitLeftTime").run(forever(sequence(wait(1), call([this] { showCampWarStatus(); }))));
	hideTownWhileOpen();
}

void CampUI::destroy(bool)
{
	camp().query_camp_visitor_num();
}

void CampUI::subscribeToCampEvents()
{
	auto &events = the<Event>();
	keepSubscription(events.Register(ON_CAMP_GENERAL_INFO_UPDATE, [this] { showHeader(); }));
	keepSubscription(events.Register(ON_CAMP_VISITOR_ARRIVE, [this](const std::vector<DATA_CAMP_VISITOR> &come) {
		for(const DATA_CAMP_VISITOR &guest : come)
			addVisitor(guest, true);
	}));
	keepSubscription(
		events.Register(ON_CAMP_VISITOR_ASSIGNED_SUCCESS, [this](const SCMD45002 &told) { onVisitorAssigned(told); }));
	keepSubscription(events.Register(ON_CAMP_FACILITY_INFO_UPDATE, [this](const DATA_CAMP_FACILITY &its, bool mayOpen) {
		if(CampPlace *place = findPlace(its.type, its.id))
			place->showFacility(its, mayOpen);
		else
			ccerr("[Camp]: Can't find facilities Node for type %d, id %d", its.type, its.id);
	}));
	keepSubscription(events.Register(ON_CAMP_UPGRADE_SUCCESS, [this] { CampGrownPanel::showOn(*dialog()); }));
	keepSubscription(events.Register(ON_CAMP_NPC_STATE_CHANGE, [this] { showNpcSigns(); }));
	keepSubscription(events.Register(ON_CHECK_NOTICE_UPDATE, [this] { showCampWarStatus(); }));
}

void CampUI::refresh()
{
	while(!visitorFigures.empty())
		takeVisitorFigure(visitorFigures.begin()->first)->remove();
	for(auto &[id, guest] : camp().get_visitors())
		addVisitor(guest, false);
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
	view.container().setScale(view.size().height / map->size().height);
	auto &picture = node("nodeBG").addNew<Sprite>(YARD);
	picture.setAnchor({});
	picture.stretchTo(map->size());
	readVisitorSpots(*map);
	if(const auto *effects = map->findGroup("effects"))
		for(auto &it : effects->objects) {
			const auto effect = SceneEffect::create(std::atoi(it.name.c_str()), {.removes = false});
			effect->setPosition(it.at);
			node("nodeVisitors").add(effect, -it.at.y);
		}
	for(Node *kind : node("nodeFacilities").children())
		for(Node *slot : kind->children()) {
			const auto type = FacilityType::Value(kind->tag);
			CampPlace &place = slot->addNew<CampPlace>(type, slot->tag);
			place.setDepth(-1); // behind the slot's button
			places[{kind->tag, slot->tag}] = &place;
			on("menuItemClickFacility" + std::to_string(kind->tag * 10 + slot->tag), [&place] { place.onTapped(); });
		}
}

void CampUI::readVisitorSpots(const TileMap &map)
{
	if(const auto *group = map.findGroup("objs"))
		for(auto &it : group->objects)
			spots.push_back(it.at);
	yard = VisitorSpots(std::max<int>(0, spots.size() / VisitorSpots::COLUMNS - 1));
}

CampPlace *CampUI::findPlace(int type, int id) const
{
	const auto it = places.find({type, id});
	return it == places.end() ? nullptr : it->second;
}

// Only the first closed field and the first closed stable can be opened.
void CampUI::showFacilities()
{
	int waits = 0; // type of the closed place that this loop found last
	for(auto &[key, place] : places) {
		const auto *its = camp().findFacility(key.first, key.second);
		const bool closed = its && its->state == FacilityState::CAMP_FACILITY_STATE_NOT_OPENED;
		if(its)
			place->showFacility(*its, closed && waits != key.first);
		else
			place->showLocked();
		if(closed)
			waits = key.first;
	}
}

void CampUI::showFacilityActivateSuccessEffect(FacilityType::Value type, int id, const std::function<void()> &onDone)
{
	CampUI *open = getBuiltInstance();
	CampPlace *place = open ? open->findPlace(type, id) : nullptr;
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
	const CampLevelRow *row = camp().getLevelRow();
	const int limit = row ? row->visitor_num_limit_simultaneously : 0;
	node<Label>("ttfVisitorCount").setText(std::to_string(camp().get_visitors().size()) + "/" + std::to_string(limit));
	countDown(node<Label>("ttfNextVisitorLeftTime"), camp().get_next_refresh_time(), format_time);
}

// At the highest level there is no experience to reach, so the bar is full.
void CampUI::showExperience()
{
	const CampLevelRow *next = camp().getLevelRow(1);
	const int exp = camp().get_camp_exp(), needed = next ? next->exp : 0;
	node<Label>("ttfCampExp").setText(std::to_string(exp) + (needed ? "/" + std::to_string(needed) : ""));
	node<Gauge>("sprCampExp").setPercent(needed ? 100.f * exp / needed : 100);
}

void CampUI::showCampWarStatus()
{
	const auto &war = the<CampWarController>();
	const auto left = war.get_exploit_left_time();
	node<Label>("ttfExploitLeftTime").setText(format_time(left));
	node("nodeExploit").setVisible(left > 0);
	node("sprCampWarNotice").setVisible(war.has_rewards() || war.has_unread_report());
}

void CampUI::incomeEffect(int)
{
	constexpr int INCOME = 51;
	CampUI *open = getBuiltInstance();
	if(!open)
		return;
	Node &place = open->node("incomeNode");
	const auto coins = SceneEffect::create(INCOME, {.movement = "stand"});
	if(const Node *at = place.findChild(1))
		coins->setPosition(at->position());
	place.add(coins);
}

void CampUI::askToBuyVisitors()
{
	constexpr int GOLD = 10;
	if(the<GameSocket>().isReplyPending(SCMD45007::command)) // the visitors of the last purchase haven't arrived yet
		return;
	const CampLevelRow *row = camp().getLevelRow();
	const int count =
		row ? countBuyableVisitors(row->visitor_num_limit_simultaneously, camp().get_visitors().size()) : 0;
	if(!count)
		return showFailMsg(text("camp.refresh_visitors_full"));
	showUseGoldAlert({.goldNum = GOLD,
					  .content = text("camp.activate_refresh_use_gold", GOLD, count),
					  .buy = [] { camp().refresh_visitors_by_gold(); },
					  .notPrompt = &camp().refreshNotPrompt});
}

// ---------------------------------------------------------------- people in the yard

CampFigure &CampUI::addFigure(int resId, Vec2 at, std::function<void()> onTapped)
{
	const auto figure = CampFigure::create(resId, at, std::move(onTapped));
	node("nodeVisitors").add(figure, -at.y);
	return *figure;
}

void CampUI::showNpcs()
{
	for(auto &npc : NPCS)
		if(node("nodeNpcs").findChild(npc.slot) && int(spots.size()) >= npc.slot)
			npcs[npc.slot] = std::static_pointer_cast<CampFigure>(addFigure(npc.resId, spots[npc.slot - 1], [&npc] {
																	  the<Screens>().show(npc.screen);
																  }).shared_from_this());
}

void CampUI::showNpcSigns()
{
	if(const auto it = npcs.find(MANAGER); it != npcs.end()) {
		const bool pays = camp().has_management_rewards();
		it->second->showSign(pays				? "by_kelingjiang.png"
							 : camp().is_auto() ? "by_tuoguanzhong.png"
												: "by_ketuoguan.png",
							 pays);
	}
	if(const auto it = npcs.find(BANK); it != npcs.end())
		it->second->showSign(camp().get_exchange_times() ? "by_qianzhuang.png" : "by_mianfeitongqian.png");
}

void CampUI::addVisitor(const DATA_CAMP_VISITOR &visitor, bool walksIn)
{
	const CampVisitorResRow *looks = the<CampCfg>().getVisitorFigures(visitor.type);
	if(!looks || looks->res_ids.empty())
		return ccerr("[Camp]: no figure for visitor type %d", visitor.type);
	if(const auto before = takeVisitorFigure(visitor.id)) // the previous visitor with this id has left
		before->remove();
	auto &random = the<ShowRandom>();
	const auto spot = yard.takeRandomSpot(random);
	const size_t number = spot.row * VisitorSpots::COLUMNS + spot.column - 1;
	const Vec2 at = number < spots.size() ? spots[number] : GATE;
	CampFigure &figure = addFigure(looks->res_ids[random.fromOneTo(looks->res_ids.size()) - 1], walksIn ? GATE : at,
								   [this, id = visitor.id] { onVisitorTapped(id); });
	figure.tapArea().name = "visitor" + std::to_string(visitor.id);
	figure.spot = spot;
	figure.showSign(visitorSignFrame(visitor.type));
	if(walksIn)
		figure.walkTo(at);
	visitorFigures[visitor.id] = std::static_pointer_cast<CampFigure>(figure.shared_from_this());
}

// Removes a visitor from the list and frees the place. The caller decides what happens to the figure.
std::shared_ptr<CampFigure> CampUI::takeVisitorFigure(int visitorId)
{
	const auto it = visitorFigures.find(visitorId);
	if(it == visitorFigures.end())
		return nullptr;
	const auto figure = it->second;
	yard.freeSpot(figure->spot);
	visitorFigures.erase(it);
	return figure;
}

void CampUI::onVisitorTapped(int id)
{
	const DATA_CAMP_VISITOR *visitorId = camp().get_visitor_by_id(id);
	if(visitorId && visitorId->type == VISITOR_TYPE_MERCHANT)
		camp().query_visitor_investment(id);
	else if(visitorId && visitorId->type == VISITOR_TYPE_SOLDIER)
		CampGambleUI::showDlg(*visitorId);
	else
		camp().assign_visitor(id);
}

// The visitor walks to a field or stable to work there, or leaves through the gate.
void CampUI::onVisitorAssigned(const SCMD45002 &reply)
{
	constexpr int16_t WORKS = 600; // seconds; the server reports when the work is really done
	const DATA_CAMP_VISITOR *guest = camp().get_visitor_by_id(reply.visitor_id);
	if(!guest || !visitorFigures.contains(reply.visitor_id))
		return;
	if(guest->type != VISITOR_TYPE_RECRUIT && guest->type != VISITOR_TYPE_RIDER)
		return sendVisitorAway(reply.visitor_id, GATE);
	const auto type =
		guest->type == VISITOR_TYPE_RECRUIT ? FacilityType::FACILITY_TYPE_FIELD : FacilityType::FACILITY_TYPE_STABLE;
	CampPlace *place = findPlace(type, reply.facility_id);
	if(!place)
		return ccerr("[Camp]:Can't find facility node for visitor type %d, facility id %d", guest->type,
					 reply.facility_id);
	Node &yard = node("nodeVisitors");
	sendVisitorAway(reply.visitor_id, yard.worldToLocal(place->localToWorld({})),
					[place, type, id = reply.facility_id] {
						DATA_CAMP_FACILITY *its = camp().findFacility(type, id);
						if(!its)
							return;
						its->cd = WORKS;
						its->state = FacilityState::CAMP_FACILITY_STATE_CD;
						place->showFacility(*its, false);
					});
}

void CampUI::sendVisitorAway(int visitorId, Vec2 to, std::function<void()> onArrived)
{
	const auto figure = takeVisitorFigure(visitorId);
	camp().remove_visitor(visitorId);
	the<Event>().Trigger(ON_CAMP_GENERAL_INFO_UPDATE);
	figure->walkAwayTo(to, std::move(onArrived));
}

// For the tutorial: finds a recruit, a rider or a vagrant, and moves that visitor to a place that is always visible.
// The other visitors are hidden as long as the tutorial keeps calling this function.
Node *CampUI::findTutorialTarget(const std::string &guest)
{
	constexpr Vec2 IN_SIGHT{600, 120};
	constexpr int ALONE = 1; // tag of the action that shows the other visitors again
	constexpr double AFTERWARDS = 0.5;
	const auto wanted = guest == "visitor1"	  ? VISITOR_TYPE_RECRUIT
						: guest == "visitor2" ? VISITOR_TYPE_RIDER
											  : VISITOR_TYPE_VAGRANT;
	const auto him = std::ranges::find_if(visitorFigures, [=](auto &it) {
		const DATA_CAMP_VISITOR *its = camp().get_visitor_by_id(it.first);
		return its && its->type == wanted;
	});
	if(him == visitorFigures.end())
		return nullptr;
	const auto showOthers = [this, him = him->first](bool on) {
		for(auto &[id, figure] : visitorFigures)
			figure->setVisible(on || id == him);
	};
	showOthers(false);
	him->second->setPosition(IN_SIGHT);
	Node &yard = node("nodeVisitors");
	yard.stopActionsWithTag(ALONE);
	yard.run(sequence(wait(AFTERWARDS), call([=] { showOthers(true); })), ALONE);
	return &him->second->tapArea();
}
