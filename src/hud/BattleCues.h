#pragma once
#include <functional>
#include <string>

// What announces the turns of a battle.

void showGoGo(); // the arrow that points the way on
void hideGoGo();
void showReadyFight(std::function<void()> ended);

// An effect of the resource table over the whole screen. Without a scene it has ended at once.
void showFullScreenUIEffect(int effectId, std::function<void()> ended = {}, int tag = 0);

// As the maps write it: the number of an effect, a music and a sound of sound/scene/. An empty one does nothing.
void showBossAlert(const std::string &effect, const std::string &music, const std::string &sound);
