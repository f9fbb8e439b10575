# Sourced by ./play and ./check. Installs missing packages and defines the function `build`.
set -e
cd "$(dirname "$(readlink -f "$0")")" # the real path: through a symbolic link, everything would be compiled again

require_writable() # PATH, which may not exist yet
{
	[ -e "$1" ] || set -- "$(dirname "$1")"
	[ -w "$1" ] && return
	echo "Can't write to $(readlink -f "$1"), which belongs to $(stat -c %U "$1"). Use your own copy of the project, or"
	echo "change the owner of this one: sudo chown -R $(id -un) \"$PWD\""
	exit 1
}
require_writable build
mkdir -p build

case $PWD in *[]['$|;"\<>']*)
	echo "Can't build in $PWD: its path must not contain any of the characters \$ [ ] | ; \" \\ < >. Rename the folder."
	exit 1 ;;
esac

exec 9>build/lock && flock 9 # one build at a time: parallel builds in the same folder would break each other

# Some disks are mounted so that no program on them can run. Say so now, not after the build.
printf '#!/bin/sh\n' >build/probe && chmod +x build/probe
if ! build/probe 2>/dev/null; then
	echo "Programs can't run in $PWD, because its disk is mounted with the option \"noexec\". Use a copy of the project on"
	echo "another disk, or allow programs on this one: sudo mount -o remount,exec \"$(stat -c %m .)\""
	exit 1
fi
rm build/probe

sh tools/setup.sh # with `sh`, because some archives lose the permission to execute files

# Ninja fails if files are from the future, for example because the clock was wrong or because they come from a zip
# archive, whose times are those of another time zone.
find CMakeLists.txt src tests bench -newermt now -exec touch {} +

# Update the lists of the files in res/ if any file there has changed since. `assets` is the list that is written last.
if [ ! -e res/assets ] || [ -n "$(find res tools/manifest.py -cnewer res/assets -print -quit)" ]; then
	/usr/bin/python3 -X utf8 tools/manifest.py # UTF-8 whatever the locale, or Python may not find a folder with a Chinese name
fi

default_jobs() # One for each core, but fewer if memory is short: each compiler needs up to 850 MB.
{
	awk -v cores="$(nproc)" '/MemAvailable/ {
		jobs = int($2 / 850000)
		if(jobs > cores) jobs = cores
		if(jobs < 1) jobs = 1
		print jobs
	}' /proc/meminfo
}
JOBS=${JOBS:-$(default_jobs)}

# Let ccache reuse objects from other working copies (by using relative paths), and support precompiled headers.
export CCACHE_BASEDIR=$PWD CCACHE_NOHASHDIR=1 CCACHE_SLOPPINESS=pch_defines,time_macros
export CCACHE_INODECACHE=1 # otherwise every cache hit reads the whole precompiled header again
export CCACHE_DEPEND=1 # otherwise every cache miss is preprocessed twice

can_write_cache()
{
	cache=$(ccache --get-config cache_dir 2>/dev/null) && mkdir -p "$cache" 2>/dev/null &&
		[ -z "$(find "$cache" -maxdepth 2 -type d ! -writable -print -quit)" ]
}
# ccache fails if it can't write to its folder in the user's home. Then it uses build/ instead.
can_write_cache || export CCACHE_DIR=$PWD/build/ccache HOME="${HOME:-/}"

# Save time: the compiler frees unused memory only after using a gigabyte, which most files never reach.
flags="-fpch-preprocess --param ggc-min-heapsize=1000000"

compile()
{
	ninja -C "$folder" -j "$JOBS" $targets 2>&1 | tee "$folder.log"
	return "${PIPESTATUS[0]}"
}

build() # FOLDER TARGETS... -- CMAKE_OPTIONS...
{
	folder=$1; shift
	targets=
	while [ "$1" != -- ]; do targets="$targets $1"; shift; done
	shift
	require_writable "$folder.log"
	cmake -S . -B "$folder" -G Ninja -DCMAKE_CXX_COMPILER_LAUNCHER=ccache -DCMAKE_CXX_FLAGS="$flags" "$@" >"$folder.log" 2>&1 ||
		{ cat "$folder.log"; exit 1; }

	if ! compile; then
		# Sometimes no compiler can load a precompiled header, and ccache keeps returning it. Then replace it.
		grep -q "PCH allocation failure" "$folder.log" || exit 1
		find "$folder" -name "*.gch" -delete
		CCACHE_RECACHE=1 compile || exit 1
	fi
	exec 9>&-
}
