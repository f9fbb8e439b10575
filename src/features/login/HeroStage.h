#pragma once
#include "battle/show/RoleGraph.h"
#include "engine/Signal.h"

struct RoleTpltRow;

// The place on which a hero presents himself before his company's shadows: he stands in its light, speaks, and shows
// what he can.
class HeroStage : public Node {
public:
	explicit HeroStage(Node *behind); // where the shadows stand
	~HeroStage() override;

	void present(const RoleTpltRow &who); // in place of the one before
	void release(); // everybody leaves, and their files go: the game is about to load its own
	void comeBack(); // it didn't come to that
	void silence();

private:
	void show();
	void arrangeShadows();
	void perform();
	void showLight(const std::string &number);

	Node *behind;
	const RoleTpltRow *hero = nullptr;
	std::shared_ptr<Graph> figure, backdrop;
	size_t act = 0; // of his performance
	int voice = 0;
};
