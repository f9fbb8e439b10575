/*
 * Plays the animation of a draw whose result is already known. Once the curtain has fallen, the
 * scenery is created behind it. In a single draw the prize appears after the scenery's movement
 * has ended; in all other draws, frame events of the scenery reveal the prizes one by one. A
 * sacred weapon that arrives this way goes through the queue waitingWeapons and pauses the scenery
 * while it is presented. The end of the scenery and the end of the last presentation may come in
 * either order, and endAnimation() finishes only when both are over.
 */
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
constexpr float SPED_UP = 8; // factor for the speed of the animations
constexpr const char *CENTRE_BONE = "temp_11";

struct Scenery {
	int effect;
	const char *movement;
	const char *chest; // null if no chest is shown
};

// The pool decides the effect, and the number of draws decides the movement. For example, second10
// reaches the default case and gets effect 902 with "stand", while second gets "stand2".
Scenery getScenery(DrawKind kind)
{
	switch(kind) {
	case DrawKind::breeze: return {901, "stand2", "qiongtong"};
	case DrawKind::breeze10: return {901, "stand", "qiongtong"};
	case DrawKind::secret: return {903, "stand", nullptr};
	default: return {902, isSingleDraw(kind) ? "stand2" : "stand", "huangjin"};
	}
}

// The bones are counted from 1, so prize 0 belongs to "temp_1".
std::string getSlotBone(size_t prizeIndex)
{
	return "temp_" + std::to_string(prizeIndex + 1);
}

// The last two digits of a prize's goods id are the number of the sacred weapon.
const SacredWeaponRow *findSacredWeapon(const DATA_REWARD_ITEM &prize)
{
	// For example, a goods id that ends in 07 leads to row 30907.
	constexpr int FIRST_WEAPON_ID = 30900;
	return the<SacredWeaponCfg>().get(FIRST_WEAPON_ID + prize.goods_id % 100);
}

std::string getSacredWeaponName(int sacredWeapon)
{
	const SacredWeaponRow *row = the<SacredWeaponCfg>().get(sacredWeapon);
	return row ? getGoodName(row->icon) : "";
}

void attachToBone(Graph &graph, const std::string &bone, std::shared_ptr<Node> node)
{
	if(Armature *figure = graph.getArmature())
		figure->attachNode(bone, std::move(node));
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
	const Size screenSize = the<Theatre>().visibleSize();
	setSize(screenSize); // to receive taps anywhere
	setAnchor({0.5f, 0.5f});
	middle->setPosition(screenSize.width / 2, screenSize.height / 2);
	// Each lamp has the same index as its prize in result.goods, and the other methods rely on
	// that. The loop reads the member, because the parameter of the same name has been moved from.
	for(auto &prize : this->result.goods)
		lamps.push_back(std::make_shared<PrizeLamp>(prize));
}

void DrawStage::startAnimation()
{
	constexpr int CURTAIN_FIGURE = 1701;
	constexpr float SCALE = 1.5f, SPEED = 1.5f;
	constexpr const char *FALLS = "close_1", *RISES = "open_1";

	Button::addClickHandler(*this, [this] { speedUp(); });
	const auto curtain = std::make_shared<Graph>(CURTAIN_FIGURE);
	curtain->setScale(SCALE);
	// The curtain's handler holds a plain reference to the curtain. With a shared pointer, the
	// curtain would own itself and never be freed.
	curtain->onAnimationEnd = [this, &curtain = *curtain](const std::string &movement) {
		// This handler runs after both movements. After the fall, the scenery is built out of
		// sight and the curtain rises; after the rise, the curtain is removed.
		if(movement != FALLS)
			return curtain.remove();
		callbacks.onCovered();
		showScenery();
		curtain.runAnimation(RISES);
	};
	middle->add(curtain, 1);
	curtain->setBoneAnimationSpeedScale(SPEED);
	curtain->runAnimation(FALLS);
	curtain->loadAnimate();
}

std::shared_ptr<SceneEffect> DrawStage::createEffect(int effectId, SceneEffectOptions options)
{
	// The scenery is still needed after its movement has ended: the flight of a single prize and
	// the lamp of a sacred weapon are attached to its bones then.
	options.removes = false;
	const auto effect = SceneEffect::create(effectId, std::move(options));
	if(isSpedUp)
		effect->setBoneAnimationSpeedScale(SPED_UP);
	// The list is only there for speedUp(), so it holds weak pointers and doesn't keep finished
	// effects alive.
	playingEffects.push_back(effect);
	return effect;
}

