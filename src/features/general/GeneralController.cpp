/*
 * Keeps the records of the player's generals in step with the server and tells the client about
 * changes. start registers the handlers, so it must run before replies arrive. The request
 * functions only send messages; the records change when a reply comes, first the data and then the
 * events, so that listeners read new values. The upgrade checks combine these records with the
 * config tables, the bag and the hero's coins and level. `onCamp` is held apart from the map and
 * is what gets placed when a scene is entered.
 */
#include "features/general/GeneralController.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/SceneCfg.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/Theatre.h"
#include "features/general/AssistGeneral.h"
#include "features/general/GeneralDetailUI.h"
#include "features/general/GeneralListUI.h"
#include "features/general/GeneralUI.h"
#include "features/pack/PackController.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "scene/SceneEvents.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include "ui/SuccessEffect.h"
#include "ui/UnwantedTaps.h"

namespace {
template <class Check> bool isAnyGeneral(Check check)
{
	// Goes through the whole table, including generals the player doesn't have, and stops at the
	// first match.
	const auto &generals = the<GeneralCfg>().all();
	return std::any_of(generals.begin(), generals.end(), [&](auto &general) { return check(general.first); });
}

// Returns how many levels a general gains with `exp`. `neededExp` is what the next level needs.
int countGainedLevels(int exp, int level, int64_t neededExp)
{
	const auto &table = the<GeneralCfg>();
	int gainedLevels = 0;
	// Level 10 with 250 exp, where level 11 needs 100, 12 needs 120 and 13 needs 150: the sums are
	// 100, 220 and 370, so the result is 2. The sum is 64 bits wide because it can grow over many
	// levels.
	while(neededExp <= exp) {
		gainedLevels++;
		const GeneralUpgradeRow *nextLevel = table.get_base_upgrade(level + gainedLevels + 1);
		// The table ends here, so the level just counted is the highest one.
		if(!nextLevel)
			break;
		neededExp += nextLevel->exp_required;
	}
	return gainedLevels;
}
}

GeneralExpBook parseGeneralExpBookOtherData(const std::vector<int> &numbers)
{
	// Missing numbers count as 0: {500} gives 500 exp at no cost.
	const auto getNumber = [&](size_t index) { return index < numbers.size() ? numbers[index] : 0; };
	return {.exp = getNumber(0), .coin = getNumber(1)};
}

void GeneralController::start()
{
	auto &screens = the<Screens>();
	screens.registerScreen<GeneralUI>();
	screens.registerScreen<GeneralListUI>();
	the<Functions>().registerCallbacks(FunctionIDS::General, {.anythingToDo = [this] { return isGeneralAnyCanDo(); }});
	sceneSubscription = the<Event>().Register(ON_ENTER_SCENE, [this](int64_t scene) { placeGeneralInScene(scene); });

	auto &socket = the<GameSocket>();
	socket.on<GeneralList>([this](const GeneralList &reply) {
		// The reply is the complete list, so the old records are dropped first. This ends the life
		// of all pointers from get_general_info.
		data = {{}, reply.total_add_power, reply.total_add_ba};
		for(auto &info : reply.infos)
			data.general_infos[info.base_id] = info;
		the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
	});
	socket.on<FightingGeneral>([this](const FightingGeneral &reply) { onCamp = reply.info; });
	subscribeToUpgrade<GeneralFed>(ON_GENERAL_UPGRADE_SUCCESS, "shengji_success");
	subscribeToUpgrade<GeneralStarUpgraded>(ON_GENERAL_UPSTAR_SUCCESS, "shengxing_success");
	subscribeToUpgrade<GeneralRecruited>(ON_GENERAL_ACTIVATE_SUCCESS, "activate_success");
	socket.on<FightingGeneralSet>([this](const FightingGeneralSet &reply) { onFightingGeneralChanged(reply); });
}

// ---------------------------------------------------------------- messages from the server

template <class Reply>
void GeneralController::subscribeToUpgrade(EventName<> successEvent, const char *successAnimation)
{
	// The lambda keeps the pointer and not a copy of the text, so `successAnimation` must outlive
	// the subscription, as a string literal does.
	the<GameSocket>().on<Reply>([this, successEvent, successAnimation](const Reply &reply) {
		if(!reportResult(reply))
			return;
		// Adds a newly recruited general or replaces the record of a known one. The totals cover
		// all generals and come with each such reply.
		data.general_infos[reply.new_info.base_id] = reply.new_info;
		data.total_add_power = reply.total_add_power;
		data.total_add_ba = reply.total_add_ba;

		the<Event>().Trigger(successEvent);
		the<Event>().Trigger(ON_GENERAL_INFO_UPDATE);
		// The bag was updated before this reply arrived. Check again, now with the general's new data.
		the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
		playSuccessAnimation(successAnimation);
	});
}

// Only one general at a time fights beside the hero.
void GeneralController::onFightingGeneralChanged(const FightingGeneralSet &reply)
{
	if(!reportResult(reply))
		return;

	const bool fightsNow = reply.type == 1;
	// If general 3 fights and the reply sets type 1 for general 5, then 5 gets 1 and 3 gets 0.
	// When a general is withdrawn, the others keep their values.
	for(auto &[id, info] : data.general_infos)
		if(id == reply.base_general_id)
			info.fight = reply.type;
		else if(fightsNow)
			info.fight = 0;

	the<Event>().Trigger(ON_GENERAL_INFO_UPDATE);
	the<Event>().Trigger(ON_GENERAL_GETREADY_SUCCESS);
	ignoreImpatientTap(*the<Theatre>().stage()); // a late second tap would undo the first one
	showMsg(text("general.msg_13504_ret_0"));
}

