/*
 * Prepares a server and a hero for guild battle tests: the constructor sets up the player, his
 * guild and the war's day, and the helpers then move the war through its phases or wait for the
 * client.
 */
#pragma once
#include "features/GrownTest.h"
#include "features/guildbattle/GuildBattleCityUI.h"
#include "gameserver/GuildWar.h"
#include "gameserver/Strength.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "ui/UIMgr.h"

// The hero is the deputy leader of a guild that may fight for cities. Today's battle is for the greatest of them.
template <class Test> class BattleDay : public Grown<Test> {
protected:
	template <class... Args> explicit BattleDay(const Args &...args) : Grown<Test>(42, 5000000, args...)
	{
		updateAndSendAttributes(this->player());
		for(auto &guild : guilds(this->server()))
			if(guild->name == "松风寨")
				joinGuild(guild, this->player(), 2);
		serverGuild().wealth = 100000;
		war().startDay(6);
		this->tick(0.5);
	}
	Guild &serverGuild() { return *Guild::of(this->player()); }
	GuildWar &war() { return GuildWar::of(this->server()); }
	void enterPhase(int phase)
	{
		war().enterPhase(phase);
		this->tick(0.3);
	}
	void openCity(int city)
	{
		the<UIMgr>().closeAllDlg();
		this->tick(0.5);
		GuildBattleCityDetailUI::showDlg(city);
		ASSERT_TRUE(this->wait([] { return GuildBattleCityDetailUI::getBuiltInstance(); }));
		this->tick(0.8);
	}
	void waitForScene()
	{
		// The old scene still counts as entered just after a change is requested, so the start of
		// loading is awaited first. Otherwise the second wait would end at once.
		ASSERT_TRUE(this->wait([] { return !the<SceneEntry>().isEnterSceneCompleted(); }, 20));
		ASSERT_TRUE(this->wait([] { return the<SceneEntry>().isEnterSceneCompleted(); }, 60));
		this->tick(0.3);
	}
	bool isInTown() { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }
};
