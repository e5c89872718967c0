#!/bin/bash
# build.sh PRESET [TARGET…]   installs missing packages, then builds. Called by play and test.
set -euo pipefail
cd "$(dirname "$0")"
trap 'exit 130' INT  # after Ctrl+C, apt-get finishes its work and reports no error: end the script here

preset=$1
shift
mkdir -p build
if find build ! -type l ! -writable -print -quit 2>/dev/null | grep -q .; then
    echo "Somebody else has built here before, perhaps root: what lies in $PWD/build can't be changed."
    echo "Delete that folder, as root if need be: rm -r '$PWD/build'"
    exit 1
fi

missing=
if command -v dpkg-query >/dev/null && command -v apt-get >/dev/null; then
    missing=$(comm -23 <(sort packages.txt) \
        <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' | sort -u))
else
    echo "No apt-get here: nothing is installed. packages.txt lists what the build takes, by Debian's names."
fi
# Ends the script if CMake is too old: the installed one, or else the one that apt-get would install, if that is known.
check_cmake() {
    local least found
    least=$(sed -n 's/^cmake_minimum_required(VERSION \(.*\))/\1/p' CMakeLists.txt)
    found=$({ cmake --version || apt-cache show --no-all-versions cmake; } 2>/dev/null |
        sed -En 's/^(cmake version|Version:) //p' || true)
    if printf '%s\n' "$least" "${found:-$least}" | sort -VC; then return; fi
    echo "The build takes CMake $least or newer, and this system has $found. Nothing was installed."
    echo "Debian has a newer one since version 12, Ubuntu since 23.04."
    exit 1
}
check_cmake
if [ -n "$missing" ]; then
    apt=(env LC_ALL=C DEBIAN_FRONTEND=noninteractive apt-get -o DPkg::Lock::Timeout=-1)
    if [ "$(id -u)" != 0 ]; then
        command -v sudo >/dev/null && sudo true || {
            echo "Something has to be installed first, by root:"
            echo "apt-get update && apt-get install --no-install-recommends" $missing
            exit 1
        }
        apt=(sudo "${apt[@]}")
    fi
    echo "Installing:" $missing
    # While another program holds the lock, `apt-get install` waits by itself, but `apt-get update` fails.
    while { "${apt[@]}" update 2>&1 || true; } | tee /dev/stderr | grep 'Could not get lock' >/dev/null; do
        echo "Waiting until it is free"
        sleep 5
    done
    check_cmake  # on a new system, apt-get hasn't known any packages until now
    "${apt[@]}" install -y --no-install-recommends $missing
fi
# Two builds in one folder would write the same files.
exec {building}<build
flock -n $building || { echo "Something else is being built here: this waits for it."; flock $building; }
# Megabytes that a complete build takes, with the artwork. Checked first, as on a full disk every compiler process would
# print errors of its own.
declare -A whole=([play]=700 [test]=2000)
there=$(du -smc "build/$preset" build/pack 2>/dev/null | tail -n 1 | cut -f 1 || true)
left=$((${whole[$preset]:-0} - ${there:-0}))
left=$((left > 50 ? left : 50))
free=$(df --output=avail -BM build | tr -dc 0-9)
[ "$free" -ge "$left" ] || { echo "The disk is full: $free MB are free in $PWD, and it takes $left."; exit 1; }
# Ninja takes an object that is younger than its sources for current, even if a source changed while it was compiled. So
# all that the last build has made gets the date at which that build began.
for made in build/play build/test build/fuzz; do
    if [ -e build/begun ] && [ -e $made ]; then
        find $made -type f -newer build/begun -exec touch -r build/begun {} +
    fi
done
touch build/begun
# ccache refuses to compile where it can't write, as in a read-only home.
cache=$(ccache --get-config cache_dir 2>/dev/null || true)
{ mkdir -p "$cache" && [ -w "$cache" ]; } 2>/dev/null || export CCACHE_DIR=$PWD/build/ccache
unset CXX CXXFLAGS LDFLAGS  # CMake would take the compiler and flags of another project from them
# A newer compiler may have new warnings: they are errors only in CI.
configure=(cmake --preset "$preset" -DCASTOVAR_STRICT="${CASTOVAR_STRICT:-OFF}")
# CMake refuses a build folder that was configured at another path. Then --fresh configures it anew.
"${configure[@]}" >/dev/null 2>&1 || said=$("${configure[@]}" --fresh 2>&1) || { echo "$said"; exit 1; }
cmake --build --preset "$preset" -j "$(./jobs.sh 600)" ${1:+--target "$@"}
