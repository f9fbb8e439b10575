#include "features/dungeon/NewRoleDungeons.h"
#include "config/Literal.h"
#include "config/Registry.h"
#include "config/tables/SceneCfg.h"
#include "core/Enums.h"
#include "core/Log.h"

namespace {
using SceneChain = std::vector<int>; // ids of scenes that follow one another

// Reads a list such as "[[1,2],3]", which differs from a Literal only in its brackets. Returns an empty list if the
// text is invalid.
std::vector<Literal> readBracketList(std::string text)
{
	std::replace(text.begin(), text.end(), '[', '{');
	std::replace(text.begin(), text.end(), ']', '}');
	try {
		return parseLiteral(text).list();
	} catch(const LiteralError &) {
		return {};
	}
}

// Reads the table on every call, since it is loaded after the controllers have started.
std::vector<SceneChain> readSceneChains()
{
	std::vector<SceneChain> chains;
	for(const Literal &entry : readBracketList(the<Registry>().get("scene.create_role_dungeon_ids", std::string()))) {
		const bool isSingleScene = entry.kind() == Literal::Kind::number;
		SceneChain chain;
		for(const Literal &scene : isSingleScene ? std::vector{entry} : entry.list())
			if(scene.num())
				chain.push_back(int(scene.num()));
		if(!chain.empty())
			chains.push_back(chain);
	}

	if(chains.empty()) {
		cclog("use hardcoded CREATE_ROLE_DUNGEON_ID");
		chains.push_back({CREATE_ROLE_DUNGEON_ID});
	}
	return chains;
}
}

std::optional<NewRoleDungeon> findNewRoleDungeon(int64_t scene)
{
	std::optional<NewRoleDungeon> dungeon;
	for(const SceneChain &chain : readSceneChains())
		for(size_t i = 0; i < chain.size(); i++) {
			if(chain[i] != sceneRowId(scene))
				continue;
			const bool isLast = i + 1 == chain.size();
			dungeon = {.isFirst = i == 0, .nextScene = isLast ? 0 : chain[i + 1]};
		}
	return dungeon;
}
