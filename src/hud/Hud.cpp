#include "hud/Hud.h"
#include "ui/NodeTools.h"

Hud::Hud(const std::string &layout, Layout::Handlers handlers) : form(Layout::load(layout, std::move(handlers)))
{
	scaleBlocks(*form->root());
	add(form->root());
}
