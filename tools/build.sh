# Read by ./play and ./check: sets up the machine, then `build FOLDER TARGETS... -- CMAKE OPTIONS...`
set -e
cd "$(dirname "$(readlink -f "$0")")" # over a link all would be compiled anew
mkdir -p build
[ -w build ] || { echo "Nothing can be built here, as $PWD/build can't be written to: it belongs to $(stat -c %U build)."; exit 1; }
case $PWD in *[]['$|;"\<>']*)
	echo "Nothing can be built here, as the compiler's tools stumble over one of these in $PWD: \$ [ ] | ; \" \\ < >"
	exit 1 ;;
esac
exec 9>build/lock && flock 9 # whoever starts two games at once builds once: two builds in one folder spoil each other
sh tools/setup.sh # some archives lose the right to run files
# The lists that describe res/ follow every change there; `assets` is written last.
[ -e res/assets ] && [ -z "$(find res tools/manifest.py -cnewer res/assets -print -quit)" ] || /usr/bin/python3 tools/manifest.py
# One job for each core, fewer where memory is short: a compiler takes up to 600 MB.
JOBS=${JOBS:-$(awk -v cores="$(nproc)" '/MemAvailable/ { n = int($2 / 600000); print n < 1 ? 1 : n < cores ? n : cores }' /proc/meminfo)}
# Objects of other working copies serve here too: paths count from this folder, and precompiled headers are allowed.
export CCACHE_BASEDIR=$PWD CCACHE_NOHASHDIR=1 CCACHE_SLOPPINESS=pch_defines,time_macros
export CCACHE_INODECACHE=1 # else each hit reads the whole precompiled header again
export CCACHE_DEPEND=1 # else each miss is preprocessed twice

# The compiler collects its garbage only from a gigabyte on: units of half a dozen files need less.
flags="-fpch-preprocess --param ggc-min-heapsize=1000000"

# Now and then a precompiled header lands where no compiler can load it again, and the cache keeps it: then anew without.
compile()
{
	ninja -C "$folder" -j "$JOBS" $targets 2>&1 | tee "$folder.log"
	return "${PIPESTATUS[0]}"
}

build()
{
	folder=$1; shift
	targets=
	while [ "$1" != -- ]; do targets="$targets $1"; shift; done
	shift
	cmake -S . -B "$folder" -G Ninja -DCMAKE_CXX_COMPILER_LAUNCHER=ccache -DCMAKE_CXX_FLAGS="$flags" "$@" >"$folder.log" 2>&1 ||
		{ cat "$folder.log"; exit 1; }
	compile || { grep -q "PCH allocation failure" "$folder.log" && find "$folder" -name "*.gch" -delete && CCACHE_RECACHE=1 compile; } || exit 1
	exec 9>&-
}
