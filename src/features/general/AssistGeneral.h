#pragma once

struct DATA_GENERAL_INFO;

// Lets the player's general join him in a scene of this kind (SceneType), where generals do.
void placeAssistGeneral(int sceneType, const DATA_GENERAL_INFO &general);
