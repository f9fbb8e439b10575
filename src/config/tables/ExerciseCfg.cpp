/*
 * Loads the experience per second from offline training, keyed by hero level.
 */
#include "config/tables/ExerciseCfg.h"

template <class Fields> void fields(Fields &key, ExerciseRow &row)
{
	key.rowId(row.level);
	key("exp", row.exp);
}

void ExerciseCfg::load()
{
	readMainFile("ini/base_exercise_exp.ini");
}
