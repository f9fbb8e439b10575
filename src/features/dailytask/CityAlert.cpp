/*
 * Builds the dialog that a player sees on reaching a city, from the server's BoardCity message.
 * Every button takes the same path: it closes the dialog, shields the board from a second tap and
 * then passes one answer to the board game controller. The texts and pictures are filled in from
 * the message and the city table. The caller receives a finished Alert and has to show it itself.
 */
#include "features/dailytask/CityAlert.h"
#include "battle/show/RoleGraph.h"
#include "config/tables/DailyTaskCfg.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "features/dailytask/CellMarkers.h"
#include "features/dailytask/DailyTaskController.h"
#include "scene/Dress.h"
#include "ui/AlertManager.h"
#include "ui/NodeTools.h"
#include "ui/UnwantedTaps.h"

namespace {
// Shows who rules the city, and what the player can gain or lose there.
void showCity(Layout &form, const BoardCity &city)
{
	// An empty guild_id means that nobody rules the city. is_my_guild counts only together with a
	// guild, so exactly one of the three nodes below is visible.
	const bool hasGuild = city.guild_id != ObjId();
	const bool isOwnGuild = hasGuild && city.is_my_guild == 1;
	const bool isOtherGuild = hasGuild && !isOwnGuild;
	form.node("nodeNoGuild").setVisible(!hasGuild);
	form.node("nodeNotMyGuild").setVisible(isOtherGuild);
	form.node("nodeMyGuild").setVisible(isOwnGuild);

	constexpr float POLE_DOWN = 0, POLE_UP = -62; // the pole bars the way only into a city of another guild
	form.node("sprPole").setRotation(isOtherGuild ? POLE_DOWN : POLE_UP);
	form.node("nodeHero").add(createHeroFigure());

	form.node<Label>("labelTitle").setText(city.city_name);
	form.node<Sprite>("sprCity").setFrame(getCityFrame(city.city_id));
	form.node<Label>("labelTaiShou").setText(hasGuild ? city.guarder_name : text("daily_task.tips_NA"));
	form.node<Label>("labelGuild").setText(hasGuild ? city.guild_name : text("daily_task.tips_NA"));

	// The limit picks a text by its number: a limit of 3 looks up "common.chinese_character_3".
	// Without a row for the city, the label stays as the layout has it.
	if(const RichCityRow *row = the<DailyTaskCfg>().getRichCityCfgById(city.city_id)) {
		const std::string limit = text("common.chinese_character_" + std::to_string(row->pass_money_limit));
		form.node<Label>("labelRule")
			.setText(text("about_daily_task_city", row->pass_money, row->guild_contribute, row->name, limit));
	}
}
}

std::shared_ptr<Alert> createCityAlert(const BoardCity &city)
{
	const auto form = Layout::load("ui/alert/dailyTaskCityUI");
	const auto addAnswer = [&](const char *button, std::function<void()> onChosen) {
		onClick(*form, button, [onChosen = std::move(onChosen)] {
			hideAlert();
			ignoreDoubleTap(*the<Theatre>().stage()); // a second tap would land on the board below
			onChosen();
		});
	};
	// Copies the governor's id, since `city` is only a reference and may be gone when the player
	// taps.
	addAnswer("onBtnChallenge", [governor = city.guarder_id] { boardGameController().challengeTaiShou(governor); });
	addAnswer("onBtnPayToll", [] { boardGameController().payToll(); });
	addAnswer("onBtnReceiveGuildDonate", [] { boardGameController().receiveGuildDonate(); });
	addAnswer("onBtnContinue", [] { boardGameController().skipChallenge(); });

	showCity(*form, city);
	return std::make_shared<Alert>(form);
}
