#pragma once
#include "battle/show/SceneEffect.h"
#include "engine/Theatre.h"
#include "ui/Dialog.h"
#include "ui/Screen.h"

// Conditions to wait for before a picture is saved, for example ASSERT_TRUE(wait(hasOpened<MailUI>)).

// Whether the screen is open and its opening animation has ended.
inline bool hasOpened(const std::string &screenName)
{
	const DialogUI *screen = the<Screens>().findScreen(screenName);
	return screen && screen->isBuilt() && !screen->dialog()->layout()->root()->hasActions();
}

template <class Screen> bool hasOpened()
{
	return hasOpened(Screen::NAME);
}

// Whether no announcement is visible in front of the screens, such as the hero's new power.
inline bool areAnnouncementsOver()
{
	const auto isAnnouncement = [](Node *node) { return dynamic_cast<SceneEffect *>(node) != nullptr; };
	return std::ranges::none_of(the<Theatre>().stage()->children(), isAnnouncement);
}
