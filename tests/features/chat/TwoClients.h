#pragma once
#include "GameTest.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "engine/Input.h"
#include "engine/Tcp.h"
#include "engine/Theatre.h"
#include "features/chat/ChatUI.h"
#include "features/chat/VoiceButton.h"

// For tests of voice messages in the chat.
class TalkingTest : public GameTest {
protected:
	static Vec2 centerOf(const Node &node)
	{
		return node.localToWorld({node.size().width / 2, node.size().height / 2});
	}
	void recordVoiceMessage()
	{
		const Vec2 voiceButton = centerOf(ChatUI::getInstance()->node("sprVoice"));
		the<Input>().touchBegan(1, voiceButton);
		tick(0.5);
		EXPECT_TRUE(findVisibleNode("nodeRecord"));
		the<Input>().touchEnded(1, voiceButton);
		tick(1);
	}
	VoiceButton::State firstVoiceMessageState()
	{
		return static_cast<VoiceButton *>(findVisibleNode("voice")->parent())->state();
	}
};

// Two clients whose players are in the same town. The test controls one of them at a time.
class TwoClientsTest : public TalkingTest {
protected:
	TwoClientsTest()
	{
		enterGame("灯影");
		Tcp &network = the<Tcp>();
		Launch launch{
			.package = SOURCE_ROOT, .data = files.path("other"), .settings = {{"traffic_key_suffix", "123456789012"}}};
		launch.prepare = [&, this] {
			Runtime::current()->provide<Tcp>(std::shared_ptr<Tcp>(std::shared_ptr<Tcp>(), &network));
			the<WallClock>().setTime(weather().startTime);
			the<Log>().onConsoleLine = [](const std::string &) {};
			the<Log>().notifyException = [this](const std::string &line) { errors.push_back(line); };
			the<Theatre>().callEveryTick(serverPoll, [this] { server().tick(); });
		};
		other = std::make_unique<Client>(std::move(launch));
		std::swap(client, other);
		enterGame("阿九", "another");
	}
	~TwoClientsTest() override
	{
		if(!firstIsCurrent)
			switchClient();
		other.reset(); // the second client uses the first one's network, so destroy it first
		client->tick(0);
	}

	void switchClient()
	{
		std::swap(client, other);
		firstIsCurrent = !firstIsCurrent;
		client->tick(0);
	}
	void tickBoth(double seconds)
	{
		for(int i = 0; i < 2; i++) {
			tick(seconds);
			switchClient();
		}
	}
	// Lets time pass for both clients in small steps, one after the other.
	void tickAlternately(double seconds, double step = 1 / 15.0)
	{
		for(double passed = 0; passed < seconds || isAwaitingReplies(passed - seconds); passed += step)
			for(int i = 0; i < 2; i++) {
				wait([] { return false; }, step);
				switchClient();
			}
	}

private:
	const std::shared_ptr<int> serverPoll = std::make_shared<int>();
	std::unique_ptr<Client> other;
	bool firstIsCurrent = false;
};
