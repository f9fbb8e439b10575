#include "features/story/StoryDialog.h"
#include "config/GameCfg.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "features/role/RoleController.h"
#include "ui/NodeTools.h"
#include "ui/Portraits.h"
#include <utility>

namespace {
constexpr double SLIDE = 0.15; // seconds
constexpr int LEFT = 1, RIGHT = 2;

std::string numbered(const char *name, int number)
{
	return name + std::to_string(number);
}

// The hero's picture faces right, those of all others face left. A picture that would not face the middle of the screen
// is mirrored.
std::shared_ptr<Sprite> pictureOf(const StoryStepRow &what)
{
	const auto &role = the<RoleController>();
	const bool other = !what.npcHalf.empty();
	const auto picture = std::make_shared<Sprite>(
		other ? "images/headandhalf/" + what.npcHalf : getRoleHeadAndHalf(role.get_career(), role.get_gender()).half);
	picture->setMirrored(other == (what.side == LEFT));
	picture->setAnchor({what.side == LEFT ? 0.f : 1.f, 0});
	return picture;
}
}

StoryDialog::StoryDialog(const StoryStepRow &what, std::function<void()> over) : what(what), over(std::move(over))
{
	form = Layout::load("ui/StoryDialog", {{"onMenuItemDialogClicked", withClickSound([this] { next(); })}});
	add(form->root());
	scaleBlocksToScreen(*form->root());
	for(int side : {LEFT, RIGHT})
		for(const char *part : {"ttfName", "plaque", "ttfDialogue", "NPCNode"})
			form->node(numbered(part, side)).setVisible(side == what.side);
	if(what.side == LEFT || what.side == RIGHT)
		showSpeaker();
	next();
}

void StoryDialog::showSpeaker()
{
	const bool hero = what.npcName.empty() || what.npcName == "主角";
	auto &name = form->node<Label>(numbered("ttfName", what.side));
	name.setText(hero ? the<RoleController>().get_name() : what.npcName);
	fitPanelToTitle(form->node<Panel>(numbered("plaque", what.side)), name);
	Node &holder = form->node(numbered("NPCNode", what.side));
	const float way = holder.position().distance(form->node(numbered("NPCNode", what.side + 2)).position());
	inward = what.side == LEFT ? way : -way;
	portrait = pictureOf(what);
	holder.add(portrait);
	portrait->setOpacity(0);
	portrait->run(parallel(moveBy(SLIDE, {inward, 0}), fadeIn(SLIDE)));
}

void StoryDialog::next()
{
	if(line == what.dialogues.size())
		return close();
	if(what.side == LEFT || what.side == RIGHT)
		form->node<Label>(numbered("ttfDialogue", what.side)).setText(what.dialogues[line]);
	line++;
	if(the<GameCfg>().sanity_mode())
		next();
}

void StoryDialog::close()
{
	const auto then = std::exchange(over, nullptr);
	if(!then)
		return; // The dialog is already closing.
	if(portrait)
		portrait->run(parallel(moveBy(SLIDE, {-inward, 0}), fadeOut(SLIDE)));
	run(sequence(wait(SLIDE), call([this, then] {
					 remove();
					 then();
				 })));
}
