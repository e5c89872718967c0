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
    [ "$(id -u)" = 0 ] || root=(sudo)
    "${root[@]}" apt-get update -qq
    "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -qq -y --no-install-recommends $missing
fi
cmake --preset "$preset" >/dev/null
cmake --build --preset "$preset" ${1:+--target "$@"}
