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
// The id of a prize's sacred weapon is WEAPONS plus the last two digits of its goods id. The goods id of the weapon's
// spirit is higher by SPIRIT.
constexpr int WEAPONS = 30900, SPIRIT = 10000;
constexpr const char *CENTRE = "temp_11";

struct Scenery {
	int effect;
	const char *movement;
	const char *chest; // null if no chest is shown
};

Scenery sceneryOf(DrawKind kind)
{
	switch(kind) {
	case DrawKind::breeze: return {901, "stand2", "qiongtong"};
	case DrawKind::breeze10: return {901, "stand", "qiongtong"};
	case DrawKind::secret: return {903, "stand", nullptr};
	default: return {902, isSingle(kind) ? "stand2" : "stand", "huangjin"};
	}
}

std::string slot(size_t place)
{
	return "temp_" + std::to_string(place + 1);
}

const SacredWeaponRow *weaponOf(const DATA_REWARD_ITEM &prize)
{
	return the<SacredWeaponCfg>().get(WEAPONS + prize.goods_id % 100);
}

std::string nameOf(int sacredWeapon)
{
	const SacredWeaponRow *row = the<SacredWeaponCfg>().get(sacredWeapon);
	return row ? getGoodName(row->icon) : "";
}

void hang(Graph &on, const std::string &bone, std::shared_ptr<Node> what)
{
	if(Armature *figure = on.getArmature())
		figure->attachNode(bone, std::move(what));
}
}

std::string wokenWords(int sacredWeapon)
{
	return text("draw.have_get_shenbing", nameOf(sacredWeapon));
}

std::string convertedWords(const DATA_ALREADY_ACTIVE_ITEM &spirit)
{
	const std::string name = nameOf(spirit.base_sacred_weapon_id);
	return text("draw.have_get_shenbing_fenjie", name, spirit.stone_num, name);
}

DrawStage::DrawStage(DrawResult result, Cues cues)
	: result(std::move(result)), cues(std::move(cues)), middle(&addNew<Node>())
{
	const Size all = the<Theatre>().visibleSize();
	setSize(all); // to receive taps anywhere
	setAnchor({0.5f, 0.5f});
	middle->setPosition(all.width / 2, all.height / 2);
	for(auto &prize : this->result.goods)
		lamps.push_back(std::make_shared<PrizeLamp>(prize));
}

void DrawStage::begin()
{
	Button::addClickHandler(*this, [this] { hurry(); });
	constexpr const char *FALLS = "close_1", *RISES = "open_1";
	const auto curtain = std::make_shared<Graph>(CURTAIN);
	curtain->setScale(CURTAIN_SCALE);
	curtain->onAnimationEnd = [this, &curtain = *curtain](const std::string &movement) {
		if(movement != FALLS)
			return curtain.remove();
		cues.dark();
		setStage();
		curtain.runAnimation(RISES);
	};
	middle->add(curtain, 1);
	curtain->setBoneAnimationSpeedScale(CURTAIN_SPEED);
	curtain->runAnimation(FALLS);
	curtain->loadAnimate();
}

std::shared_ptr<SceneEffect> DrawStage::play(int effect, SceneEffectOptions how)
{
	how.removes = false;
	const auto shown = SceneEffect::create(effect, std::move(how));
	if(hurries)
		shown->setBoneAnimationSpeedScale(HURRY);
	playing.push_back(shown);
	return shown;
}

void DrawStage::hurry()
{
	if(weapon)
		return weapon->setBoneAnimationSpeedScale(HURRY);
	hurries = true;
	for(auto &effect : playing)
		if(const auto shown = effect.lock())
			shown->setBoneAnimationSpeedScale(HURRY);
}

void DrawStage::setStage()
{
	const Scenery scenery = sceneryOf(result.kind);
	stage = play(scenery.effect, {.onLoaded = [this](Graph &loaded) { prepare(loaded); },
								  .onEnded = [this] { played(); },
								  .movement = scenery.movement});
	middle->add(stage);
}

// The light in the chest shows the quality of the best prize before any prize appears.
void DrawStage::prepare(Graph &loaded)
{
	int best = 0;
	for(auto &prize : result.goods)
		best = std::max(best, qualityOf(prize));
	const auto omen = std::make_shared<Sprite>("draw_rays.png");
	omen->setColor(lightOf(best));
	omen->setAdditive(true);
	hang(loaded, "LightOmen", omen);
	if(const char *chest = sceneryOf(result.kind).chest)
		hang(loaded, "Newbaoxiang", play(CHEST, {.movement = chest}));
	else
		hang(loaded, "effect_bone", play(SECRET_GLOW, {.movement = "stand"}));
	if(!isSingle(result.kind))
		for(size_t i = 0; i < lamps.size(); i++)
			if(!isSpecial(i))
				hang(loaded, slot(i), lamps[i]);
	if(Armature *figure = loaded.getArmature())
		figure->onFrameEvent = [this](const std::string &event) { hear(event); };
}

