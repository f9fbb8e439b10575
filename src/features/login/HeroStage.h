#pragma once
#include "battle/show/RoleGraph.h"
#include "engine/Signal.h"

struct RoleTpltRow;

// Presents a hero on the screens for choosing and creating a role: a speaking figure shows its moves in front of the
// silhouettes of the other heroes.
class HeroStage : public Node {
public:
	explicit HeroStage(Node *silhouetteParent); // the silhouettes stand on the position of this node
	~HeroStage() override;

	void showHero(const RoleTpltRow &role); // replaces the previous hero
	void unloadFigures(); // removes the figures and unloads their files before the game loads its own
	void restoreFigures(); // shows the figures again if the role couldn't enter the game
	void stopVoice();

private:
	void createFigure();
	void updateSilhouettes();
	void playNextMove();
	void playWeaponLight(const std::string &moveNumber);

	Node *silhouetteParent;
	const RoleTpltRow *hero = nullptr;
	std::shared_ptr<Graph> figure, backdrop;
	size_t moveIndex = 0;
	int voiceSound = 0;
};
