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
constexpr double SLIDE_SECONDS = 0.15;
constexpr int LEFT = 1, RIGHT = 2;

// The layout contains each part twice, with the number of its side after its name.
std::string getPartName(const char *part, int side)
{
	return part + std::to_string(side);
}

// The hero's picture faces right, those of all others face left. A picture that would not face the middle of the screen
// is mirrored.
std::shared_ptr<Sprite> createSpeakerPicture(const StoryStepRow &step)
{
	const auto &role = the<RoleController>();
	const bool isHero = step.npcHalf.empty(), isLeft = step.side == LEFT;
	std::string file = "images/headandhalf/" + step.npcHalf;
	if(isHero)
		file = getRolePortraitFiles(role.get_career(), role.get_gender()).half;
	const auto picture = std::make_shared<Sprite>(file);
	const bool facesRight = isHero, mustFaceRight = isLeft;
	picture->setMirrored(facesRight != mustFaceRight);
	picture->setAnchor({isLeft ? 0.f : 1.f, 0});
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
			form->node(getPartName(part, side)).setVisible(side == step.side);
	if(step.side == LEFT || step.side == RIGHT)
		showSpeaker();
	showNextLine();
}

void StoryDialog::showSpeaker()
{
	const bool isHero = step.npcName.empty() || step.npcName == "主角";
	auto &name = form->node<Label>(getPartName("ttfName", step.side));
	name.setText(isHero ? the<RoleController>().get_name() : step.npcName);
	fitPanelToTitle(form->node<Panel>(getPartName("plaque", step.side)), name);

	// The nodes NPCNode1 and NPCNode2 are where a portrait starts, NPCNode3 and NPCNode4 where it stops.
	Node &start = form->node(getPartName("NPCNode", step.side));
	const Node &end = form->node(getPartName("NPCNode", step.side + 2));
	const float distance = start.position().distance(end.position());
	inward = step.side == LEFT ? distance : -distance;

	portrait = createSpeakerPicture(step);
	start.add(portrait);
	portrait->setOpacity(0);
	portrait->run(parallel(moveBy(SLIDE_SECONDS, {inward, 0}), fadeIn(SLIDE_SECONDS)));
}

void StoryDialog::showNextLine()
{
	if(nextLine == step.dialogues.size())
		return closeDialog();
	if(step.side == LEFT || step.side == RIGHT)
		form->node<Label>(getPartName("ttfDialogue", step.side)).setText(step.dialogues[nextLine]);
	nextLine++;
	if(the<GameCfg>().sanity_mode())
		showNextLine();
}

void StoryDialog::closeDialog()
{
	const auto callback = std::exchange(onEnded, nullptr);
	if(!callback)
		return; // The dialog is already closing.

	if(portrait)
		portrait->run(parallel(moveBy(SLIDE_SECONDS, {-inward, 0}), fadeOut(SLIDE_SECONDS)));
	const auto removeAndCall = [this, callback] {
		remove();
		callback();
	};
	run(sequence(wait(SLIDE_SECONDS), call(removeAndCall)));
}
