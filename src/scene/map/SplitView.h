#pragma once
#include "scene/map/View.h"

class Obj;

// For duels: both fighters on one screen, or each on one half of it if they are far apart.
class SplitView : public View {
public:
	explicit SplitView(Obj &defender);
	~SplitView() override;
	void update(double dt) override;

private:
	void showTogether(Obj &left, Obj &right);
	void showApart(Obj &left, Obj &right);
	static void moveToLayer(Node &layer, Obj &fighter);

	const std::shared_ptr<Obj> defender;
	const std::shared_ptr<Node> half; // shows the right fighter and his surroundings
	Node &ground, &fighters;
};
