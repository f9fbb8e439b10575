#pragma once
#include "AlertHand.h"
#include "MemoryHttp.h"
#include "TextsIn.h"
#include "app/GameMgr.h"
#include "config/GameCfg.h"
#include "core/MultiLang.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include "features/GrownTest.h"
#include "features/login/Session.h"
#include "gameserver/OperatorSite.h"
#include "net/messages/pt_10.h"
#include "scene/SceneEntry.h"

// Logs in as a player would. The operator's web pages are answered from memory.
template <class Base> class LoginSteps : public Base {
protected:
	static constexpr const char *ACCOUNT = "me", *HERO = "影";

	template <class... Args> explicit LoginSteps(Args &&...args) : Base(std::forward<Args>(args)...)
	{
		http->respond = [this](const HttpRequest &request) {
			const auto page = site.answer(request.url.substr(request.url.find('/', 8)), request.post);
			return HttpAnswer{page.status, 0, page.body};
		};
	}

	// ---------------------------------------------------------------- the way into the game

	void openLogin()
	{
		Runtime::current()->provide<Http>(http);
		the<GameCfg>().loginInfoServer = OPERATOR;
		the<GameCfg>().loadAllTablesAtOnce();
		the<GameMgr>().gotoLoginScene();
		this->tick(1);
	}
	void logIn(const std::string &account = ACCOUNT)
	{
		openLogin();
		typeText(account);
		pressKey("return");
	}
	// Logs in with an account that has no role yet.
	void openRoleCreation()
	{
		logIn();
		waitForRoleScreen(LoginPhase::Creating);
	}
	// Logs in with an account that already has roles.
	void openRoleChoice(const std::string &account = ACCOUNT)
	{
		logIn(account);
		waitForRoleScreen(LoginPhase::Choosing);
	}
	void enterTown(const std::string &account = ACCOUNT)
	{
		createHero(account);
		openRoleChoice(account);
		pressKey("return");
		ASSERT_TRUE(reachesPhase(LoginPhase::Playing));
		this->tick(1);
	}
	std::shared_ptr<Player> createHero(const std::string &account = ACCOUNT)
	{
		return this->server().createRole(account, HERO + std::to_string(heroCount++), Career::eSword,
										 GenderType::Female);
	}

	bool reachesPhase(LoginPhase phase, double seconds = 10)
	{
		return this->wait([phase] { return the<Session>().phase == phase; }, seconds);
	}
	// Waits until the screen for creating or choosing a role reacts to keys. It ignores them while it fades in.
	void waitForRoleScreen(LoginPhase phase)
	{
		ASSERT_TRUE(reachesPhase(phase));
		this->tick(0.5);
	}

	// ---------------------------------------------------------------- what the player does and sees

	void pressKey(const std::string &key)
	{
		the<Input>().keyDown(key);
		the<Input>().keyUp(key);
		this->tick(0.1);
	}
	void typeText(const std::string &text)
	{
		the<Input>().typeText(text);
		this->tick(0.1);
	}
	bool isShown(const std::string &text) { return isTextVisible(*the<Theatre>().stage(), text); }
	bool waitForAlert(const std::string &textKey, double seconds = 10)
	{
		return this->wait([&] { return alertText() == text(textKey); }, seconds);
	}
	bool waitForNoAnswerAlert() { return waitForAlert("login.no_answer", 16); }
	// Answers the alert. The game must then start anew.
	void expectRestartAfterAlert()
	{
		const Runtime *oldRuntime = Runtime::current();
		tapAlertButton("btnOk");
		this->tick();
		EXPECT_NE(Runtime::current(), oldRuntime);
	}

	// ---------------------------------------------------------------- the servers

	// From now on the server refuses every login. It encrypts the refusal, as it does with every reply to a login.
	void refuseLogins(uint8_t reason)
	{
		this->server().template answer<LogIn>([this, reason](Line &line, const LogIn &request) {
			line.startEncryption(request.account + this->server().encryptionKeySuffix());
			return LoggedIn{reason};
		});
	}
	// Closes all connections, and accepts new ones at once.
	void restartListening()
	{
		this->server().shutDown();
		acceptConnections();
	}
	void acceptConnections() { this->server().restart(the<Tcp>().listen(the<GameCfg>().port)); }

	static constexpr const char *OPERATOR = "http://operator"; // has no page for the check of the game's version
	std::shared_ptr<MemoryHttp> http = std::make_shared<MemoryHttp>();
	OperatorSite site{8080};

private:
	int heroCount = 0;
};
using LoginTest = LoginSteps<GameTest>;
