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

std::string numberedName(const char *name, int number)
{
	return name + std::to_string(number);
}

// The hero's picture faces right, those of all others face left. A picture that would not face the middle of the screen
// is mirrored.
std::shared_ptr<Sprite> createSpeakerPicture(const StoryStepRow &what)
{
	const auto &role = the<RoleController>();
	const bool other = !what.npcHalf.empty();
	const auto picture = std::make_shared<Sprite>(
		other ? "images/headandhalf/" + what.npcHalf : getRolePortraitFiles(role.get_career(), role.get_gender()).half);
	picture->setMirrored(other == (what.side == LEFT));
	picture->setAnchor({what.side == LEFT ? 0.f : 1.f, 0});
	return picture;
}
}

StoryDialog::StoryDialog(const StoryStepRow &step, std::function<void()> onEnded)
	: step(step), onEnded(std::move(onEnded))
{
	form = Layout::load("ui/StoryDialog", {{"onMenuItemDialogClicked", withClickSound([this] { showNextLine(); })}});
	add(form->root());
	scaleBlocksToScreen(*form->root());
	for(int side : {LEFT, RIGHT})
		for(const char *part : {"ttfName", "plaque", "ttfDialogue", "NPCNode"})
			form->node(numberedName(part, side)).setVisible(side == step.side);
	if(step.side == LEFT || step.side == RIGHT)
		showSpeaker();
	showNextLine();
}

void StoryDialog::showSpeaker()
{
	const bool hero = step.npcName.empty() || step.npcName == "主角";
	auto &name = form->node<Label>(numberedName("ttfName", step.side));
	name.setText(hero ? the<RoleController>().get_name() : step.npcName);
	fitPanelToTitle(form->node<Panel>(numberedName("plaque", step.side)), name);
	Node &holder = form->node(numberedName("NPCNode", step.side));
	const float way = holder.position().distance(form->node(numberedName("NPCNode", step.side + 2)).position());
	inward = step.side == LEFT ? way : -way;
	portrait = createSpeakerPicture(step);
	holder.add(portrait);
	portrait->setOpacity(0);
	portrait->run(parallel(moveBy(SLIDE, {inward, 0}), fadeIn(SLIDE)));
}

void StoryDialog::showNextLine()
{
	if(nextLine == step.dialogues.size())
		return closeDialog();
	if(step.side == LEFT || step.side == RIGHT)
		form->node<Label>(numberedName("ttfDialogue", step.side)).setText(step.dialogues[nextLine]);
	nextLine++;
	if(the<GameCfg>().sanity_mode())
		showNextLine();
}

void StoryDialog::closeDialog()
{
	const auto then = std::exchange(onEnded, nullptr);
	if(!then)
		return; // The dialog is already closing.
	if(portrait)
		portrait->run(parallel(moveBy(SLIDE, {-inward, 0}), fadeOut(SLIDE)));
	run(sequence(wait(SLIDE), call([this, then] {
					 remove();
					 then();
				 })));
}
