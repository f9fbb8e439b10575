/*
 * Takes a dialog from loading its layout to the start of its hide animation. show sets the flag
 * that hide needs and clears at once, so a repeated hide returns early. hide cleans up the screen
 * before UIMgr animates the node.
 */
#include "ui/Dialog.h"
#include "core/SoundManager.h"
#include "engine/Theatre.h"
#include "engine/Touch.h"
#include "ui/Screen.h"
#include "ui/UIMgr.h"
#include "ui/UnwantedTaps.h"

Dialog::Dialog(const DialogInfo &info)
	: coversTown(info.show == DialogInfo::Show::usual), info(info), form(Layout::load(info.layout))
{
	form->setOptionalHandler("onCloseClick", [this](int, Node &) { hide(); });
	add(form->root());
}

void Dialog::show(std::function<void()> onShown)
{
	showing = true;
	the<UIMgr>().showDlg(*this, std::move(onShown));
}

void Dialog::hide(bool keepTextures)
{
	if(!showing)
		return;
	showing = false;
	the<TouchDispatcher>().cancelTouchesOn(*this); // ends current touches, so that they press no button
	if(owner)
		owner->cleanup(keepTextures);
	blockTouchesBehind(addNew<Node>()); // blocks touches during the hide animation
	the<UIMgr>().hideDlg(*this, keepTextures);
	the<SoundManager>().playEffect("sound/ui/back.wav");
}

void Dialog::hideCompletely()
{
	if(owner)
		owner->hideCompletely();
}

Size Dialog::getSize() const
{
	const Node *background = form->find("bg");
	if(!background)
		return the<Theatre>().visibleSize();
	// The scale counts too: a background 400 wide at scale 1.5 gives a width of 600.
	return {background->size().width * background->scaleX(), background->size().height * background->scaleY()};
}
