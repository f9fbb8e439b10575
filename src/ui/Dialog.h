#pragma once
#include "engine/Layout.h"
#include "ui/DialogTable.h"

class DialogUI;

// The node of one open dialog, with its layout. The node is removed after the hide animation. The dialog's screen (see
// DialogUI) already ends when that animation starts.
class Dialog : public Node {
public:
	explicit Dialog(const DialogInfo &info);

	void show(std::function<void()> onShown = {});
	// Cleans up the screen and starts the hide animation; further calls do nothing.
	void hide(bool keepTextures = false);
	bool isShow() const { return showing; }

	const char *getRes() const { return info.layout; }
	DialogType::Value getType() const { return info.type; }
	DialogInfo::Show action() const { return info.show; }
	Size getSize() const; // the size of the node "bg", or else of the whole screen
	const std::shared_ptr<Layout> &layout() const { return form; }

	std::shared_ptr<DialogUI> owner; // the dialog's screen, which lives as long as the dialog
	std::function<void()> autolayout; // called after the open dialogs have been placed side by side
	bool isRemoveTexture = true; // whether closing it may free unused textures
	// If true, the town's HUD slides out of view when this dialog opens. It returns as soon as any dialog with this
	// flag closes.
	bool coversTown;

private:
	friend class UIMgr;
	void hideCompletely();

	const DialogInfo info;
	std::shared_ptr<Layout> form;
	bool showing = false;
};
