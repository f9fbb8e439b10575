#pragma once

// Requests the figures and effects that the fighters of the current scene need from the start. Otherwise they would
// appear only after a moment. Call while the scene is loading; ObjMgr then preloads them.
void requestFigurePreloads();
