#pragma once
#include "engine/Node.h"
#include "hud/OpenFunction.h"

// Presents new functions in the middle of the screen, one after another. Then all their icons fly to their places in
// town at the same time. Until they arrive, the player can't tap anything.
class FunctionShow : public Node {
public:
	FunctionShow();

	void present(const NewFunction &function, std::function<void()> onEnded);
	void endOfShow(std::function<void()> onIconsLanded); // the icons fly to their places

	bool areIconsFlying() const { return isEnding; }
	std::vector<NewFunction> getPresentedFunctions() const;

protected:
	void onRemoved() override;

private:
	struct Presented {
		NewFunction function;
		std::shared_ptr<Node> node;
	};
	void flyToCorrespond(const Presented &presented);

	std::vector<Presented> presentedFunctions;
	const std::shared_ptr<Node> touchBlocker;
	bool isEnding = false;
};
