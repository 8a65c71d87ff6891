#!/bin/sh
# get-poly2tri.sh DEST: puts the poly2tri sources into DEST/poly2tri, unless they are there. Debian has no binary package
# of the library; its source package slic3r carries a copy.
set -e
dest=$(mkdir -p "$1" && cd "$1" && pwd)
[ -f "$dest/poly2tri/poly2tri.h" ] && exit 0
echo "fetching poly2tri"
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
trap 'exit 1' HUP INT TERM   # Debian's sh leaves without the line above when it is interrupted
cd "$work"

# The machine's package sources, in either format, as sources of source packages. Its own lists stay untouched.
mkdir -p lists/partial parts cache/archives/partial
for file in /etc/apt/sources.list /etc/apt/sources.list.d/*.list /etc/apt/sources.list.d/*.sources; do
    [ -f "$file" ] || continue
    sed -e '/^deb-src /d' -e 's/^deb /deb-src /' -e 's/^Types:.*/Types: deb-src/' "$file" > "parts/$(basename "$file")"
done
apt="apt-get -qq -o Dir::Etc::sourcelist=/dev/null -o Dir::Etc::sourceparts=$work/parts -o Dir::State::lists=$work/lists"
apt="$apt -o Dir::Cache=$work/cache -o APT::Sandbox::User=root"
$apt update || true   # a source that has no source packages doesn't matter
$apt source --download-only slic3r > /dev/null
tar xzf slic3r_*.orig.tar.gz --strip-components=3 --wildcards '*/xs/src/poly2tri'

# Its assertions and two null accesses become exceptions.
sed -i -e 's/^  if (IsEdgeSideOfTriangle(\*triangle, ep, eq))/  assert(triangle);\n&/' \
    -e 's/return \*\(neighbors_\[[012]\]\);/assert(\1); &/' -e 's/\bassert(/P2T_CHECK(/' poly2tri/*/*
sed -i '1i #include <stdexcept>\n#define P2T_CHECK(c) ((c) ? void() : throw std::runtime_error("poly2tri: " #c))' \
    poly2tri/common/shapes.h
mv poly2tri "$dest"