void DrawStage::hear(const std::string &event)
{
	for(size_t i = 0; i < lamps.size() && !isSingle(result.kind); i++)
		if(event == "evtSpec" + std::to_string(i + 1))
			arrive(i);
}

void DrawStage::arrive(size_t place)
{
	if(!isSpecial(place))
		return lamps[place]->arrive();
	waiting.push_back(place);
	if(!weapon)
		nextWeapon();
}

void DrawStage::played()
{
	over = true;
	if(!isSingle(result.kind) || lamps.empty())
		return finish();
	if(isSpecial(0))
		showWeapon(0);
	else
		rise();
}

void DrawStage::rise()
{
	const auto flight = play(FLIGHT, {.onLoaded = [this](Graph &loaded) { hang(loaded, "tempbone", lamps[0]); },
									  .onEnded = [this] { finish(); },
									  .movement = "run1"});
	hang(*stage, CENTRE, flight);
}

void DrawStage::nextWeapon()
{
	const size_t place = waiting.front();
	waiting.pop_front();
	stage->pauseAnimation();
	showWeapon(place);
}

void DrawStage::showWeapon(size_t place)
{
	const auto dress = [this, place](Graph &loaded) {
		the<SoundManager>().playEffect("sound/ui/draw_spec.mp3");
		const DATA_REWARD_ITEM &prize = result.goods[place];
		if(const SacredWeaponRow *row = weaponOf(prize))
			hang(loaded, "shenBing_bone_ID", SceneEffect::create(row->res_id, {.removes = false, .movement = "stand"}));
		auto words = std::make_shared<Label>(wordsOf(place), TextStyle{.size = 24, .outline = 2.4f});
		words->setAnchor({0.5f, 0.5f});
		hang(loaded, "TXT_ino", words);
		the<Frames>().addSheet("ui/shenbing");
		if(const std::string name = fill("shenbing_%d.png", {prize.goods_id}); the<Frames>().find(name))
			hang(loaded, "shenbing_name", std::make_shared<Sprite>(name));
	};
	weapon = SceneEffect::create(
		WEAPON,
		{.removes = false, .onLoaded = dress, .onEnded = [this, place] { leaveWeapon(place); }, .movement = "run1"});
	middle->add(weapon, 2);
}

void DrawStage::leaveWeapon(size_t place)
{
	std::exchange(weapon, nullptr)->remove();
	hang(*stage, isSingle(result.kind) ? CENTRE : slot(place), lamps[place]);
	lamps[place]->arrive();
	if(!waiting.empty())
		return nextWeapon();
	if(over)
		finish();
	else
		stage->resumeAnimation();
}

// Ends the animation, unless a sacred weapon is still being presented.
void DrawStage::finish()
{
	if(weapon)
		return;
	Button::addClickHandler(*this, nullptr); // nothing is left to speed up
	for(auto &lamp : lamps)
		lamp->arrive();
	if(const auto ended = std::exchange(cues.ended, nullptr))
		ended();
}

bool DrawStage::isSpecial(size_t place) const
{
	return isGolden(result.kind) && the<DrawCfg>().checkGoldenSpecByID(result.goods[place].goods_id);
}

// In a draw of ten, each weapon has its own text. If a new weapon was drawn twice, the second copy was converted.
std::string DrawStage::wordsOf(size_t place) const
{
	const DATA_REWARD_ITEM &prize = result.goods[place];
	const bool single = isSingle(result.kind);
	const SacredWeaponRow *weapon = weaponOf(prize);
	const bool first = &*std::ranges::find(result.goods, prize.goods_id, &DATA_REWARD_ITEM::goods_id) == &prize;
	if(!single && first && weapon && std::ranges::count(result.woken, weapon->id))
		return wokenWords(weapon->id);
	const int spirit = prize.goods_id + SPIRIT;
	const auto own =
		std::ranges::find_if(result.converted, [&](auto &it) { return single || it.stone_goods_id == spirit; });
	if(own != result.converted.end())
		return convertedWords(*own);
	return result.woken.empty() ? "" : wokenWords(result.woken[0]);
}
