#include "engine/Theatre.h"

int main()
{
	Runtime run;
	the<Theatre>().show(std::make_shared<Stage>());
	the<Theatre>().tick(0.1);
}
