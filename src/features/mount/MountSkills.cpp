/*
 * Fills three fixed places with the skills of a mount. Each place is emptied first, so with two
 * skills the third shows nothing left over from another mount.
 */
#include "features/mount/MountSkills.h"
#include "config/tables/MountCfg.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "ui/Screen.h"
#include "ui/TipsManager.h"
#include "ui/widgets/Button.h"

void showMountSkills(DialogUI &screen, const std::vector<int> &skills)
{
	constexpr int PLACES = 3;
	for(int i = 0; i < PLACES; i++) {
		const std::string number = std::to_string(i + 1);
		Node &place = screen.node("nodeSkill" + number);
		place.removeChildren();
		const bool hasSkill = i < std::ssize(skills);
		const MountSkillRow *skill = hasSkill ? the<MountCfg>().getMountSkill(skills[i]) : nullptr;
		// A skill without a table row gets no name, but still its icon and an empty tip.
		screen.node<Label>("ttfSkill" + number).setText(skill ? skill->name : "");
		if(!hasSkill)
			continue;

		auto &icon = place.addNew<Sprite>("zuoqi_xianfeng.png");
		icon.setScale(1.2f);
		icon.addNew<Sprite>(fillPlaceholders("finery_art%d.png", {skills[i]}))
			.setPosition(icon.size().width / 2, icon.size().height / 2);
		const TipMountSkill tip = skill ? TipMountSkill{skill->name, skill->desc} : TipMountSkill{};
		// The tip is copied into the handler, because it has to outlast this function.
		Button::addClickHandler(icon, [&icon, tip] { the<TipsManager>().showTips(TipsType::eMountSkill, tip, icon); });
	}
}
