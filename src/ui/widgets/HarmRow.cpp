/*
 * Writes a fighter's place, figures and rewards into the named nodes of a row. The goods come
 * last, because their name and colour need a config row that may not exist.
 */
#include "ui/widgets/HarmRow.h"
#include "config/tables/GoodsCfg.h"
#include "core/Log.h"
#include "engine/Label.h"
#include "ui/ArtNum.h"
#include "ui/Formats.h"
#include "ui/widgets/Palette.h"

void HarmRow::show(Layout &row) const
{
	constexpr int MEDALS = 3;
	const bool hasMedal = rank >= 1 && rank <= MEDALS;
	// Only even ranks show the background, so neighbouring rows differ.
	row.node("bg").setVisible(rank % 2 == 0);
	if(hasMedal)
		row.node("nodeMedal").add(getRankArtNum(rank));
	row.node<Label>("ttfRank").setText(hasMedal ? "" : std::to_string(rank));
	row.node<Label>("ttfName").setText(name);
	row.node<Label>("ttfLv").setText(std::to_string(level));
	row.node<Label>("ttfCareer").setText(getCareerStr(career));
	row.node<Label>("ttfHarm").setText(std::to_string(hurt));
	row.node<Label>("ttfCoinRewards").setText(format_currency_num(coin));

	// Without goods the label keeps the text it has.
	if(goods <= 0)
		return;
	const GoodsRow *goodsRow = the<GoodsCfg>().get(goods);
	if(!goodsRow)
		return ccerr("can't find config for good %d", goods);
	writeInQualityColor(row.node<Label>("ttfGoodRewards"), goodsRow->goods_name, goodsRow->color);
}
