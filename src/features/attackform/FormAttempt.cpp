/*
 * Leads one attempt through its phases: striking, waiting for the reply, broken, and back to none.
 * The end of the strike animation sends the request. A failure or the timeout then ends the
 * attempt, while a success starts a chain of callbacks: the statue falls, the ring turns, and a
 * completed level also shows a message that the player has to close. The chain finishes in end(),
 * which tells the screen through onEnded.
 */
#include "features/attackform/FormAttempt.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/AttFormCfg.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Shapes.h"
#include "engine/Theatre.h"
#include "features/attackform/StatueRing.h"
#include "net/GameSocket.h"
#include "ui/CombatPower.h"
#include "ui/Dialog.h"
#include "ui/NodeTools.h"
#include "ui/Screen.h"
#include "ui/UnwantedTaps.h"

namespace {
constexpr int REPLY_TIMEOUT_TAG = 13101; // tag of the action that waits for the server's reply

// Returns the statue that was broken last.
FormStep getBrokenStep(const FormInfo &info)
{
	// The info already names the next statue. Level 3, step 5 means that statue 4 of level 3 has
	// fallen; level 3, step 1 means the last statue of level 2.
	if(info.step > 1)
		return {info.lv, info.step - 1};
	return {info.lv - 1, AttackFormController::STEPS};
}

// Covers the whole screen wherever the parent is, and takes all touches.
void addDarkness(Node &parent)
{
	constexpr int OPACITY = 155, SCALE = 3;
	const Size screen = the<Theatre>().visibleSize();
	auto &darkness = parent.addNew<Fill>(screen, Rgb{0, 0, 0});
	darkness.setOpacity(OPACITY);
	darkness.setScale(SCALE);
	darkness.setPosition(-screen.width * SCALE / 2, -screen.height * SCALE / 2);
	blockTouchesBehind(darkness);
}
}

FormAttempt::FormAttempt(const DialogUI &screen, std::function<void()> onEnded)
	: screen(screen), onEnded(std::move(onEnded))
{
}

bool FormAttempt::isRunningFor(int formId) const
{
	// The phase is tested first because `form` is null before the first attempt and keeps its old
	// value after an attempt has ended.
	return isRunning() && form->id == formId;
}

// Call this only when no attempt is running, since it overwrites the fields of the last one. The
// row and the ring are kept as pointers and must outlive the attempt.
void FormAttempt::start(const AttFormRow &newForm, StatueRing &newRing, int paymentType)
{
	phase = Phase::striking;
	form = &newForm;
	ring = &newRing;

	const FormInfo *oldInfo = the<AttackFormController>().getAttackFormInfo(form->id);
	// A formation without an entry starts at statue 1. The clamp keeps the number within the ring,
	// which counts its statues from 1.
	const int statue = oldInfo ? std::clamp<int>(oldInfo->step, 1, AttackFormController::STEPS) : 1;
	ring->playStrike(statue, [this, paymentType] { requestResult(paymentType); });
}

void FormAttempt::requestResult(int paymentType)
{
	if(!screen.isBuilt()) // the player has left the screen during the animation
		return;
	// The phase and the timeout are set before the request goes out, so its reply can't meet the
	// striking phase, in which onFailed does nothing.
	phase = Phase::waitingForReply;
	endIfNoReply();
	the<AttackFormController>().attackForm(form->id, paymentType);
}

// Ends the attempt if the connection is lost or the server doesn't reply in time.
void FormAttempt::endIfNoReply()
{
	constexpr double TIMEOUT_SECONDS = 5;
	// Comparing the number also notices a connection that was lost and replaced between two
	// checks, when the socket state alone would look fine.
	const int connection = the<GameSocket>().connectionNumber();
	const double endTime = the<Theatre>().engineTime() + TIMEOUT_SECONDS;
	const auto hasFailed = [=] {
		return the<Theatre>().engineTime() >= endTime || the<GameSocket>().connectionNumber() != connection ||
			   the<GameSocket>().get_socket_state() != Connection::connected;
	};
	screen.dialog()->run(sequence(waitUntil(hasFailed), call([this] { end(); })), REPLY_TIMEOUT_TAG);
}

void FormAttempt::end()
{
	// Without this, the old timeout could end the next attempt. The phase is reset before onEnded,
	// so the callback already finds isRunning() false.
	screen.dialog()->stopActionsWithTag(REPLY_TIMEOUT_TAG);
	phase = Phase::none;
	onEnded();
}

// ---------------------------------------------------------------- the server's reply

void FormAttempt::onFailed()
{
	if(phase == Phase::waitingForReply)
		end();
}

// If the hero is still striking, this is the late reply to an attempt that has timed out. It counts for this one.
void FormAttempt::onStatueBroken(const FormInfo &newInfo)
{
	// A second success during the fall or the turn would start the chain of animations again.
	if(phase == Phase::broken)
		return;
	screen.dialog()->stopActionsWithTag(REPLY_TIMEOUT_TAG);
	phase = Phase::broken;
	info = newInfo;
	// If the same statue is still being struck, this replaces the strike's callback, so the
	// request of that strike is never sent.
	ring->playFall(getBrokenStep(info).pos, [this] { turnRing(); });
}

void FormAttempt::turnRing()
{
	const FormStep broken = getBrokenStep(info);
	ring->addLight(broken.pos, broken.lv);
	ring->turnToNextStatue([this] { onRingTurned(); });
}

void FormAttempt::onRingTurned()
{
	constexpr int LEVEL_EFFECT = 96;
	const bool isLevelComplete = info.step <= 1;
	// Tested first, so a complete formation keeps its lights and its fallen statues and goes
	// straight to the message.
	if(info.isComplete())
		return showFormUpgradeMsg();
	if(!isLevelComplete)
		return end();

	ring->removeLights();
	screen.node("nodeUpdateEffect").add(SceneEffect::create(LEVEL_EFFECT, {.onEnded = [this] { raiseStatues(); }}));
}

void FormAttempt::raiseStatues()
{
	ring->raiseStatues();
	showFormUpgradeMsg();
}

void FormAttempt::showFormUpgradeMsg()
{
	const auto message = std::make_shared<Node>();
	addDarkness(*message);

	// Holds the message by plain reference. A shared pointer would close a circle, since the
	// message owns the layout and the layout owns this handler, and neither would be freed.
	const auto close = [this, &shownMessage = *message] {
		shownMessage.remove();
		end();
	};
	const auto layout = Layout::load("ui/attackFormStepUpgrade", {{"onCloseClick", withClickSound(close)}}, {1, 1});
	const int64_t power = count_ba_attr_power(form->attr_type, info.lv_add);
	layout->node<Label>("labelFormName").setText(form->name + text("attackform.form"));
	// The info is already on the next level: with lv 4, the message names Lv3.
	layout->node<Label>("labelFormLv").setText("Lv" + std::to_string(info.lv - 1));
	layout->node<Label>("labelAttrType").setText(getBaTypeStr(form->attr_type));
	layout->node<Label>("labelAttrValueAdded").setText("+" + std::to_string(info.lv_add));
	layout->node<Label>("labelPower").setText("+" + std::to_string(power));

	message->add(layout->root());
	message->attachedData<std::shared_ptr<Layout>>() = layout; // keeps the button's handler alive
	screen.node("nodeUpdateEffect").add(message);
}
