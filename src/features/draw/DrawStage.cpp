#include "features/draw/DrawStage.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/DrawCfg.h"
#include "config/tables/SacredWeaponCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "features/draw/PrizeLamp.h"
#include "ui/RewardText.h"
#include "ui/widgets/Button.h"

namespace {
constexpr int CURTAIN = 1701, FLIGHT = 904, CHEST = 905, WEAPON = 906, SECRET_GLOW = 907;
constexpr float CURTAIN_SCALE = 1.5f, CURTAIN_SPEED = 1.5f, HURRY = 8;
// If a prize is a sacred weapon, the weapon's id is WEAPONS plus the last two digits of the prize's goods id. The goods
// id of the weapon's spirit is the prize's goods id plus SPIRIT.
constexpr int WEAPONS = 30900, SPIRIT = 10000;
constexpr const char *CENTRE = "temp_11";

struct Scenery {
	int effect;
	const char *movement;
	const char *chest; // null if no chest is shown
};

Scenery getScenery(DrawKind kind)
{
	switch(kind) {
	case DrawKind::breeze: return {901, "stand2", "qiongtong"};
	case DrawKind::breeze10: return {901, "stand", "qiongtong"};
	case DrawKind::secret: return {903, "stand", nullptr};
	default: return {902, isSingleDraw(kind) ? "stand2" : "stand", "huangjin"};
	}
}

std::string getSlotBone(size_t place)
{
	return "temp_" + std::to_string(place + 1);
}

const SacredWeaponRow *findSacredWeapon(const DATA_REWARD_ITEM &prize)
{
	return the<SacredWeaponCfg>().get(WEAPONS + prize.goods_id % 100);
}

std::string getSacredWeaponName(int sacredWeapon)
{
	const SacredWeaponRow *row = the<SacredWeaponCfg>().get(sacredWeapon);
	return row ? getGoodName(row->icon) : "";
}

void attachToBone(Graph &on, const std::string &bone, std::shared_ptr<Node> what)
{
	if(Armature *figure = on.getArmature())
		figure->attachNode(bone, std::move(what));
}
}

std::string getNewWeaponText(int sacredWeaponId)
{
	return text("draw.have_get_shenbing", getSacredWeaponName(sacredWeaponId));
}

std::string getConvertedWeaponText(const DATA_ALREADY_ACTIVE_ITEM &spirit)
{
	const std::string name = getSacredWeaponName(spirit.base_sacred_weapon_id);
	return text("draw.have_get_shenbing_fenjie", name, spirit.stone_num, name);
}

DrawStage::DrawStage(DrawResult result, Callbacks handlers)
	: result(std::move(result)), callbacks(std::move(handlers)), middle(&addNew<Node>())
{
	const Size all = the<Theatre>().visibleSize();
	setSize(all); // to receive taps anywhere
	setAnchor({0.5f, 0.5f});
	middle->setPosition(all.width / 2, all.height / 2);
	for(auto &prize : this->result.goods)
		lamps.push_back(std::make_shared<PrizeLamp>(prize));
}

void DrawStage::startAnimation()
{
	Button::addClickHandler(*this, [this] { speedUp(); });
	constexpr const char *FALLS = "close_1", *RISES = "open_1";
	const auto curtain = std::make_shared<Graph>(CURTAIN);
	curtain->setScale(CURTAIN_SCALE);
	curtain->onAnimationEnd = [this, &curtain = *curtain](const std::string &movement) {
		if(movement != FALLS)
			return curtain.remove();
		callbacks.onCovered();
		showScenery();
		curtain.runAnimation(RISES);
	};
	middle->add(curtain, 1);
	curtain->setBoneAnimationSpeedScale(CURTAIN_SPEED);
	curtain->runAnimation(FALLS);
	curtain->loadAnimate();
}

std::shared_ptr<SceneEffect> DrawStage::createEffect(int effectId, SceneEffectOptions options)
{
	options.removes = false;
	const auto shown = SceneEffect::create(effectId, std::move(options));
	if(isSpedUp)
		shown->setBoneAnimationSpeedScale(HURRY);
	playing.push_back(shown);
	return shown;
}

void DrawStage::speedUp()
{
	if(weapon)
		return weapon->setBoneAnimationSpeedScale(HURRY);
	isSpedUp = true;
	for(auto &effect : playing)
		if(const auto shown = effect.lock())
			shown->setBoneAnimationSpeedScale(HURRY);
}

void DrawStage::showScenery()
{
	const Scenery scenery = getScenery(result.kind);
	stage = createEffect(scenery.effect, {.onLoaded = [this](Graph &loaded) { attachPrizes(loaded); },
										  .onEnded = [this] { onChestAnimationEnded(); },
										  .movement = scenery.movement});
	middle->add(stage);
}

// The light in the chest shows the quality of the best prize before any prize appears.
void DrawStage::attachPrizes(Graph &graph)
{
	int best = 0;
	for(auto &prize : result.goods)
		best = std::max(best, getPrizeQuality(prize));
	const auto omen = std::make_shared<Sprite>("draw_rays.png");
	omen->setColor(getLightColor(best));
	omen->setAdditive(true);
	attachToBone(graph, "LightOmen", omen);
	if(const char *chest = getScenery(result.kind).chest)
		attachToBone(graph, "Newbaoxiang", createEffect(CHEST, {.movement = chest}));
	else
		attachToBone(graph, "effect_bone", createEffect(SECRET_GLOW, {.movement = "stand"}));
	if(!isSingleDraw(result.kind))
		for(size_t i = 0; i < lamps.size(); i++)
			if(!isSacredWeapon(i))
				attachToBone(graph, getSlotBone(i), lamps[i]);
	if(Armature *figure = graph.getArmature())
		figure->onFrameEvent = [this](const std::string &event) { onFrameEvent(event); };
}