void DrawStage::speedUp()
{
	// A tap during a presentation leaves isSpedUp unchanged, so the scenery goes on at its former
	// speed afterwards.
	if(isPresentingWeapon())
		return weapon->setBoneAnimationSpeedScale(SPED_UP);
	// Effects that are created later, such as the flight of a single prize, read this flag in
	// createEffect().
	isSpedUp = true;
	for(auto &weakEffect : playingEffects)
		if(const auto effect = weakEffect.lock())
			effect->setBoneAnimationSpeedScale(SPED_UP);
}

void DrawStage::showScenery()
{
	const Scenery scenery = getScenery(result.kind);
	stage = createEffect(scenery.effect, {.onLoaded = [this](Graph &loaded) { attachPrizes(loaded); },
										  .onEnded = [this] { onChestAnimationEnded(); },
										  .movement = scenery.movement});
	middle->add(stage);
}

void DrawStage::attachPrizes(Graph &graph)
{
	constexpr int CHEST = 905, SECRET_GLOW = 907; // effect ids
	attachQualityLight(graph);
	if(const char *chest = getScenery(result.kind).chest)
		attachToBone(graph, "Newbaoxiang", createEffect(CHEST, {.movement = chest}));
	else
		attachToBone(graph, "effect_bone", createEffect(SECRET_GLOW, {.movement = "stand"}));

	// The other lamps get their places later: a single prize in raiseSinglePrize() or
	// onWeaponShown(), and a sacred weapon from a larger draw after its presentation.
	if(!isSingleDraw(result.kind))
		for(size_t i = 0; i < lamps.size(); i++)
			if(!isSacredWeapon(i))
				attachToBone(graph, getSlotBone(i), lamps[i]);

	if(Armature *figure = graph.getArmature())
		figure->onFrameEvent = [this](const std::string &event) { onFrameEvent(event); };
}

// The light in the chest shows the quality of the best prize before any prize appears.
void DrawStage::attachQualityLight(Graph &graph) const
{
	// Without prizes, the light keeps the colour of quality 0.
	int bestQuality = 0;
	for(auto &prize : result.goods)
		bestQuality = std::max(bestQuality, getPrizeQuality(prize));
	const auto light = std::make_shared<Sprite>("draw_rays.png");
	light->setColor(getLightColor(bestQuality));
	light->setAdditive(true);
	attachToBone(graph, "LightOmen", light);
}

void DrawStage::onFrameEvent(const std::string &event)
{
	if(isSingleDraw(result.kind))
		return;
	// The event "evtSpec1" announces prize 0, "evtSpec2" prize 1, and so on. Events with a number
	// beyond the last prize match nothing and are ignored.
	for(size_t i = 0; i < lamps.size(); i++)
		if(event == "evtSpec" + std::to_string(i + 1))
			onPrizeArrived(i);
}

void DrawStage::onPrizeArrived(size_t prizeIndex)
{
	if(!isSacredWeapon(prizeIndex))
		return lamps[prizeIndex]->showPrize();
	// The weapon is queued even if it can be shown at once, because showNextWeapon() takes its
	// prize from the queue. If another weapon is being presented, onWeaponShown() continues with
	// this one later.
	waitingWeapons.push_back(prizeIndex);
	if(!isPresentingWeapon())
		showNextWeapon();
}

void DrawStage::onChestAnimationEnded()
{
	// Set before anything else, so that onWeaponShown() ends the animation instead of resuming
	// scenery that has finished.
	isChestAnimationOver = true;
	// The prizes of larger draws have been announced by frame events. A single draw without prizes
	// has no lamp to raise.
	if(!isSingleDraw(result.kind) || lamps.empty())
		return endAnimation();
	if(isSacredWeapon(0))
		showWeapon(0);
	else
		raiseSinglePrize();
}

void DrawStage::raiseSinglePrize()
{
	constexpr int FLIGHT_EFFECT = 904;
	const auto flight =
		createEffect(FLIGHT_EFFECT, {.onLoaded = [this](Graph &graph) { attachToBone(graph, "tempbone", lamps[0]); },
									 .onEnded = [this] { endAnimation(); },
									 .movement = "run1"});
	// The lamp hangs on the flight effect, and the flight effect hangs on the scenery, so the
	// prize follows both movements.
	attachToBone(*stage, CENTRE_BONE, flight);
}

void DrawStage::showNextWeapon()
{
	// The queue must not be empty here; both callers make sure of that.
	const size_t prizeIndex = waitingWeapons.front();
	waitingWeapons.pop_front();
	stage->pauseAnimation();
	showWeapon(prizeIndex);
}

