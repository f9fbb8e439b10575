#pragma once
#include "engine/Geometry.h"
#include <string>

class Label;

// Tables, messages and markup use the pure colours of `Color`. These functions return the matching colours for labels:
// light ones on ink and over the scene, dark ones on paper. Other colours are returned unchanged.
Rgb onInk(Rgb pure);
Rgb onPaper(Rgb pure);

void writeByQuality(Label &label, const std::string &name, int quality); // in the colour of the quality, on ink
