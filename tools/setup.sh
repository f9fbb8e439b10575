#!/bin/sh
# Installs missing Debian packages that the build needs. Without apt-get, it only lists them.
boost=libboost-dev
grep -q '^VERSION_ID="12"' /etc/os-release && boost=libboost1.81-dev # the default version of Debian 12 is too old
packages="g++ cmake ninja-build pkg-config mold ccache libsdl2-dev libfreetype-dev libpng-dev libsdl2-image-dev
libsdl2-mixer-dev libepoxy-dev libpugixml-dev nlohmann-json3-dev libcurl4-openssl-dev nettle-dev libzip-dev
zlib1g-dev libfontconfig-dev ca-certificates fonts-noto-cjk $boost libgtest-dev libbenchmark-dev
libgl1-mesa-dri libegl1 libgles2 python3"

if ! command -v apt-get >/dev/null; then
	echo "Can't install packages without apt-get. The build needs the contents of these Debian packages:" $packages
	exit 0
fi

installed=$(dpkg-query -W -f '${db:Status-Status}/${Package} ' $packages 2>/dev/null)
missing=
for package in $packages; do
	case " $installed" in *" installed/$package "*) ;; *) missing="$missing $package" ;; esac
done
[ -z "$missing" ] && exit 0

echo "Installing:$missing"
as_root=
if [ "$(id -u)" != 0 ]; then
	as_root=sudo
	sudo true || { echo "Can't install packages without sudo. If you know root's password, run: su - -c 'sh \"$PWD/tools/setup.sh\"'"; exit 1; }
fi

install()
{
	$as_root apt-get update # may fail for a single source, such as a missing DVD; the others still work
	$as_root env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends -o DPkg::Lock::Timeout=600 $missing
}

if [ -t 1 ]; then
	install # started in a terminal, so show the progress
else
	log=$(mktemp)
	install >"$log" 2>&1 || { tail -n 20 "$log"; exit 1; }
	rm -f "$log"
fi
