/*
 * Looks up a text by a key such as "inBattleDialog.3"; an empty text is not spoken and lasts 0
 * seconds.
 */
#include "battle/show/BattleLines.h"
#include "battle/fighter/Obj.h"
#include "config/Registry.h"

double sayLine(Obj &speaker, int lineNumber, Speech speech)
{
	if(lineNumber <= 0 || !speaker.battleShow())
		return 0;
	const std::string text = the<Registry>().get("inBattleDialog." + std::to_string(lineNumber), std::string());
	return text.empty() ? 0 : speaker.say(text, speech);
}
