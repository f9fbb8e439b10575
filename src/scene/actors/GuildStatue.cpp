/*
 * Displays a guild's statue and offers a conversation while the hero stands in front of it.
 * `refreshData` swaps the picture and text, and `step` compares the hero's presence with that of
 * the previous step, so the conversation is opened or closed once per change.
 */
#include "scene/actors/GuildStatue.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "hud/Conversation.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "ui/Screens.h"
#include "ui/widgets/Palette.h"
#include <utility>

std::shared_ptr<GuildStatue> GuildStatue::create(int careerGender, const std::string &guild)
{
	auto statue = std::make_shared<GuildStatue>();
	statue->refreshData(careerGender, guild);
	return statue;
}

GuildStatue::GuildStatue() : Obj(0, ObjType::eGuildBattleStatue) {}

void GuildStatue::refreshData(int careerGender, const std::string &guild)
{
	// The picture is replaced on each refresh, whereas the label is created once and reused. The
	// pointer is cleared because the function may return without a new picture.
	if(spr)
		spr->remove();
	spr = nullptr;
	setVisible(careerGender > 0);
	if(careerGender <= 0)
		return;

	spr = &addNew<Sprite>("images/guildbattle_statue/" + std::to_string(careerGender) + ".png");
	spr->setScale(0.8f);
	spr->setPosition(0, 170);
	if(!label) {
		label = &addNew<Label>("", TextStyle{.size = 20, .outline = 2});
		label->setColor(colorOnDarkBackground(Color::WHITE));
		label->setPosition(0, 30);
		label->setDepth(1);
	}
	label->setText(guild);
}

// Doesn't call Obj::step, since a statue does nothing that fighters do.
void GuildStatue::step(double)
{
	if(!visible())
		return;
	const MainRole *hero = scene()->hero();
	const bool wasHeroHere = isHeroHere;
	isHeroHere = hero && getBoundingBox().contains(hero->position());
	if(isHeroHere == wasHeroHere)
		return;
	if(isHeroHere)
		showConversation([] { the<Screens>().show("GuildBattleEntry"); });
	else
		hideConversation();
}

void GuildStatue::onLeaveScene()
{
	// Leaving the scene with the hero still here would otherwise leave the conversation open.
	if(isHeroHere)
		hideConversation();
	Obj::onLeaveScene();
}

Rect GuildStatue::getBoundingBox() const
{
	// For a statue at (500, 100), this covers x from 385 to 615 and y from 90 to 210.
	return {position().x - 115, position().y - 10, 230, 120};
}
