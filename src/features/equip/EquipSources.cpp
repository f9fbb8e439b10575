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
constexpr int ANY_ELITE_HAS = 91220001; // a fragment that every elite barrier drops

using Sources = std::vector<EquipSource>;

EquipSource::Mark getSourceMark(int function, bool reached)
{
	return reached && the<RoleController>().is_function_open(function) ? EquipSource::recommended : EquipSource::closed;
}

void addElite(Sources &sources, int goodsType, int id)
{
	for(const BarrierRow *barrier : the<ChapterCfg>().getEliteBarriers(goodsType, id))
		if(const DATA_BARRIER_INFO *info = the<Campaign>().getBarrierInfo(barrier->chapter_id, barrier->id))
			sources.push_back({text("equip.elite_dungeon_chapter") + barrier->name,
							   FunctionIDS::EliteDungeon,
							   {.number = barrier->id},
							   getSourceMark(FunctionIDS::EliteDungeon, info->enable == 1)});
}

void addTeams(Sources &sources, int part)
{
	const auto &levels = the<MultiCopyCfg>().getAllGroup();
	for(const TeamBarrierRow *barrier : the<MultiCopyCfg>().getMultiCopyBarriersByEquipSubtype(part)) {
		const auto its = std::ranges::find(levels, barrier->lv, [](auto &group) { return group.front()->lv; });
		sources.push_back({text("equip.multi_copy_chapter") + barrier->name,
						   FunctionIDS::TeamDungeon,
						   {.number = int(its - levels.begin()) + 1},
						   getSourceMark(FunctionIDS::TeamDungeon, the<RoleController>().get_lv() >= barrier->lv)});
	}
}

Sources getSourcesOfEquipment(int part)
{
	if(part == EquipSubtype::eCloth)
		return {{text("equip.arena_mall"),
				 FunctionIDS::Mall,
				 {.number = MallType::TypeArenaMall},
				 EquipSource::recommended}};
	Sources sources;
	addElite(sources, GoodType::eEquip, part);
	addTeams(sources, part);
	sources.push_back({text("equip.mall_2"), FunctionIDS::Mall});
	if(the<RoleController>().is_function_open(FunctionIDS::Draw))
		sources.push_back({text("equip.draw"), FunctionIDS::Draw});
	return sources;
}

Sources getSourcesOfFragment(int goodsId)
{
	if(goodsId == ANY_ELITE_HAS)
		return {{text("equip.elite_dungeon"), FunctionIDS::EliteDungeon, {}, EquipSource::recommended}};
	Sources sources;
	addElite(sources, GoodType::eEquipFragment, goodsId);
	if(const ShopRow *shop = the<MallCfg>().getGoodsMallCfg(goodsId))
		sources.push_back({text("equip.mall_" + std::to_string(shop->shop_type)),
						   FunctionIDS::Mall,
						   {.number = shop->shop_type, .record = goodsId}});
	return sources;
}

void renderSource(ListItem &cell, const EquipSource &source)
{
	static constexpr const char *MARKS[] = {"", "equip.lack_of_equip_recommend", "equip.lack_of_equip_not_open"};
	const auto go = [source](int, Node &) {
		if(source.mark == EquipSource::closed)
			return showFailMsg(text("barrier.barrier_not_enabled"));
		hideAlert();
		goToFunction(source.function, source.arg);
	};
	Layout &form = cell.load("ui/alert/lackOfResItem", {{"onGoTo", go}});
	form.node<Label>("ttfName").setText(text("equip.lack_of_equip_desc", source.name));
	auto &mark = form.node<Label>("ttfMark");
	mark.setText(source.mark ? text(MARKS[source.mark]) : "");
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
