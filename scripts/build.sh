# Functions for snap, check and the other scripts: they install the packages that a build needs, and run a build.

formatter=clang-format-14

# Installs the missing packages. If none is missing, this needs no administrator rights.
install_missing() {
    local needed=(g++ cmake make libpng-dev libpcre2-dev libxcb1-dev "$@") missing=() package
    if ! command -v apt-get >/dev/null; then
        echo "This system has no apt-get. Make sure that it has the equivalents of these Debian packages: ${needed[*]}"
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
    { "${as_root[@]}" apt-get update # continue if this fails, because maybe only one of several sources is broken
        "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends \
            "${missing[@]}"; } >"$log" 2>&1 </dev/null || { # no input, because nobody sees the questions of apt-get
        tail -n 20 "$log" >&2
        return 1
    }
    rm "$log"
}

# Adds the output of the build to the log. In a terminal, also shows the progress in a single line.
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

# Uses an English locale, because build() searches the log for an English word.
compile() { # FOLDER LOG COMPILERS [--target NAME]
    LC_ALL=C.UTF-8 cmake --build "$1" --parallel "$3" "${@:4}" 2>&1 | show_progress "$2"
}

# build FOLDER [CMAKE OPTIONS] [--target NAME]: configures and compiles the project in a folder. The output goes to a
# log, whose end is shown if the build fails.
build() {
    local folder=$1 log=$1/build.log options=() target=()
    shift
    while [ $# -gt 0 ]; do
        if [ "$1" = --target ]; then target=("$1" "$2"); shift 2; else options+=("$1"); shift; fi
    done
    mkdir -p "$folder"
    : >"$log" || return 1
    # If this folder has been moved, the cache of CMake contains the old path, so delete the cache.
    local place
    place=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null) || true
    [ "$place" -ef . ] || rm -rf "$folder/CMakeCache.txt" "$folder/CMakeFiles"
    # If the system kills compilers because there isn't enough memory, continue with one compiler at a time.
    cmake -S . -B "$folder" "${options[@]}" >"$log" 2>&1 && {
        compile "$folder" "$log" "$(nproc)" "${target[@]}" ||
            { grep -qw Killed "$log" && compile "$folder" "$log" 1 "${target[@]}"; }
    } || {
        tail -n 40 "$log" >&2
        echo "The build has failed. The whole output is in $log." >&2
        return 1
    }
}
