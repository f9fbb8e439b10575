/*
 * Builds the list of places where equipment, fragments or mount gear can be obtained, and can show
 * it as an alert. getEquipSources() picks a list by goods type, and the helpers append rows from
 * the elite barriers, team barriers and shops. Each row carries the function and argument that
 * lead to its source. Marks are computed while the list is built, so an open alert keeps the state
 * of that moment.
 */
#include "features/equip/EquipSources.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/ChapterCfg.h"
#include "config/tables/MallCfg.h"
#include "config/tables/MultiCopyCfg.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/dungeon/Campaign.h"
#include "features/mall/Offer.h"
#include "features/role/RoleController.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Navigation.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int FRAGMENT_FROM_ALL_ELITES = 91220001; // every elite barrier drops it

using Sources = std::vector<EquipSource>;

EquipSource::Mark getSourceMark(int function, bool isReached)
{
	// Both conditions count: a barrier that the player has reached is still marked as closed while
	// its function is locked.
	const bool isOpen = isReached && the<RoleController>().is_function_open(function);
	return isOpen ? EquipSource::recommended : EquipSource::closed;
}

void addEliteBarriers(Sources &sources, int goodsType, int id)
{
	for(const BarrierRow *barrier : the<ChapterCfg>().getEliteBarriers(goodsType, id)) {
		const DATA_BARRIER_INFO *info = the<Campaign>().getBarrierInfo(barrier->chapter_id, barrier->id);
		// Barriers without campaign info are left out, not listed as closed.
		if(!info)
			continue;
		sources.push_back({text("equip.elite_dungeon_chapter") + barrier->name,
						   FunctionIDS::EliteDungeon,
						   {.number = barrier->id},
						   getSourceMark(FunctionIDS::EliteDungeon, info->enable == 1)});
	}
}

void addTeamBarriers(Sources &sources, int part)
{
	const auto &groups = the<MultiCopyCfg>().getAllGroup(); // one for each level
	for(const TeamBarrierRow *barrier : the<MultiCopyCfg>().getMultiCopyBarriersByEquipSubtype(part)) {
		// A group is recognized by the level of its first barrier, so groups must not be empty.
		// Positions count from 1: with groups for the levels 30, 40 and 50, a barrier of level 40
		// gives 2.
		const auto group = std::ranges::find(groups, barrier->lv, [](auto &it) { return it.front()->lv; });
		const int groupPosition = int(group - groups.begin()) + 1;
		const bool isLevelReached = the<RoleController>().get_lv() >= barrier->lv;
		sources.push_back({text("equip.multi_copy_chapter") + barrier->name,
						   FunctionIDS::TeamDungeon,
						   {.number = groupPosition},
						   getSourceMark(FunctionIDS::TeamDungeon, isLevelReached)});
	}
}

Sources getSourcesOfEquipment(int part)
{
	// Coats come from the arena shop alone, so the barrier tables aren't searched for them.
	if(part == EquipSubtype::eCloth)
		return {{text("equip.arena_mall"),
				 FunctionIDS::Mall,
				 {.number = MallType::TypeArenaMall},
				 EquipSource::recommended}};

	Sources sources;
	addEliteBarriers(sources, GoodType::eEquip, part);
	addTeamBarriers(sources, part);
	sources.push_back({text("equip.mall_2"), FunctionIDS::Mall});
	// A locked draw is omitted, whereas locked barriers stay in the list with a mark.
	if(the<RoleController>().is_function_open(FunctionIDS::Draw))
		sources.push_back({text("equip.draw"), FunctionIDS::Draw});
	return sources;
}

Sources getSourcesOfFragment(int goodsId)
{
	// One row without a barrier number stands for all elite barriers, which would otherwise fill
	// the list.
	if(goodsId == FRAGMENT_FROM_ALL_ELITES)
		return {{text("equip.elite_dungeon"), FunctionIDS::EliteDungeon, {}, EquipSource::recommended}};

	Sources sources;
	addEliteBarriers(sources, GoodType::eEquipFragment, goodsId);
	// The shop's type selects both the text and the page: type 3 reads "equip.mall_3". The goods
	// id goes along as the record.
	if(const ShopRow *shop = the<MallCfg>().getGoodsMallCfg(goodsId))
		sources.push_back({text("equip.mall_" + std::to_string(shop->shop_type)),
						   FunctionIDS::Mall,
						   {.number = shop->shop_type, .record = goodsId}});
	return sources;
}

std::string getMarkText(EquipSource::Mark mark)
{
	switch(mark) {
	case EquipSource::recommended: return text("equip.lack_of_equip_recommend");
	case EquipSource::closed: return text("equip.lack_of_equip_not_open");
	default: return "";
	}
}

void renderSource(ListItem &cell, const EquipSource &source)
{
	// The handler copies the source, because it runs on a tap, long after this call has returned.
	const auto onGoTo = [source](int, Node &) {
		if(source.mark == EquipSource::closed)
			return showFailMsg(text("barrier.barrier_not_enabled"));
		hideAlert();
		goToFunction(source.function, source.arg);
	};

	Layout &form = cell.load("ui/alert/lackOfResItem", {{"onGoTo", onGoTo}});
	form.node<Label>("ttfName").setText(text("equip.lack_of_equip_desc", source.name));

	auto &mark = form.node<Label>("ttfMark");
	mark.setText(getMarkText(source.mark));
	// Sources without a mark get red as well, which doesn't show because their text is empty.
	mark.setColor(colorOnLightBackground(source.mark == EquipSource::recommended ? Color::GREEN : Color::RED));
}
}

std::vector<EquipSource> getEquipSources(int goodsType, int id)
{
	switch(goodsType) {
	case GoodType::eEquip: return getSourcesOfEquipment(id);
	case GoodType::eEquipFragment: return getSourcesOfFragment(id);
	case GoodType::eMountEquip: return {{text("equip.mall_2"), FunctionIDS::Mall}};
	default: return {};
	}
}

void showLackOfEquipAlert(int goodsType, int id)
{
	constexpr int MOST_ROWS = 4;
	auto sources = getEquipSources(goodsType, id);
	// The height follows the number of sources within limits: none still gives 1 row, 3 give 3,
	// and 7 give 4. The size is read here, before the vector is moved into the list.
	const auto list =
		std::make_shared<List<EquipSource>>(ListOptions{.width = nodeListSize.width,
														.height = nodeListSize.height,
														.repeat_y = std::clamp<int>(sources.size(), 1, MOST_ROWS),
														.direction = DIRECTION_VERTICAL,
														.enable_click = false,
														.extra_height = nodeListExtraHeight});
	list->renderItemHandler = renderSource;
	list->set_data(std::move(sources));
	showAlert(AlertOK{.title = text("equip.get_equip"), .nodeListContent = list, .okBtnVisible = false});
}
