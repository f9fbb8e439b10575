#include "features/abyss/AbyssBarrierSelectUI.h"
#include "config/tables/AbyssCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/abyss/AbyssController.h"
#include "features/abyss/AbyssGoods.h"
#include "features/pack/PackController.h"
#include "features/role/RoleController.h"
#include "ui/Dialog.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/NodeTools.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int LANDINGS = 3, FIVE_TIMES = 5;
constexpr float DEEPER = 52; // how much lower each barrier is shown than the one before
constexpr Rgb DARKER[] = {{255, 255, 255}, {196, 180, 196}, {140, 124, 140}};
constexpr Size PICTURE{264, 158};

void renderBarrier(ListItem &cell, const AbyssBarrierRow *barrier)
{
	Layout &form = cell.load("ui/abyss_barrier_select_item");
	form.node("nodeLanding").setY(-DEEPER * (cell.get_cell_id() - 1));
	form.node<Sprite>("sprHard").setFrame(abyssDifficultyFrame(*barrier));
	form.node<Label>("ttfName").setText(barrier->name);
	form.node<Label>("ttfLevel").setText(text("abyss.open_abyss_barrier_level", barrier->open_lv));
	auto &picture = form.node<Sprite>("nodeIcon");
	picture.setFrame("images/barrierThumb/" + barrier->icon + ".jpg");
	picture.stretchTo(PICTURE);
	form.node("sprStep").setColor(DARKER[std::min<size_t>(cell.get_cell_id(), std::size(DARKER)) - 1]);
}
}

std::string abyssDifficultyFrame(const AbyssBarrierRow &barrier)
{
	return barrier.difficulty == 1 ? "syzh_putong.png" : barrier.difficulty == 2 ? "syzh_kunnan.png" : "syzh_emeng.png";
}

void AbyssBarrierSelectUI::finishAnimation()
{
	ignoreTapAfterReply(*dialog()); // a second tap on the gate would land here and open a room
}

void AbyssBarrierSelectUI::initUI()
{
	onButton("onNormalSelect", [this] { setRewardMultiplier(1); });
	onButton("onFiveTimesSelect", [this] { setRewardMultiplier(FIVE_TIMES); });
	onButton("onChallenge", [this] { challenge(); });
	node<Label>("ttfTitle").setText(series.name);
	auto &stairs =
		List<const AbyssBarrierRow *>::createIn(node("nodeBarrier"), {.repeat_x = LANDINGS, .enable_scroll = false});
	stairs.renderItemHandler = renderBarrier;
	stairs.clickItemHandler = [this](const AbyssBarrierRow *row, ListTap tap) {
		if(!tap.byCode)
			the<SoundManager>().playButtonClickEffect();
		selectBarrier(*row);
	};
	stairs.set_data(the<AbyssCfg>().getBarriersFromSeriesID(series.id));
	stairs.click_item(1);
	setRewardMultiplier(1);
}

void AbyssBarrierSelectUI::selectBarrier(const AbyssBarrierRow &row)
{
	barrier = &row;
	const auto [ticket, needed] = row.ticket;
	const GoodsRow *goods = the<GoodsCfg>().get(ticket);
	if(!goods)
		return;
	const int has = the<PackController>().get_good_num_by_base_good_id(ticket);
	node("nodeTicket").removeChildren();
	node("nodeTicket").add(createGoodIcon(ticket, {.size = {70, 70}}));
	node<Label>("labelRequiredTicket1").setText(text("abyss.required_ticket", needed, goods->goods_name));
	auto &own = node<Label>("labelRequiredTicket2");
	own.setText(std::to_string(has));
	own.setColor(colorOnDarkBackground(has >= needed ? Color::GREEN : Color::RED));
	node("labelRequiredTicket3").setX(own.position().x + own.size().width + 4);
}

void AbyssBarrierSelectUI::setRewardMultiplier(int multiplier)
{
	rewardMultiplier = multiplier;
	node<MenuItem>("btnNormalSelect").setSelected(multiplier == 1);
	node<MenuItem>("btnFiveTimesSelect").setSelected(multiplier == FIVE_TIMES);
}

void AbyssBarrierSelectUI::challenge() const
{
	if(!barrier)
		return;
	if(the<RoleController>().get_lv() < barrier->open_lv)
		return showFailMsg(text("abyss.not_enought_lv"));
	the<AbyssController>().createRoom(barrier->id, false, rewardMultiplier);
}
