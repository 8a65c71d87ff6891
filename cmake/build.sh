#!/usr/bin/env bash
# Installs the Debian packages that are missing, then configures and builds into build/. `run` and `test` begin with it.
# Arguments are targets to build; none builds everything.
set -euo pipefail
root=$(cd "$(dirname "$0")/.." && pwd)

packages=(
    g++ cmake ninja-build ccache mold pkg-config
    liblua5.1-0-dev libegl-dev libgles-dev libegl-mesa0 libgl1-mesa-dri libsdl2-dev libstb-dev
    zlib1g-dev libpugixml-dev libcurl4-openssl-dev libssl-dev nlohmann-json3-dev
    libprotobuf-dev protobuf-compiler
    libgtest-dev libgmock-dev
)
missing=()
for package in "${packages[@]}"; do
    dpkg-query -W -f '${db:Status-Status}' "$package" 2>/dev/null | grep -qx installed || missing+=("$package")
done
if ((${#missing[@]})); then
    echo "installing ${missing[*]}"
    sudo=$([ "$(id -u)" = 0 ] || echo sudo)
    export DEBIAN_FRONTEND=noninteractive
    $sudo apt-get update -qq
    $sudo apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
fi

# So that a clone in another folder finds what this one has compiled.
export CCACHE_BASEDIR=$root CCACHE_NOHASHDIR=1
cd "$root"
output=$(cmake --preset default 2>&1) || { echo "$output"; exit 1; }
cmake --build build ${1:+--target "$@"}
