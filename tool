#!/usr/bin/env bash
# ./tool NAME [arguments]: builds a developer program of tools/ when needed and runs it. Each tells its use at the top of
# its source, which --help shows.
set -euo pipefail
source "$(dirname "${BASH_SOURCE[0]}")/cmake/prepare.sh"
names=$(cd "$root/tools" && ls ./*.cpp | sed 's|^\./||; s|\.cpp$||' | tr '\n' ' ')
name=${1:-}
[ -n "$name" ] && [ -f "$root/tools/$name.cpp" ] || { Say "usage: ./tool NAME [arguments], with NAME one of: $names"; exit 2; }
shift
[ "${1:-}" != --help ] || { ShowUse "$root/tools/$name.cpp"; exit; }
Build "$builds/release" "tool-$name" -DCMAKE_BUILD_TYPE=Release
exec "$builds/release/tool-$name" "$@"