void DrawStage::showWeapon(size_t prizeIndex)
{
	constexpr int WEAPON_EFFECT = 906;
	// Created without createEffect(), so that speeding up the rest of the animation doesn't affect
	// the presentation. From here on isPresentingWeapon() is true, which holds back
	// endAnimation().
	weapon = SceneEffect::create(WEAPON_EFFECT,
								 {.removes = false,
								  .onLoaded = [this, prizeIndex](Graph &graph) { attachWeapon(graph, prizeIndex); },
								  .onEnded = [this, prizeIndex] { onWeaponShown(prizeIndex); },
								  .movement = "run1"});
	middle->add(weapon, 2);
}

// Adds the picture, the name and the text of a sacred weapon to the effect that presents it.
void DrawStage::attachWeapon(Graph &graph, size_t prizeIndex) const
{
	the<SoundManager>().playEffect("sound/ui/draw_spec.mp3");
	const DATA_REWARD_ITEM &prize = result.goods[prizeIndex];
	// Without a row for the weapon only the picture is left out; the text and the name are still
	// added.
	if(const SacredWeaponRow *row = findSacredWeapon(prize)) {
		const auto picture = SceneEffect::create(row->res_id, {.removes = false, .movement = "stand"});
		attachToBone(graph, "shenBing_bone_ID", picture);
	}

	auto description = std::make_shared<Label>(getWeaponText(prizeIndex), TextStyle{.size = 24, .outline = 2.4f});
	description->setAnchor({0.5f, 0.5f});
	attachToBone(graph, "TXT_ino", description);

	// The sheet has to be added before its frames are looked up. The name is a picture as well:
	// goods id 123 would use "shenbing_123.png".
	the<Frames>().addSheet("ui/shenbing");
	const std::string nameFrame = fillPlaceholders("shenbing_%d.png", {prize.goods_id});
	if(the<Frames>().find(nameFrame))
		attachToBone(graph, "shenbing_name", std::make_shared<Sprite>(nameFrame));
}

void DrawStage::onWeaponShown(size_t prizeIndex)
{
	// Clears the member first. If it were still set, endAnimation() below would return without
	// doing anything.
	std::exchange(weapon, nullptr)->remove();
	// The prize of a single draw lies in the middle, where an ordinary prize would have risen, and
	// not in a numbered slot.
	const std::string bone = isSingleDraw(result.kind) ? CENTRE_BONE : getSlotBone(prizeIndex);
	attachToBone(*stage, bone, lamps[prizeIndex]);
	lamps[prizeIndex]->showPrize();

	// The scenery stays paused between two presentations and resumes only when the queue is empty.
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
	// If the scenery ends during a presentation, onWeaponShown() calls this method again later.
	if(isPresentingWeapon())
		return;
	Button::addClickHandler(*this, nullptr); // nothing is left to speed up
	for(auto &lamp : lamps)
		lamp->showPrize();
	const auto onEnded = std::exchange(callbacks.onEnded, nullptr); // called only once
	if(onEnded)
		onEnded();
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
	const SacredWeaponRow *weaponRow = findSacredWeapon(prize);
	const bool isSingle = isSingleDraw(result.kind);
	const auto firstEqualPrize = std::ranges::find(result.goods, prize.goods_id, &DATA_REWARD_ITEM::goods_id);
	// Compares addresses, not ids. With the goods ids 5, 7, 5, the search finds index 0 for both
	// fives, so only the prize at index 0 counts as the first.
	const bool isFirst = &*firstEqualPrize == &prize;
	const bool isNew = weaponRow && std::ranges::count(result.newWeapons, weaponRow->id) > 0;
	if(!isSingle && isFirst && isNew)
		return getNewWeaponText(weaponRow->id);

	// A single draw yields at most one spirit. In a draw of ten, it has to belong to this prize.
	constexpr int PRIZE_TO_SPIRIT = 10000; // difference between the goods ids
	// In a draw of ten, the prize with goods id 123 needs a spirit with goods id 10123. A single
	// draw takes the first entry without comparing ids.
	const auto spirit = std::ranges::find_if(result.converted, [&](auto &entry) {
		return isSingle || entry.stone_goods_id == prize.goods_id + PRIZE_TO_SPIRIT;
	});
	if(spirit != result.converted.end())
		return getConvertedWeaponText(*spirit);
	// A single draw that yields a new weapon gets its text here, because the branch for new
	// weapons above excludes single draws.
	return result.newWeapons.empty() ? "" : getNewWeaponText(result.newWeapons[0]);
}
