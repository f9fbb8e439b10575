#include "features/reward/SignInPage.h"
#include "battle/show/RoleGraph.h"
#include "config/Registry.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/activity/Prizes.h"
#include "features/reward/RewardController.h"
#include "ui/AlertManager.h"
#include "ui/Screen.h"

namespace {
// CHESTS: the numbers of days that earn a chest. CHEST: id of the figure of a chest.
constexpr int WEEK = 7, CHESTS[] = {3, 5, 7}, CHEST = 1604;
constexpr float REWARD = 80;

RewardItems rewardsFor(const std::string &what)
{
	return rewardsStrToRewardItems(the<Registry>().get("sign_in." + what, std::string()));
}

void showChestContent(int days)
{
	const auto place = std::make_shared<Node>();
	showPrizes(*place, rewardsFor("days_" + std::to_string(days)),
			   {.pitch = {REWARD + 10, 0}, .size = REWARD, .centred = true, .name = PrizeLook::none});
	showAlert(AlertOK{.title = text("welfare.sign_in_Extra_reward", days), .nodeContent = place});
}
}

SignInPage::SignInPage(const DialogUI &screen)
	: screen(screen), week(List<uint8_t>::createIn(screen.node("nodeSignInRewardBg"),
												   {.repeat_x = WEEK, .enable_scroll = false, .enable_click = false}))
{
	week.renderItemHandler = [this](ListItem &cell, uint8_t signedIn) { showDay(cell, signedIn); };
	for(const int days : CHESTS)
		screen.node<MenuItem>("btnSignInChest" + std::to_string(days)).onTap = [days](int, MenuItem &) {
			the<SoundManager>().playButtonClickEffect();
			showChestContent(days);
		};
}

void SignInPage::refresh()
{
	const auto &days = the<RewardController>().getSignInInfo().sign_in_info;
	week.set_data(days);
	week.refresh();
	const int signedIn = std::ranges::count(days, 1);
	auto &bar = screen.node<Panel>("sprSignInProgress");
	constexpr Size WHOLE{720, 18};
	bar.setVisible(signedIn > 0);
	bar.setSize({WHOLE.width * std::min(signedIn, WEEK) / WEEK, WHOLE.height});
	for(const int chest : CHESTS)
		showChest(chest, chest <= signedIn);
}

void SignInPage::showChest(int days, bool isOpen)
{
	Node &place = screen.node("nodeSignInChest" + std::to_string(days));
	const auto all = place.children();
	auto *chest = all.empty() ? nullptr : dynamic_cast<RoleGraph *>(all.front());
	if(!chest) {
		const auto made = RoleGraph::create(CHEST);
		place.add(made);
		chest = made.get();
	}
	chest->runAnimation(isOpen ? "open" : "idle");
}

void SignInPage::showDay(ListItem &cell, uint8_t isSignedIn)
{
	Layout &form = cell.load("ui/welfare/signInItem");
	const int day = cell.get_cell_id(), today = the<RewardController>().getSignInInfo().day_of_week;
	const std::string number = std::to_string(day);
	form.node<Sprite>("sprDay").setFrame("fuli_xingqi_" + number + ".png");
	auto &lamp = form.node<Sprite>("sprLamp");
	lamp.setFrame(day == today ? "welfare_lamp_on.png" : day < today ? "welfare_lamp.png" : "welfare_lamp_off.png");
	constexpr float LARGER = 1.12f;
	lamp.setScale(day == today ? LARGER : 1);
	if(const auto rewards = rewardsFor("day" + number); !rewards.empty())
		showPrizes(form.node("nodeReward"), {rewards.front()}, {.size = REWARD, .name = PrizeLook::none});
	form.node("layerColor").setVisible(day != today);
	form.node("sprHaveGot").setVisible(day <= today && isSignedIn);
	form.node("btnMakeUpSignIn").setVisible(day < today && !isSignedIn);
	form.setHandler("onMakeUpSignIn", [day](int, Node &) { the<RewardController>().makeUpSignIn(day); });
	if(day != today)
		return;
	screen.node("btnSignInAndGetReward").setVisible(!isSignedIn);
	screen.node<Label>("labelSignInAndGetReward")
		.setText(text(isSignedIn ? "welfare.have_got" : "welfare.sign_in_and_get"));
}
