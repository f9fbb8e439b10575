#pragma once

// Gives GameMgr all feature controllers, in the order in which they receive messages, and the developer scenes.
void registerControllersAndScenes();
