#include "features/equip/MaterialSources.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/BarrierSeriesCfg.h"
#include "config/tables/ChapterCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "features/dungeon/Campaign.h"
#include "features/dungeon/DungeonSeriesUI.h"
#include "features/mall/Offer.h"
#include "features/role/RoleController.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/Navigation.h"
#include "ui/UIMgr.h"

namespace {
constexpr int ELITE_CHAPTERS = 100; // chapters with higher ids are elite ones
constexpr int VIP_FOR_SPECIAL_DRAW = 8;

void toShop()
{
	the<Screens>().show("MallUI", {.number = MallType::TypeArenaMall});
}
void toDraw()
{
	goToFunction(FunctionIDS::Draw);
}
void toSpecialDraw()
{
	if(the<RoleController>().get_vip() < VIP_FOR_SPECIAL_DRAW)
		showFailMsg(text("sacred_weapon.go_output_fail"));
	else
		toDraw();
}
void toTeams()
{
	the<Screens>().show("MultiCopyUI");
}

// Sources other than barriers. The first entry is also used for unknown words.
constexpr struct Way {
	std::string_view word;
	const char *icon, *name;
	void (*open)();
} WAYS[] = {
	{"arenashop", "shenbing_shangcheng.png", "sacred_weapon.output1", toShop},
	{"draw", "shenbing_choujiang.png", "sacred_weapon.output2", toDraw},
	{"multicopy", "shenbing_duorenfuben.png", "sacred_weapon.output3", toTeams},
	{"drawspec", "shenbing_choujiang.png", "sacred_weapon.output4", toSpecialDraw},
};
const Way &wayOf(const std::string &word)
{
	const auto it = std::find_if(std::begin(WAYS), std::end(WAYS), [&](auto &way) { return way.word == word; });
	return it == std::end(WAYS) ? WAYS[0] : *it;
}

void writeBoard(ListItem &cell, const char *icon, const std::string &first, const std::string &second)
{
	auto &board = cell.load("ui/sacredWeapon/sacred_weapon_barrier_item");
	board.node<Sprite>("sprIcon").setFrame(icon);
	board.node<Sprite>("sprIcon").setScale(0.8f);
	board.node<Label>("ttfFirst").setText(first);
	board.node<Label>("ttfSecond").setText(second);
	if(second.empty())
		board.node("ttfFirst").setY(cell.height() / 2);
}

bool isOpen(const BarrierRow &barrier)
{
	const DATA_BARRIER_INFO *info = the<Campaign>().getBarrierInfo(barrier.chapter_id, barrier.id);
	return info && info->enable;
}

void showSource(ListItem &cell, const MaterialSource &source)
{
	if(!source.barrier) {
		const Way &way = wayOf(source.word);
		return writeBoard(cell, way.icon, text(way.name), "");
	}
	const BarrierRow *barrier = the<BarrierCfg>().get(source.barrier);
	const ChapterRow *chapter = barrier ? the<ChapterCfg>().get(barrier->chapter_id) : nullptr;
	if(!chapter)
		return;
	if(isOpen(*barrier) && chapter->id <= ELITE_CHAPTERS)
		cell.name = "openBarrier";
	if(chapter->id > ELITE_CHAPTERS)
		writeBoard(cell, "shenbing_jingyingfuben.png", text("sacred_weapon.elite_dungeon_chapter", chapter->name),
				   text("sacred_weapon.elite_dungeon_name", barrier->name));
	else
		writeBoard(cell, "shenbing_putongfuben.png",
				   text("sacred_weapon.chapter_num_and_name", chapter->id, chapter->name), barrier->name);
}

void toBarrier(int id, int goodsId, const SourceTrip &trip)
{
	callIfSet(trip.leaving);
	const BarrierRow *barrier = the<BarrierCfg>().get(id);
	if(!barrier)
		return;
	if(!isOpen(*barrier))
		return showMsg(text("barrier.barrier_not_enabled"));
	if(!trip.toBarrier && barrier->chapter_id > ELITE_CHAPTERS) { // elite barriers don't belong to a series
		the<UIMgr>().closeAllDlg();
		the<Screens>().show("EliteDungeonUI", {.number = id});
		return;
	}
	const int serie = trip.toBarrier ? 0 : the<BarrierSeriesCfg>().getSerieByBarrierId(id);
	if(!trip.toBarrier && !serie) // keep the open screens, since there is nothing to show instead
		return ccerr("no serie holds barrier %d", id);
	const SourceTrip kept = trip; // a copy, since `trip` is destroyed when its screen closes
	the<UIMgr>().closeAllDlg();
	if(kept.toBarrier)
		kept.toBarrier(id);
	else
		DungeonSeriesUI::showDlg(SerieWish{serie, id, goodsId, kept.need});
}
}

std::vector<MaterialSource> sourcesOf(int goodsId)
{
	std::vector<MaterialSource> sources;
	const GoodsRow *goods = the<GoodsCfg>().get(goodsId);
	if(!goods)
		return sources;
	for(auto &barrier : goods->from_barriers)
		if(const int id = std::atoi(barrier.c_str()))
			sources.push_back({.barrier = id});
	for(auto &word : goods->output)
		sources.push_back({.word = word});
	return sources;
}

void leadToSources(List<MaterialSource> &list, int goodsId, SourceTrip trip)
{
	list.renderItemHandler = showSource;
	list.clickItemHandler = [goodsId, trip = std::move(trip)](const MaterialSource &source, ListTap) {
		if(source.barrier)
			return toBarrier(source.barrier, goodsId, trip);
		the<SoundManager>().playButtonClickEffect();
		wayOf(source.word).open();
	};
}

List<MaterialSource> &showMaterialSources(Node &place, int goodsId, SourceTrip trip)
{
	place.removeChildren();
	const auto panel = Layout::load("ui/sacredWeapon/sacred_weapon_compose_item_desc", {}, place.size());
	place.add(panel->root());
	panel->node("nodeIcon").add(createGoodIcon(goodsId, {.size = {132, 132}}));
	panel->node<Label>("ttfName").setText(the<GoodsCfg>().get_goods_name(goodsId));
	auto &list =
		List<MaterialSource>::createIn(panel->node("nodeList"), {.repeat_y = 3, .direction = DIRECTION_VERTICAL});
	leadToSources(list, goodsId, std::move(trip));
	const auto sources = sourcesOf(goodsId);
	panel->node("ttfNone").setVisible(sources.empty());
	list.set_data(sources);
	return list;
}
