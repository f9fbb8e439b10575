/*
 * Finds the places where an item can be obtained, and leads the player to them.
 * getMaterialSources() turns the item's row in the goods table into entries that hold either a
 * barrier id or a word. showSource() draws such an entry, and a tap on it runs goToBarrier() or
 * the function that WAYS holds for the word. showMaterialSources() builds a complete panel with a
 * filled list, while setUpSourceList() only prepares a list that the caller fills.
 */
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
constexpr int LAST_NORMAL_CHAPTER = 100; // chapters with higher ids are elite ones
constexpr int VIP_FOR_SPECIAL_DRAW = 8;

void openShop()
{
	the<Screens>().show("MallUI", {.number = MallType::TypeArenaMall});
}
void openDraw()
{
	goToFunction(FunctionIDS::Draw);
}
void openSpecialDraw()
{
	// VIP 7 gets the message and stays on the current screen, while VIP 8 reaches the same place
	// as an ordinary draw.
	if(the<RoleController>().get_vip() < VIP_FOR_SPECIAL_DRAW)
		showFailMsg(text("sacred_weapon.go_output_fail"));
	else
		openDraw();
}
void openTeamDungeons()
{
	the<Screens>().show("MultiCopyUI");
}

bool isElite(const BarrierRow &barrier)
{
	return barrier.chapter_id > LAST_NORMAL_CHAPTER;
}

// Sources other than barriers. The first entry is also used if `word` is unknown.
constexpr struct Way {
	std::string_view word;
	const char *icon, *name;
	void (*open)();
} WAYS[] = {
	{"arenashop", "shenbing_shangcheng.png", "sacred_weapon.output1", openShop},
	{"draw", "shenbing_choujiang.png", "sacred_weapon.output2", openDraw},
	{"multicopy", "shenbing_duorenfuben.png", "sacred_weapon.output3", openTeamDungeons},
	{"drawspec", "shenbing_choujiang.png", "sacred_weapon.output4", openSpecialDraw},
};

const Way &findWay(const std::string &word)
{
	const auto it = std::find_if(std::begin(WAYS), std::end(WAYS), [&](auto &way) { return way.word == word; });
	return it == std::end(WAYS) ? WAYS[0] : *it;
}

void writeBoard(ListItem &cell, const char *icon, const std::string &firstLine, const std::string &secondLine)
{
	auto &board = cell.load("ui/sacredWeapon/sacred_weapon_barrier_item");
	board.node<Sprite>("sprIcon").setFrame(icon);
	board.node<Sprite>("sprIcon").setScale(0.8f);
	board.node<Label>("ttfFirst").setText(firstLine);
	board.node<Label>("ttfSecond").setText(secondLine);
	// A single line moves to half the row's height, so that it doesn't leave a gap where the
	// second one would be.
	if(secondLine.empty())
		board.node("ttfFirst").setY(cell.height() / 2);
}

bool isOpen(const BarrierRow &barrier)
{
	const DATA_BARRIER_INFO *info = the<Campaign>().getBarrierInfo(barrier.chapter_id, barrier.id);
	// A barrier that the campaign has no information about counts as locked.
	return info && info->enable;
}

void showSource(ListItem &cell, const MaterialSource &source)
{
	// A barrier id of 0 marks a source that is described by its word.
	if(!source.barrier) {
		const Way &way = findWay(source.word);
		return writeBoard(cell, way.icon, text(way.name), "");
	}

	const BarrierRow *barrier = the<BarrierCfg>().get(source.barrier);
	const ChapterRow *chapter = barrier ? the<ChapterCfg>().get(barrier->chapter_id) : nullptr;
	// Without a known barrier and chapter there is nothing to write, so no board is loaded.
	if(!chapter)
		return;

	if(isOpen(*barrier) && !isElite(*barrier))
		cell.name = "openBarrier";
	if(isElite(*barrier))
		writeBoard(cell, "shenbing_jingyingfuben.png", text("sacred_weapon.elite_dungeon_chapter", chapter->name),
				   text("sacred_weapon.elite_dungeon_name", barrier->name));
	else
		writeBoard(cell, "shenbing_putongfuben.png",
				   text("sacred_weapon.chapter_num_and_name", chapter->id, chapter->name), barrier->name);
}

