#pragma once

// Handles the server's messages about objects in the scene: where they walk, how they strike, who dies. Messages about
// objects that aren't in the scene are ignored.
void subscribeToSceneMessages();
