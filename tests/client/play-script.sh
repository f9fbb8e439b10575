#!/bin/bash
# Plays a script with the real game and a test server of its own. Ends with the exit status of the game.
# usage: play-script.sh PROGRAMS FOLDER SCRIPT [OPTIONS OF THE GAME]
# PROGRAMS contains the game and its server. FOLDER contains the settings.ini of both, and receives their data.
cd "$(dirname "$0")/../.." || exit 1
programs=$1 folder=$2 script=$3
shift 3

# The server ends when no program holds a lock on this file any more. The game inherits the lock from this script.
exec 8>"$folder/players"
flock -s 8

: >"$folder/port"
"$programs/tests/gameserver" --port 0 --events all --settings "$folder/settings.ini" --while "$folder/players" \
	--roles "$folder/roles" >"$folder/port" 8>&- &
server=$!

max_seconds=60 # for the start of the server
until read -r port <"$folder/port"; do
	if ! kill -0 $server 2>/dev/null || [ $SECONDS -ge $max_seconds ]; then
		echo "The test server has not started." >&2
		exit 1
	fi
	sleep 0.05
done

timeout 900 "$programs/client" --offscreen --host "127.0.0.1:$port" --settings "$folder/settings.ini" \
	--data "$folder/data" --shots "$folder/shots" --script "$script" "$@"
outcome=$?

exec 8>&- # releases the lock
wait $server
exit $outcome
