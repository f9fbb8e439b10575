#include "ui/FloatingMsg.h"
#include "app/GameMgr.h"
#include "battle/show/SceneEffect.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "features/guild/GuildController.h"
#include "hud/OpenFunction.h"
#include "ui/NodeTools.h"
#include "ui/UIMgr.h"
#include "ui/widgets/HtmlText.h"

namespace {
constexpr int CARRIER = 701; // id of the figure whose animation moves and fades a message
constexpr const char *MESSAGE_BONE = "txt", *LIGHT_BONE = "LightLine"; // bones of the carrier
constexpr const char *MESSAGE_SOUND = "sound/ui/alert.mp3";
constexpr const char *BAR_PICTURE = "common_toast.png";
constexpr Size BAR_SIZE{750, 50};
// Vertical position of a message while a newly unlocked function is presented, as a fraction of the screen's height.
constexpr float HEIGHT_BELOW_NEW_FUNCTION = 0.28f;
constexpr HtmlTextOptions TEXT_OPTIONS{.line_size = {900, 24}, .alignment = ALIGNMENT_BOTTOM_LEFT};

void addMessageBar(Node &message, Size size)
{
	the<Frames>().addSheet("ui/common");
	// Without insets at the sides, the whole picture is stretched, so that both ends fade out at any width.
	message.addNew<Panel>(BAR_PICTURE, size, Insets{.top = 5, .bottom = 5});
}

// Plays the carrier figure at this place. `makeMessage` creates the message as soon as the figure has loaded.
void showRisingMessage(Vec2 position, std::function<std::shared_ptr<Node>(Armature &carrier)> makeMessage)
{
	the<SoundManager>().playEffect(MESSAGE_SOUND);

	const auto attachMessage = [makeMessage = std::move(makeMessage)](Graph &carrier) {
		const auto message = makeMessage(*carrier.getArmature());
		message->passOpacityToChildren(true);
		carrier.getArmature()->attachNode(MESSAGE_BONE, message);
	};

	// A new function is presented in the middle of the screen, so the message goes below it.
	if(the<OpenFunction>().isShowingOpenFunction() && the<UIMgr>().getShowingDlgs().empty())
		position.y = the<Theatre>().visibleSize().height * HEIGHT_BELOW_NEW_FUNCTION;

	const auto effect = SceneEffect::create(CARRIER, {.onLoaded = attachMessage});
	effect->setPosition(position);
	effect->setScale(the<GameMgr>().getScaleFactor());
	the<Theatre>().stage()->add(effect, LayerOrder::eULAlert);
}

// Converts fractions of the screen's width and height to a position.
Vec2 screenPosition(float x, float y)
{
	const Size window = the<Theatre>().visibleSize();
	return {window.width * x, window.height * y};
}

Markup orUnknownError(const Markup &message)
{
	return message.empty() ? markup("common.unknownmsg") : message;
}

bool isSuffixFor(const RewardItem &item, int suffixFor)
{
	return suffixFor == 0 || suffixFor == item.type || suffixFor == adaptToPlayerCareer(item).goods_id;
}

Markup formatRewardLine(const RewardItem &item, const RewardMsg &how)
{
	Markup line = markup("reward.get_reward") + translateRewardItemToHtmlText(item);
	if(isSuffixFor(item, how.suffixFor))
		line += how.suffix;
	if(!how.guildTech || item.type != RewardType::eCoin)
		return line;

	const int bonusPercent = the<GuildController>().getCurTechPerByType(UnionTechAddType::eCoin);
	if(bonusPercent > 0) {
		const std::string bonus =
			text("camp.tech_per_prefix") + std::to_string(bonusPercent) + text("camp.tech_per_suffix");
		line += colorByQuality(GoodQuality::GREEN, bonus);
	}
	return line;
}
}

void showMsg(const Markup &what)
{
	showRisingMessage(screenPosition(0.5f, 0.5f), [what = orUnknownError(what)](Armature &) {
		auto message = std::make_shared<Node>();
		addMessageBar(*message, BAR_SIZE);

		auto &lines = message->addNew<HtmlText>(what, TEXT_OPTIONS);
		const Size size = lines.size();
		lines.setPosition(-size.width / 2, -std::max(13.0f, size.height / 2)); // centred; a single line slightly lower
		return message;
	});
}

void showMsg(std::string_view what)
{
	showMsg(escapeTags(what));
}

void showFailMsg(const Markup &what)
{
	showMsg(colorByQuality(GoodQuality::RED, orUnknownError(what)));
}

void showFailMsg(std::string_view what)
{
	showFailMsg(escapeTags(what));
}

Markup formatRewardLines(const RewardItems &rewards, const RewardMsg &how)
{
	Markup lines;
	for(auto &item : rewards) {
		const bool isFirst = &item == &rewards.front();
		if(!isFirst)
			lines += LINE_BREAK;
		lines += formatRewardLine(item, how);
	}
	return how.header.empty() ? lines : how.header + LINE_BREAK + lines;
}

void showRewardMsg(const RewardItems &rewards, const RewardMsg &how)
{
	const auto makeMessage = [lines = orUnknownError(formatRewardLines(rewards, how))](Armature &carrier) {
		carrier.showDisplay(LIGHT_BONE, -1); // hides the light, which only fits the edge of the usual bar

		auto message = std::make_shared<Node>();
		auto text = std::make_shared<HtmlText>(lines, TEXT_OPTIONS);
		const Size size = text->size();
		addMessageBar(*message, {size.width * 2, size.height + 20});
		text->setPosition(-size.width / 2, -size.height / 2);
		message->add(text);
		return message;
	};
	showRisingMessage(screenPosition(0.5f, 0.45f), makeMessage);
}

void showMsg2(std::shared_ptr<Node> node, double delay)
{
	if(!node)
		return;
	the<SoundManager>().playEffect(MESSAGE_SOUND);

	auto &holder = the<Theatre>().stage()->addNew<Node>();
	holder.setDepth(LayerOrder::eULAlert);
	placeInMiddle(holder);

	auto &message = holder.addNew<Node>();
	message.passOpacityToChildren(true);
	addMessageBar(message, BAR_SIZE);
	message.add(std::move(node));

	auto riseAndFade = parallel(moveTo(0.5, {0, 150}), fadeOut(0.5));
	message.run(sequence(wait(delay), std::move(riseAndFade), call([&holder] { holder.remove(); })));
}
