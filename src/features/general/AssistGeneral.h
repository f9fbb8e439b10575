#pragma once

struct DATA_GENERAL_INFO;
class ObjMgr;

// Lets the player's general join the hero in a scene of this kind (SceneType), if it allows generals.
void placeAssistGeneral(int sceneType, const DATA_GENERAL_INFO &general);
// To be called before placeAssistGeneral. Otherwise only the general's name would be visible at first.
void preloadAssistGeneral(int sceneType, const DATA_GENERAL_INFO &general, ObjMgr &preloads);
