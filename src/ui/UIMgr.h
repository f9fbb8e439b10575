#pragma once
#include "core/Event.h"
#include "ui/Dialog.h"

inline constexpr EventName<Dialog &> DIALOG_SHOW{"DIALOG_SHOW"}; // the show animation is over
// The dialog was removed. The second argument is the path of its layout.
inline constexpr EventName<Dialog &, const std::string &> DIALOG_HIDE{"DIALOG_HIDE"};

// Manages the open dialogs: their animations, and which of them a new dialog closes.
class UIMgr {
public:
	UIMgr();
	~UIMgr();

	void closeAllDlg();
	void bringToFront(Dialog &dialog);
	std::vector<Dialog *> getShowingDlgs() const; // in the order in which they were shown

	// Slides the town's HUD out of view or back, for dialogs that cover it. Set by that HUD.
	std::function<void(bool out)> fadeTownHud;
	bool isTownCovered() const; // whether a dialog that covers the town's HUD is open
	// Whether a closing dialog may free textures: only in town, and not while a scene loads.
	std::function<bool()> mayPurgeTextures;

private:
	// Only for `Dialog::show` and `Dialog::hide`. To close a screen, call its `hideDlg`, which also ends the screen.
	friend class Dialog;
	void showDlg(Dialog &dialog, std::function<void()> onShown);
	void hideDlg(Dialog &dialog, bool keepTextures);

	void placeDialogs();
	void playShowAnimation(Dialog &dialog, std::function<void()> onEnded);
	void scaleIn(Dialog &dialog, std::function<void()> onEnded);
	void finishHide(Dialog &dialog, bool keepTextures);
	void purgeTextures();

	std::vector<std::shared_ptr<Dialog>> showing;
};
