#pragma once

class Scene;

// Lifts the names of people who stand close together, so that each can be read. In a throng some go unnamed.
void partNames(const Scene &scene);
