#!/bin/sh
# Draws all pictures in res/ except skeletal animations. To run only some scripts, name them: sheets.sh common goods
cd "$(dirname "$0")" || exit 1
all="goods finery common numerals loading mainui battlehud features screenpieces regalia duels ladders matches tower
milestones journeys teams guild guildwar fair board festivals revels bank campwar barracks shops lottery recharge hunt
buns worldboss demons flags abyss trials runner toys opening welfare skills emotion portraits backdrops scenes
pictures"
for script in ${@:-$all}; do
	/usr/bin/python3 "$script.py" || exit 1
done
