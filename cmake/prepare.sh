# Shared by ./play, ./check and ./tool: says what is going on, installs what is missing, builds a target.
# All of it goes to standard error, so that a tool's own output stays alone on standard output.

root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)
packages=("$root/cmake/packages.txt") # whoever needs more than the game adds a list

Say() { echo "qrux: $*" >&2; }

Fail() {
    Say "$*"
    exit 1
}

# Shows what stands at the top of a script or a program: its use.
ShowUse() { sed -nE '/^#!/d; /^(#|\/\/)/!q; s/^(#|\/\/) ?//p' "$1"; }

# Runs a command quietly; when it fails, shows the end of what it printed and stops.
Quietly() {
    local what=$1 log
    shift
    log=$(mktemp)
    if ! "$@" 3>&2 >"$log" 2>&1; then
        # The first errors tell most; without any, the last lines do. Compiler command lines tell nothing.
        { grep -E -A 3 '^FAILED: |(error|Error)s?\b.*:|: error|^E: ' "$log" || tail -n 30 "$log"; } |
            grep -vE '^(/|:|cd ).*(c\+\+|ccache) ' | head -n 60 >&2
        rm -f "$log"
        Fail "$what failed, see above"
    fi
    rm -f "$log"
}

InstallPackages() {
    command -v dpkg-query >/dev/null || return 0 # not Debian: CMake names what it does not find
    local wanted missing=() package installed
    mapfile -t wanted < <(cat "${packages[@]}")
    # A name can be a pattern where the releases of Debian have different ones. dpkg-query fails when a package is
    # unknown, which is just what is asked.
    installed=$({ dpkg-query -W -f '${db:Status-Status} ${Package}\n' "${wanted[@]}" 2>/dev/null || true; } |
        sed -n 's/^installed //p')
    for package in "${wanted[@]}"; do
        grep -qx -- "$package" <<<"$installed" || missing+=("$package")
    done
    [ ${#missing[@]} -eq 0 ] && return 0

    local apt=(env DEBIAN_FRONTEND=noninteractive apt-get)
    if [ "$(id -u)" -ne 0 ]; then
        if command -v sudo >/dev/null && { [ -t 0 ] || sudo -n true 2>/dev/null; }; then
            apt=(sudo "${apt[@]}")
        else
            Fail "packages are missing, please install them: apt-get install ${missing[*]}"
        fi
    fi
    Say "installing ${missing[*]}"
    Quietly "reading the package lists" "${apt[@]}" update
    Quietly "installing packages" "${apt[@]}" install -y --no-install-recommends "${missing[@]}"
}

# Whether a build folder was configured for these sources, and not for those that it was copied from.
IsConfigured() {
    local sources
    [ -f "$1/build.ninja" ] || return 1
    sources=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$1/CMakeCache.txt")
    [ "$sources" -ef "$root" ]
}

# Build FOLDER TARGET [CMake options]: configures the folder when it is new, then builds the target.
# QRUX_BUILD sets another place for the build folders, QRUX_JOBS the number of compilers at a time.
Build() {
    local folder=$1 target=$2
    shift 2
    InstallPackages
    IsConfigured "$folder" || Quietly "configuring" cmake --fresh -G Ninja -S "$root" -B "$folder" "$@"
    Quietly "building $target" Compile "$folder" "$target"
}

# Says how far it is as soon as there is something to build: on a terminal in one line that counts, in a log now and
# then. Ninja's own words go on to standard output.
Compile() {
    local line step next=0
    ninja -C "$1" -j "${QRUX_JOBS:-$(nproc)}" "$2" 2>&1 | {
        while IFS= read -r line; do
            printf '%s\n' "$line"
            [[ $line =~ ^\[([0-9]+)/([0-9]+)\]\ (Building|Linking) ]] || continue
            step="${BASH_REMATCH[1]} of ${BASH_REMATCH[2]}"
            if [ -t 3 ]; then
                printf '\r\033[Kqrux: building %s: %s' "$2" "$step" >&3
            elif ((SECONDS >= next)); then
                Say "building $2: $step" 2>&3
            else
                continue
            fi
            next=$((SECONDS + 20))
        done
        if [ -t 3 ] && ((next > 0)); then echo >&3; fi
    }
}

builds=${QRUX_BUILD:-$root/build}
# What somebody else has built stays his, also in a copy of his folder: this user gets builds of his own.
IsOthers() { [ -n "$(find "$builds" -maxdepth 2 ! -writable -print -quit 2>/dev/null)" ]; }
if [ -z "${QRUX_BUILD:-}" ] && { [ ! -w "$root" ] || IsOthers; }; then
    builds=${XDG_CACHE_HOME:-$HOME/.cache}/qrux/build
fi
