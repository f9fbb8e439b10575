#pragma once

class Scene;

// Moves up the names of characters who stand close together, so that each can be read. In a crowd, some names are
// hidden.
void separateOverlappingNames(const Scene &scene);
