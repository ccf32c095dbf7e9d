#!/usr/bin/env bash
# ./tool NAME [arguments]: builds a developer program of tools/ when needed and runs it.
set -euo pipefail
source "$(dirname "${BASH_SOURCE[0]}")/cmake/prepare.sh"
names=$(cd "$root/tools" && ls ./*.cpp | sed 's|^\./||; s|\.cpp$||' | tr '\n' ' ')
name=${1:-}
[ -n "$name" ] && [ -f "$root/tools/$name.cpp" ] || { Say "usage: ./tool NAME [arguments], with NAME one of: $names"; exit 2; }
shift
Build "$builds/release" "tool-$name" -DCMAKE_BUILD_TYPE=Release
exec "$builds/release/tool-$name" "$@"
