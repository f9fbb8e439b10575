#include "battle/show/BattleLines.h"
#include "battle/fighter/Obj.h"
#include "config/Registry.h"

double sayLine(Obj &speaker, int line, Speech how)
{
	if(line <= 0 || !speaker.show())
		return 0;
	const std::string text = the<Registry>().get("inBattleDialog." + std::to_string(line), std::string());
	return text.empty() ? 0 : speaker.say(text, how);
}
