#pragma once
#include "engine/Geometry.h"
#include <string>

class Label;

// Tables, messages and markup speak of pure colours (`Color`). These are the dyes that labels show for them: light ones
// on ink and over the scene, dark ones on paper. A colour without a dye stays as it is.
Rgb onInk(Rgb pure);
Rgb onPaper(Rgb pure);

void writeByQuality(Label &label, const std::string &name, int quality); // what is rare has its colour, on ink
