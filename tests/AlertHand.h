#pragma once
#include "engine/Input.h"
#include "engine/Label.h"
#include "engine/Theatre.h"
#include "ui/AlertManager.h"

// The alert that stands, as the player reads and answers it.
std::string askedByAlert();
void answerAlert(const std::string &button); // "btnOk" or "btnCancel"
