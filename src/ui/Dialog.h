#pragma once
#include "engine/Layout.h"
#include "ui/DialogTable.h"

class DialogUI;

// The node of one open dialog, with its layout. It outlives its screen's end by the hide action.
class Dialog : public Node {
public:
	explicit Dialog(const DialogInfo &info);

	void show(std::function<void()> shown = {});
	void hide(bool keepTextures = false); // once; the screen is cleaned up at its start
	bool isShow() const { return showing; }

	const char *getRes() const { return info.layout; }
	DialogType::Value getType() const { return info.type; }
	DialogInfo::Show action() const { return info.show; }
	Size getSize() const; // of the node "bg", or of the screen
	const std::shared_ptr<Layout> &layout() const { return form; }

	std::shared_ptr<DialogUI> owner; // the screen, as long as the dialog lives
	std::function<void()> autolayout; // after the open dialogs were placed side by side
	bool isRemoveTexture = true; // whether its end may free pictures that nobody uses
	bool coversTown; // the town's HUD slides away as it comes, and back as soon as one of these goes

private:
	friend class UIMgr;
	void hideCompletely();

	const DialogInfo info;
	std::shared_ptr<Layout> form;
	bool showing = false;
};
