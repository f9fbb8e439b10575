#pragma once
#include "engine/Geometry.h"
#include <string>

class Label;

// Tables, messages and markup use the pure colours of `Color`. These functions return the matching colours for labels:
// light ones for dark backgrounds ("ink") and over the scene, dark ones for light backgrounds ("paper"). Other colours
// are returned unchanged.
Rgb colorOnDarkBackground(Rgb pureColor);
Rgb colorOnLightBackground(Rgb pureColor);

// Writes the name in the colour of the quality, for a dark background.
void writeInQualityColor(Label &label, const std::string &name, int quality);
