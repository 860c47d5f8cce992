# Shared by snap and check: what a build needs, and how to run one.

formatter=clang-format-14

# Installs the packages that aren't there. Only that needs the rights of an administrator.
install_missing() {
    local needed=(g++ cmake make libpng-dev libpcre2-dev libxcb1-dev "$@") missing=() package
    if ! command -v apt-get >/dev/null; then
        echo "There is no apt-get here, so nothing is installed. Needed is what Debian calls: ${needed[*]}"
        return
    fi
    for package in "${needed[@]}"; do
        dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
    done
    [ ${#missing[@]} -eq 0 ] && return
    echo "Installing ${missing[*]}"
    local as_root=() log
    [ "$(id -u)" -eq 0 ] || as_root=(sudo)
    log=$(mktemp)
    { "${as_root[@]}" apt-get update # one broken source of several is no reason to stop
        "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends \
            "${missing[@]}"; } >"$log" 2>&1 </dev/null || { # apt-get may ask for a disc, where nobody sees it
        tail -n 20 "$log" >&2
        return 1
    }
    rm "$log"
}

# Adds the build's output to the log. In a terminal it also shows, in one line, how much is done.
show_progress() { # LOG
    if [ ! -t 1 ]; then
        cat >>"$1"
        return
    fi
    local line
    tee -a "$1" | while IFS= read -r line; do
        if [[ $line =~ ^\[([^]]+)\] ]]; then printf '\r\033[KBuilding: %s' "${BASH_REMATCH[1]}"; fi
    done
    printf '\r\033[K'
}

# The log is in English, whatever the user speaks.
compile() { # FOLDER LOG COMPILERS [--target NAME]
    LC_ALL=C.UTF-8 cmake --build "$1" --parallel "$3" "${@:4}" 2>&1 | show_progress "$2"
}

# build FOLDER [CMAKE OPTIONS] [--target NAME]
build() {
    local folder=$1 log=$1/build.log options=() target=()
    shift
    while [ $# -gt 0 ]; do
        if [ "$1" = --target ]; then target=("$1" "$2"); shift 2; else options+=("$1"); shift; fi
    done
    mkdir -p "$folder"
    : >"$log" || return 1
    # After the clone has been moved, the cache still names its former place.
    local place
    place=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null) || true
    [ "$place" -ef . ] || rm -rf "$folder/CMakeCache.txt" "$folder/CMakeFiles"
    # The system kills compilers when the memory is too small for so many.
    cmake -S . -B "$folder" "${options[@]}" >"$log" 2>&1 && {
        compile "$folder" "$log" "$(nproc)" "${target[@]}" ||
            { grep -qw Killed "$log" && compile "$folder" "$log" 1 "${target[@]}"; }
    } || {
        tail -n 40 "$log" >&2
        echo "The build failed; $log has the whole output." >&2
        return 1
    }
}
