#pragma once
#include <functional>
#include <string>

// Announcements and signs in a battle.

void showGoGo(); // the arrow that points to the next area
void hideGoGo();
void showReadyFight(std::function<void()> onEnded);

// Plays an effect of the resource table over the whole screen. If there is no scene, `onEnded` is called at once.
void showFullScreenUIEffect(int effectId, std::function<void()> onEnded = {}, int tag = 0);

// Announces a boss, as defined in the maps: an effect id, and the names of a music and a sound in sound/scene/. Empty
// arguments are skipped.
void showBossAlert(const std::string &effect, const std::string &music, const std::string &sound);
