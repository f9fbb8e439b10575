#pragma once
#include "engine/Input.h"
#include "engine/Label.h"
#include "engine/Theatre.h"
#include "ui/AlertManager.h"

// The text of the open alert, or "" if there is none.
std::string alertText();
void tapAlertButton(const std::string &buttonName); // the button is "btnOk" or "btnCancel"
