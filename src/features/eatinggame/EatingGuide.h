#pragma once
#include "engine/Layout.h"

// How buns are eaten, in four steps over the whole screen. All is dark but what a step speaks of.
class EatingGuide : public Node {
public:
	EatingGuide();

private:
	void show(int to);

	const std::shared_ptr<Layout> form;
	Node *shade = nullptr;
	int step = 0;
};
