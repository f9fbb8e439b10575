#include "ui/UIMgr.h"
#include "app/GameMgr.h"
#include "battle/show/ArmCache.h"
#include "core/Scheduler.h"
#include "engine/Action.h"
#include "engine/Frames.h"
#include "engine/Layout.h"
#include "engine/Shapes.h"
#include "engine/Textures.h"
#include "engine/Theatre.h"
#include "ui/Screens.h"
#include "ui/TipsManager.h"
#include "ui/UnwantedTaps.h"

namespace {
constexpr double SCALING_SECONDS = 0.2, PAUSE_AFTER_SCALING = 0.1;
constexpr float CLOSED_SCALE = 0.01f;
constexpr bool KEEP_TEXTURES = true; // for closing a dialog
constexpr int VEIL_DEPTH = -99, VEIL_OPACITY = 155, VEIL_TAG = 1; // over the scene, behind the dialog's layout
constexpr int SOFT_VEIL_OPACITY = 163; // as for <fill style="veil"/> in layouts

void fadeInVeil(Node &veil, int opacity)
{
	veil.setOpacity(0);
	veil.run(fadeTo(SCALING_SECONDS, opacity));
}

// The fills behind everything else in a layout, which darken the whole window.
std::vector<Fill *> findVeils(const Node &root)
{
	std::vector<Fill *> veils;
	for(Node *child : root.children()) {
		auto *fill = dynamic_cast<Fill *>(child);
		const bool coversWindow =
			fill && fill->size().width >= root.size().width && fill->size().height >= root.size().height;
		if(!coversWindow)
			break;
		veils.push_back(fill);
	}
	return veils;
}
}

UIMgr::UIMgr() = default;
UIMgr::~UIMgr() = default;

std::vector<Dialog *> UIMgr::getShowingDlgs() const
{
	std::vector<Dialog *> dialogs;
	for(auto &dialog : showing)
		dialogs.push_back(dialog.get());
	return dialogs;
}

bool UIMgr::isTownCovered() const
{
	const auto coversTown = [](auto &dialog) { return dialog->isShow() && dialog->coversTown; };
	return std::ranges::any_of(showing, coversTown);
}

void UIMgr::showDlg(Dialog &dialog, std::function<void()> onShown)
{
	const auto openDialogs = showing; // a copy, because dialogs without a hide animation leave the list at once
	for(auto &openDialog : openDialogs)
		if(!staysOpenBeside(openDialog->info, dialog.info))
			openDialog->hide(KEEP_TEXTURES);
	if(!dialog.isShow()) // a listener has already closed the new dialog
		return;

	const auto newDialog = std::static_pointer_cast<Dialog>(dialog.shared_from_this());
	showing.push_back(newDialog);
	const auto scene = the<GameMgr>().getGameScene();
	Node &parent = scene ? *scene : *the<Theatre>().stage();
	parent.add(newDialog, LayerOrder::eULDialog);
	ignoreDoubleTap(dialog);
	placeDialogs();

	// Holds a weak pointer: the dialog's animation owns this callback, so a shared pointer would keep the dialog alive.
	const auto onAnimationEnded = [weakDialog = dialog.weak_from_this(), onShown = std::move(onShown)] {
		const auto dialog = std::static_pointer_cast<Dialog>(weakDialog.lock());
		if(!dialog || !dialog->isShow())
			return;
		the<Event>().Trigger(DIALOG_SHOW, *dialog);
		if(onShown)
			onShown();
	};
	if(dialog.coversTown && fadeTownHud)
		fadeTownHud(true);
	playShowAnimation(dialog, onAnimationEnded);
}

void UIMgr::playShowAnimation(Dialog &dialog, std::function<void()> onEnded)
{
	constexpr double SECONDS_WITHOUT_ANIMATION = 0.01;
	const Size window = the<Theatre>().visibleSize();
	switch(dialog.action()) {
	case DialogInfo::Show::none:
		the<Theatre>().waitForPicturesInNextFrame(); // otherwise the dialog would appear piece by piece
		return the<Scheduler>().delayCall(std::move(onEnded), SECONDS_WITHOUT_ANIMATION);
	case DialogInfo::Show::scale:
		dialog.add(std::make_shared<Fill>(window, Rgb{0, 0, 0}, VEIL_OPACITY), VEIL_DEPTH);
		break;
	case DialogInfo::Show::usual:
		const auto veil = std::make_shared<Fill>(window, the<LayoutStyles>().color("veil"));
		dialog.add(veil, VEIL_DEPTH, VEIL_TAG);
		fadeInVeil(*veil, SOFT_VEIL_OPACITY);
	}
	scaleIn(dialog, std::move(onEnded));
}

