#pragma once
#include "battle/show/RoleGraph.h"
#include "engine/Signal.h"

struct RoleTpltRow;

// Presents a hero on the screens for choosing and creating a role: a speaking figure shows its moves in front of the
// silhouettes of the other heroes.
class HeroStage : public Node {
public:
	explicit HeroStage(Node *behind); // the node for the silhouettes
	~HeroStage() override;

	void present(const RoleTpltRow &who); // replaces the previous hero
	void release(); // removes the figures and unloads their files before the game loads its own
	void comeBack(); // shows the figures again if the role couldn't enter the game
	void silence();

private:
	void show();
	void arrangeShadows();
	void perform();
	void showLight(const std::string &number);

	Node *behind;
	const RoleTpltRow *hero = nullptr;
	std::shared_ptr<Graph> figure, backdrop;
	size_t act = 0; // the current move
	int voice = 0;
};
