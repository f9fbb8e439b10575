#pragma once
#include "core/Enums.h"
#include <span>
#include <string_view>

// What every dialog is: one row a screen, by its class.
struct DialogInfo {
	enum class Show { usual, none, scale }; // how it comes and goes
	enum class Again { // what showing it does while it is open or on its way, besides that it comes forward
		asks, // asks the server once more
		locks, // shows the loading effect for a moment
		ignored,
		anew, // opens another one
		refills, // fills the open one: its own `showDlg` sees to that
	};
	const char *name;
	const char *layout; // its identity for all who ask which dialog opened or closed
	DialogType::Value type;
	Show show;
	Again again;
};

std::span<const DialogInfo> allDialogs();
const DialogInfo &dialogInfo(std::string_view name); // throws when there is none

// Whether an open dialog may stay when another one is shown, by their layouts.
bool mayStay(std::string_view openLayout, std::string_view newcomerLayout);

// Whether a screen may also come up in fights, and on the way there. All others belong to the town.
bool isForFights(std::string_view layout);
