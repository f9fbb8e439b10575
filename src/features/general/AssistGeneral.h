#pragma once

struct DATA_GENERAL_INFO;
class ObjMgr;

// Lets the player's general join him in a scene of this kind (SceneType), where generals do.
void placeAssistGeneral(int sceneType, const DATA_GENERAL_INFO &general);
// Before that: else only his name would be there at first.
void preloadAssistGeneral(int sceneType, const DATA_GENERAL_INFO &general, ObjMgr &preloads);
