#pragma once
#include "core/Enums.h"
#include <span>
#include <string_view>

// The properties of a dialog. The table has a row for each screen class.
struct DialogInfo {
	enum class Show { usual, none, scale }; // the animation when the dialog opens and closes
	// What `showDlg` does if the screen is already open or loading. It also brings the screen to the front.
	enum class Again {
		asks, // requests its data from the server again
		locks, // shows the loading effect for a moment
		ignored,
		anew, // opens another instance
		refills, // updates the open instance; such a screen has its own `showDlg`
	};
	enum Flags {
		// Never closes other dialogs when it opens. For screens that open by themselves, on a message from the server,
		// or from buttons in many screens.
		HIDES_NOTHING = 1,
		// May also open during fights and on the way into one; all others open only in town. For results and pauses,
		// chat and player details, the store and its receipts.
		IN_FIGHTS = 2,
	};
	const char *name;
	const char *layout; // also identifies the dialog, for example in DIALOG_HIDE
	DialogType::Value type;
	Show show;
	Again again;
	int flags = 0;
};

std::span<const DialogInfo> allDialogs();
const DialogInfo &getDialogInfo(std::string_view name); // throws if the name is unknown

// Whether an open dialog stays open when another one is shown.
bool staysOpenBeside(const DialogInfo &open, const DialogInfo &newcomer);
