/*
 * Moves the tagged layers between the game layer and a holder with the same parent, scale and
 * depth, and shifts them by the camera's offset so that they don't jump on the screen. Weak
 * pointers remember the order of all layers without keeping removed ones alive.
 */
#include "scene/PausedLayers.h"
#include <utility>

void PausedLayers::takeLayersFrom(Node &gameLayer)
{
	if(holder || !gameLayer.parent())
		return;
	holder = std::make_shared<Node>();
	holder->setScale(gameLayer.scaleX());
	gameLayer.parent()->add(holder, gameLayer.depth());

	// Layers are positioned in scaled units: at scale 2, a game layer at x = -200 shifts them by
	// -100.
	const Vec2 camera = gameLayer.position() * (1 / gameLayer.scaleX());
	for(Node *layer : gameLayer.children()) {
		order.push_back(layer->weak_from_this());
		if(layer->tag == 0) // nodes without a tag stay, such as half of a split screen
			continue;
		layer->setPosition(layer->position() + camera);
		layer->moveInto(*holder, layer->depth());
	}
}

void PausedLayers::returnLayersTo(Node &gameLayer)
{
	if(!holder)
		return;
	const Vec2 camera = gameLayer.position() * (1 / gameLayer.scaleX());
	for(auto &it : std::exchange(order, {})) {
		const auto layer = it.lock();
		if(layer && layer->parent() == holder.get()) {
			layer->setPosition(layer->position() - camera);
			layer->moveInto(gameLayer, layer->depth());
		} else if(layer && layer->parent() == &gameLayer)
			layer->setDepth(layer->depth()); // restores the layer's place in the drawing order
	}
	holder->remove();
	holder = nullptr;
}
