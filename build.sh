#!/bin/bash
# build.sh PRESET [TARGET…]   installs what is missing, then builds. play and test call it.
set -euo pipefail
cd "$(dirname "$0")"

preset=$1
shift
missing=$(comm -23 <(sort packages.txt) <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' | sort -u))
if [ -n "$missing" ]; then
    echo "Installing:" $missing
    root=()
    if [ "$(id -u)" != 0 ]; then
        root=(sudo)
        command -v sudo >/dev/null || { echo "That takes root's rights. As root: apt-get install" $missing; exit 1; }
    fi
    "${root[@]}" apt-get update
    "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends $missing
fi
cmake --preset "$preset" >/dev/null
cmake --build --preset "$preset" ${1:+--target "$@"}
