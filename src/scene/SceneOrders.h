#pragma once

// Handles the server's messages about the scene: new monsters, items, mounts and cleared areas. This includes
// FighterOrders. Messages about objects that aren't in the scene are ignored.
void subscribeToSceneMessages();
