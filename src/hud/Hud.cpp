#include "hud/Hud.h"

Hud::Hud(const std::string &layout, Layout::Handlers handlers) : form(Layout::load(layout, std::move(handlers)))
{
	if(form)
		add(form->root());
}