// Places the dialogs side by side around the middle. Each screen can then correct its own position with `autolayout`.
void UIMgr::placeDialogs()
{
	const Size window = the<Theatre>().visibleSize();
	float totalWidth = 0;
	for(auto &dialog : showing)
		totalWidth += dialog->getSize().width;

	float x = (window.width - totalWidth) / 2;
	const auto openDialogs = showing; // a copy, in case `autolayout` closes a dialog
	for(auto &dialog : openDialogs) {
		dialog->setPosition(x, window.height / 2);
		x += dialog->getSize().width;
		if(dialog->autolayout)
			dialog->autolayout();
	}
}

void UIMgr::scaleIn(Dialog &dialog, std::function<void()> onEnded)
{
	Node &root = *dialog.layout()->root();
	for(Fill *veil : findVeils(root)) { // a veil that grows with the dialog would look like a dark box
		veil->moveInto(dialog, VEIL_DEPTH);
		veil->tag = VEIL_TAG;
		fadeInVeil(*veil, veil->opacity());
	}
	root.setAnchor({0.5f, 0.5f});
	root.setPosition(root.size().width / 2, root.size().height / 2);
	root.setScale(CLOSED_SCALE);

	const auto arePicturesLoaded = [] { return the<Textures>().lastFrameHadAllPictures(); };
	root.run(sequence(waitUntil(arePicturesLoaded), ease(Ease::backOut, scaleTo(SCALING_SECONDS, 1)),
					  wait(PAUSE_AFTER_SCALING), call(std::move(onEnded))));
}

void UIMgr::hideDlg(Dialog &dialog, bool keepTextures)
{
	const auto onAnimationEnded = [this, keepTextures, weakDialog = dialog.weak_from_this()] {
		if(const auto dialog = std::static_pointer_cast<Dialog>(weakDialog.lock()))
			finishHide(*dialog, keepTextures);
	};
	if(Stage *stage = the<Theatre>().stage())
		// A quick second tap was meant for the dialog, which may already be gone by then.
		ignoreDoubleTap(*stage);
	if(dialog.coversTown && fadeTownHud)
		fadeTownHud(false); // even if other dialogs that cover it are still open
	if(dialog.action() == DialogInfo::Show::none)
		return onAnimationEnded();

	for(Node *child : dialog.children())
		if(child->tag == VEIL_TAG)
			child->run(fadeTo(SCALING_SECONDS, 0));
	Node &root = *dialog.layout()->root();
	root.stopActions();
	root.run(sequence(ease(Ease::backIn, scaleTo(SCALING_SECONDS, CLOSED_SCALE)), wait(PAUSE_AFTER_SCALING),
					  call(onAnimationEnded)));
}

void UIMgr::finishHide(Dialog &dialog, bool keepTextures)
{
	std::erase_if(showing, [&](auto &it) { return it.get() == &dialog; });
	const std::string layout = dialog.getRes();
	dialog.hideCompletely();
	dialog.remove();
	placeDialogs();
	if(!keepTextures && dialog.isRemoveTexture)
		// Later, when the dialog has released its own textures.
		the<Theatre>().callInNextTick([this] { purgeTextures(); });
	the<Event>().Trigger(DIALOG_HIDE, dialog, layout);
}

void UIMgr::purgeTextures()
{
	if(!mayPurgeTextures || !mayPurgeTextures())
		return;
	constexpr bool KEEP_FIGURES_IN_USE = true;
	the<ArmCache>().removeAllTemp(KEEP_FIGURES_IN_USE);
	the<Frames>().freeUnusedPictures();
}

void UIMgr::bringToFront(Dialog &dialog)
{
	const auto it = std::ranges::find(showing, &dialog, &std::shared_ptr<Dialog>::get);
	if(it == showing.end() || *it == showing.back())
		return;
	std::rotate(it, it + 1, showing.end());
	dialog.setDepth(dialog.depth());
	ignoreDoubleTap(dialog);
}

void UIMgr::closeAllDlg()
{
	the<Screens>().closeScreensWaitingForReplies();
	const auto openDialogs = showing;
	for(auto &dialog : openDialogs)
		dialog->hide(KEEP_TEXTURES);
	the<TipsManager>().hideTips(); // the nodes that they describe are gone

	// A dialog that opened because another one closed stays open.
	std::erase_if(showing, [&](auto &dialog) { return std::ranges::find(openDialogs, dialog) != openDialogs.end(); });
}
