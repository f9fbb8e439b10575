#pragma once
#include "GameTest.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include "hud/FightingUI.h"
#include "hud/Huds.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"

// The hero with his HUD, alone in the test scene "brawl".
class BrawlHeroTest : public GameTest {
protected:
	BrawlHeroTest() : GameTest(nullptr, {{"testScene", "brawl"}})
	{
		the<Theatre>().stage()->stopEveryFrameCallback(); // no more helpers or bandits join
		tick(0.2);
		for(Obj *other : the<Scene>().getObjs())
			if(other != &hero())
				the<Scene>().objLeaveScene(*other);
	}
	MainRole &hero() const { return *the<Scene>().hero(); }
	void pressPadButton(const std::string &button)
	{
		the<Input>().padDown(button);
		tick(0.1);
		the<Input>().padUp(button);
		tick(0.1);
	}
};
