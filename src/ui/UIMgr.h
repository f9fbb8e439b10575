#pragma once
#include "core/Event.h"
#include "ui/Dialog.h"

inline constexpr EventName<Dialog &> DIALOG_SHOW{"DIALOG_SHOW"}; // it stands
inline constexpr EventName<Dialog &, const std::string &> DIALOG_HIDE{"DIALOG_HIDE"}; // it is gone; its layout

// Keeps the open dialogs: which of them a new one displaces, how they come and go.
class UIMgr {
public:
	UIMgr();
	~UIMgr();

	void showDlg(Dialog &dialog, std::function<void()> shown);
	void hideDlg(Dialog &dialog, bool keepTextures);
	void closeAllDlg();
	void bringForward(Dialog &dialog); // over those that were opened since
	std::vector<Dialog *> getShowingDlgs() const; // in the order in which they were shown

	// The town's HUD slides away under dialogs that cover it; set by whoever shows it.
	std::function<void(bool out)> fadeTownHud;
	bool isTownCovered() const; // by one of them
	// Whether a closing dialog may free pictures: in town, outside of a scene's entry.
	std::function<bool()> mayPurgeTextures;

private:
	void place();
	void scaleIn(Dialog &dialog, std::function<void()> shown);
	void finishHide(Dialog &dialog, bool keepTextures);
	void purgeTextures();

	std::vector<std::shared_ptr<Dialog>> showing;
};
