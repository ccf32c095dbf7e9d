#!/usr/bin/env bash
# ./tool NAME [arguments]: builds a developer program of tools/ when needed and runs it. Each tells its use at the top of
# its source, which --help shows.
set -euo pipefail
source "$(dirname "${BASH_SOURCE[0]}")/cmake/prepare.sh"
names=$(cd "$root/tools" && ls ./*.cpp | sed 's|^\./||; s|\.cpp$||' | tr '\n' ' ')
name=${1:-}
[ -n "$name" ] && [ -f "$root/tools/$name.cpp" ] || { Say "usage: ./tool NAME [arguments], with NAME one of: $names"; exit 2; }
shift
if [ "${1:-}" = --help ]; then
    sed -n '/^\/\//!q; s|^// \{0,1\}||p' "$root/tools/$name.cpp"
    exit
fi
Build "$builds/release" "tool-$name" -DCMAKE_BUILD_TYPE=Release
exec "$builds/release/tool-$name" "$@"
