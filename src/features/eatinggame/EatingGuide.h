#pragma once
#include "engine/Layout.h"

// Explains the contest in four full-screen steps. Each step darkens everything except the part that it explains.
class EatingGuide : public Node {
public:
	EatingGuide();

private:
	void showStep(int newStep);
	void darkenOtherParts();

	const std::shared_ptr<Layout> form;
	Node *shade = nullptr;
	int step = 0;
};
