#!/usr/bin/env bash
# Installs the Debian packages that are missing, then configures and builds into build/. `run` and `test` begin with it.
# Arguments are targets to build; none builds everything. PRESET names another of CMakePresets.json than "default".
set -euo pipefail
root=$(cd "$(dirname "$0")/.." && pwd -P)   # not a link to it: by another name everything is built anew
preset=${PRESET:-default}

packages=(
    g++ cmake ninja-build ccache mold pkg-config
    liblua5.1-0-dev libegl-dev libgles-dev libegl-mesa0 libgl1-mesa-dri libsdl2-dev libstb-dev
    zlib1g-dev libdeflate-dev libpugixml-dev libcurl4-openssl-dev libssl-dev nlohmann-json3-dev
    libprotobuf-dev protobuf-compiler libarchive-dev p7zip-full
    librecast-dev
    libbullet-dev
    libpolyclipping-dev
    libfreetype-dev fonts-wqy-microhei
    libopenal-dev libvorbis-dev
    libavformat-dev libavcodec-dev libswscale-dev libswresample-dev ffmpeg
    libgtest-dev libgmock-dev
)
case $preset in
    luajit) packages+=(libluajit-5.1-dev) ;;
    clang) packages+=(clang-19) ;;
esac
[[ "$*" != *bench* ]] || packages+=(valgrind)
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

cd "$root"
output=$(cmake --preset "$preset" 2>&1) || { echo "$output"; exit 1; }
cmake --build --preset "$preset" ${1:+--target "$@"}