void goToBarrier(int id, int goodsId, const SourceListOptions &options)
{
	// Runs before the checks, so the caller also hears of taps that end with a message or without
	// any effect. The ways to open a barrier follow in order of priority: the caller's own
	// function, the elite screen, then the series.
	callIfSet(options.onBarrierTapped);
	const BarrierRow *barrier = the<BarrierCfg>().get(id);
	if(!barrier)
		return;
	if(!isOpen(*barrier))
		return showMsg(text("barrier.barrier_not_enabled"));

	if(options.openBarrier) {
		const auto openBarrier = options.openBarrier; // a copy, since `options` is destroyed when its screen closes
		the<UIMgr>().closeAllDlg();
		openBarrier(id);
		return;
	}

	if(isElite(*barrier)) { // elite barriers don't belong to a series
		the<UIMgr>().closeAllDlg();
		the<Screens>().show("EliteDungeonUI", {.number = id});
		return;
	}

	const int serie = the<BarrierSeriesCfg>().getSerieByBarrierId(id);
	if(!serie) // keep the open screens, since there is nothing to show instead
		return ccerr("no serie holds barrier %d", id);
	// Built before the screens close, because `options` may be gone afterwards and its count is
	// still needed.
	const SerieWish wish{serie, id, goodsId, options.missingCount};
	the<UIMgr>().closeAllDlg();
	DungeonSeriesUI::showDlg(wish);
}
}

std::vector<MaterialSource> getMaterialSources(int goodsId)
{
	std::vector<MaterialSource> sources;
	const GoodsRow *goods = the<GoodsCfg>().get(goodsId);
	if(!goods)
		return sources;
	// atoi() gives 0 for text that isn't a number. Such an entry is skipped, since a source with
	// barrier 0 would be taken for a word.
	for(auto &barrier : goods->from_barriers)
		if(const int id = std::atoi(barrier.c_str()))
			sources.push_back({.barrier = id});
	for(auto &word : goods->output)
		sources.push_back({.word = word});
	return sources;
}

void setUpSourceList(List<MaterialSource> &list, int goodsId, SourceListOptions options)
{
	list.renderItemHandler = showSource;
	// The handler owns a copy of the options, because taps come long after this call has returned.
	list.clickItemHandler = [goodsId, options = std::move(options)](const MaterialSource &source, ListTap) {
		if(source.barrier)
			return goToBarrier(source.barrier, goodsId, options);
		the<SoundManager>().playButtonClickEffect();
		findWay(source.word).open();
	};
}

List<MaterialSource> &showMaterialSources(Node &parent, int goodsId, SourceListOptions options)
{
	// Makes repeated calls replace the panel instead of stacking a second one on top.
	parent.removeChildren();
	const auto panel = Layout::load("ui/sacredWeapon/sacred_weapon_compose_item_desc", {}, parent.size());
	parent.add(panel->root());

	panel->node("nodeIcon").add(createGoodIcon(goodsId, {.size = {132, 132}}));
	panel->node<Label>("ttfName").setText(the<GoodsCfg>().get_goods_name(goodsId));

	auto &list =
		List<MaterialSource>::createIn(panel->node("nodeList"), {.repeat_y = 3, .direction = DIRECTION_VERTICAL});
	setUpSourceList(list, goodsId, std::move(options));

	const auto sources = getMaterialSources(goodsId);
	// An unknown item has no sources either, so it also shows this note.
	panel->node("ttfNone").setVisible(sources.empty());
	list.set_data(sources);
	// The list lives inside `parent`. The reference becomes invalid once the content of that node
	// is removed, for example by the next call for the same node.
	return list;
}