void GeneralController::placeGeneralInScene(int64_t scene) const
{
	const SceneRow *row = the<SceneCfg>().get(scene);
	if(row && onCamp)
		placeAssistGeneral(row->sceneType, *onCamp);
}

// ---------------------------------------------------------------- requests to the server

void GeneralController::query_info()
{
	the<GameSocket>().send(RequestGenerals{});
}
void GeneralController::query_on_camp_general()
{
	the<GameSocket>().send(RequestFightingGeneral{});
}
void GeneralController::general_upgrade(ObjId general, const std::vector<DATA_REWARD_ITEM> &books)
{
	// Requests that change something go through sendUnlessRepeated, while the two queries above
	// use plain send.
	the<GameSocket>().sendUnlessRepeated(FeedGeneral{general, books});
}
void GeneralController::general_upstar(ObjId general)
{
	the<GameSocket>().sendUnlessRepeated(UpgradeGeneralStar{general});
}
void GeneralController::general_get_ready(ObjId general, bool fights)
{
	the<GameSocket>().sendUnlessRepeated(SetFightingGeneral{general, fights});
}
void GeneralController::general_activate(int id)
{
	// Takes the id of the table row, because a general who isn't recruited yet has no ObjId from
	// the server.
	the<GameSocket>().sendUnlessRepeated(RecruitGeneral{id});
}

// ---------------------------------------------------------------- the player's generals and their possible upgrades

const GeneralInfo *GeneralController::get_general_info(int id) const
{
	// Uses find because operator[] would add an empty record, which get_activated_general_num
	// would count.
	const auto info = data.general_infos.find(id);
	return info == data.general_infos.end() ? nullptr : &info->second;
}

bool GeneralController::isGeneralCanUpStar(int id) const
{
	const GeneralRow *general = the<GeneralCfg>().get(id);
	if(!general)
		return false;
	const int ownedSpirits = the<PackController>().get_good_num_by_base_good_id(general->spirit_id);
	const GeneralInfo *info = get_general_info(id);
	// A record with 0 stars counts as not activated, just like a missing one.
	const bool isActivated = info && info->star_lv != 0;
	if(!isActivated)
		return ownedSpirits >= general->active_spirit_need; // the activation costs nothing else

	// There is no row after the highest star, so the answer is then false.
	const GeneralUpstarRow *nextStar = the<GeneralCfg>().get_base_upstar(info->star_lv + 1);
	if(!nextStar || ownedSpirits < nextStar->spirit_required)
		return false;
	// The player is only told about upgrades that leave some coins.
	return the<RoleController>().get_coin() > nextStar->coin_required;
}

bool GeneralController::isGeneralCanUpLv(int id) const
{
	const GeneralInfo *info = get_general_info(id);
	// Null both for a general the player doesn't have and for one at the highest level.
	const GeneralUpgradeRow *nextLevel = info ? the<GeneralCfg>().get_base_upgrade(info->lv + 1) : nullptr;
	if(!nextLevel)
		return false;

	// Exp gained since the last level counts: 300 required and 120 present leave 180.
	const int neededExp = nextLevel->exp_required - info->upgrade_exp;
	const auto &role = the<RoleController>();
	for(auto *item : the<PackController>().getGoodsListByType(GoodType::eGeneralGoods)) {
		const GoodsRow *goods = the<GoodsCfg>().get(item->goods_id);
		if(!goods || goods->subtype != GeneralGoods::BOOK)
			continue;
		const GeneralExpBook book = parseGeneralExpBookOtherData(goods->other_data);
		if(book.coin > role.get_coin())
			continue;

		// A general can't get a higher level than the hero.
		const int gainedLevels = countGainedLevels(book.exp, info->lv, neededExp);
		// Each kind of book is judged by a single copy. With a hero at level 20 and a general at
		// 19, a book worth one level is fine, but one worth two is skipped and the search goes on
		// to other books. A book that doesn't complete a level can't break the limit.
		if(gainedLevels == 0 || info->lv + gainedLevels <= role.get_lv())
			return true;
	}
	return false;
}

bool GeneralController::isAnyGeneralCanUpStar() const
{
	return isAnyGeneral([this](int id) { return isGeneralCanUpStar(id); });
}

bool GeneralController::isAnyGeneralCanUpLv() const
{
	return isAnyGeneral([this](int id) { return isGeneralCanUpLv(id); });
}

void GeneralController::use_general_goods(const GoodsRow &goods)
{
	if(goods.subtype == GeneralGoods::BOOK) {
		GeneralUI::showDlg();
		return;
	}

	const GeneralRow *general = the<GeneralCfg>().get_base_general_by_spirit_id(goods.id);
	if(goods.subtype != GeneralGoods::SPIRIT || !general)
		return;
	// The list and the details are opened from the callback, once GeneralUI has been built, so
	// that they follow it in this order.
	GeneralUI::showDlg(ScreenArg{.onBuilt = [general] {
		GeneralListUI::showDlg();
		GeneralDetailUI::showDlg(*general);
	}});
}