void DrawStage::onFrameEvent(const std::string &event)
{
	for(size_t i = 0; i < lamps.size() && !isSingleDraw(result.kind); i++)
		if(event == "evtSpec" + std::to_string(i + 1))
			onPrizeArrived(i);
}

void DrawStage::onPrizeArrived(size_t prizeIndex)
{
	if(!isSacredWeapon(prizeIndex))
		return lamps[prizeIndex]->showPrize();
	waitingWeapons.push_back(prizeIndex);
	if(!weapon)
		showNextWeapon();
}

void DrawStage::onChestAnimationEnded()
{
	isChestAnimationOver = true;
	if(!isSingleDraw(result.kind) || lamps.empty())
		return endAnimation();
	if(isSacredWeapon(0))
		showWeapon(0);
	else
		raiseSinglePrize();
}

void DrawStage::raiseSinglePrize()
{
	const auto flight =
		createEffect(FLIGHT, {.onLoaded = [this](Graph &loaded) { attachToBone(loaded, "tempbone", lamps[0]); },
							  .onEnded = [this] { endAnimation(); },
							  .movement = "run1"});
	attachToBone(*stage, CENTRE, flight);
}

void DrawStage::showNextWeapon()
{
	const size_t place = waitingWeapons.front();
	waitingWeapons.pop_front();
	stage->pauseAnimation();
	showWeapon(place);
}

void DrawStage::showWeapon(size_t prizeIndex)
{
	const auto dress = [this, prizeIndex](Graph &loaded) {
		the<SoundManager>().playEffect("sound/ui/draw_spec.mp3");
		const DATA_REWARD_ITEM &prize = result.goods[prizeIndex];
		if(const SacredWeaponRow *row = findSacredWeapon(prize))
			attachToBone(loaded, "shenBing_bone_ID",
						 SceneEffect::create(row->res_id, {.removes = false, .movement = "stand"}));
		auto words = std::make_shared<Label>(getWeaponText(prizeIndex), TextStyle{.size = 24, .outline = 2.4f});
		words->setAnchor({0.5f, 0.5f});
		attachToBone(loaded, "TXT_ino", words);
		the<Frames>().addSheet("ui/shenbing");
		if(const std::string name = fillPlaceholders("shenbing_%d.png", {prize.goods_id}); the<Frames>().find(name))
			attachToBone(loaded, "shenbing_name", std::make_shared<Sprite>(name));
	};
	weapon = SceneEffect::create(WEAPON, {.removes = false,
										  .onLoaded = dress,
										  .onEnded = [this, prizeIndex] { onWeaponShown(prizeIndex); },
										  .movement = "run1"});
	middle->add(weapon, 2);
}

void DrawStage::onWeaponShown(size_t prizeIndex)
{
	std::exchange(weapon, nullptr)->remove();
	attachToBone(*stage, isSingleDraw(result.kind) ? CENTRE : getSlotBone(prizeIndex), lamps[prizeIndex]);
	lamps[prizeIndex]->showPrize();
	if(!waitingWeapons.empty())
		return showNextWeapon();
	if(isChestAnimationOver)
		endAnimation();
	else
		stage->resumeAnimation();
}

// Ends the animation, unless a sacred weapon is still being presented.
void DrawStage::endAnimation()
{
	if(weapon)
		return;
	Button::addClickHandler(*this, nullptr); // nothing is left to speed up
	for(auto &lamp : lamps)
		lamp->showPrize();
	if(const auto ended = std::exchange(callbacks.onEnded, nullptr))
		ended();
}

bool DrawStage::isSacredWeapon(size_t prizeIndex) const
{
	return isGoldenDraw(result.kind) && the<DrawCfg>().checkGoldenSpecByID(result.goods[prizeIndex].goods_id);
}

// Returns the text for a sacred weapon among the prizes. If a draw of ten contains a new weapon twice, the first one is
// presented as new, and the second one as converted.
std::string DrawStage::getWeaponText(size_t prizeIndex) const
{
	const DATA_REWARD_ITEM &prize = result.goods[prizeIndex];
	const bool single = isSingleDraw(result.kind);
	const SacredWeaponRow *weapon = findSacredWeapon(prize);
	const bool first = &*std::ranges::find(result.goods, prize.goods_id, &DATA_REWARD_ITEM::goods_id) == &prize;
	if(!single && first && weapon && std::ranges::count(result.newWeapons, weapon->id))
		return getNewWeaponText(weapon->id);
	const int spirit = prize.goods_id + SPIRIT;
	const auto own =
		std::ranges::find_if(result.converted, [&](auto &it) { return single || it.stone_goods_id == spirit; });
	if(own != result.converted.end())
		return getConvertedWeaponText(*own);
	return result.newWeapons.empty() ? "" : getNewWeaponText(result.newWeapons[0]);
}
