# Shared by snap and check: what a build needs, and how to run one.

# Installs the packages that aren't there. Only that needs the rights of an administrator.
install_missing() {
    local missing=() package
    for package in g++ cmake ninja-build libpng-dev "$@"; do
        dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
    done
    [ ${#missing[@]} -eq 0 ] && return
    echo "Installing ${missing[*]}"
    local as_root=() log
    [ "$(id -u)" -eq 0 ] || as_root=(sudo)
    log=$(mktemp)
    { "${as_root[@]}" apt-get update &&
        "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends \
            "${missing[@]}"; } >"$log" 2>&1 || {
        tail -n 20 "$log" >&2
        return 1
    }
    rm "$log"
}

# build FOLDER [CMAKE OPTIONS] [--target NAME]
build() {
    local folder=$1 log=$1/build.log options=() target=()
    shift
    while [ $# -gt 0 ]; do
        if [ "$1" = --target ]; then target=("$1" "$2"); shift 2; else options+=("$1"); shift; fi
    done
    mkdir -p "$folder"
    cmake -S . -B "$folder" -G Ninja "${options[@]}" >"$log" 2>&1 &&
        cmake --build "$folder" "${target[@]}" >>"$log" 2>&1 || {
        tail -n 40 "$log" >&2
        echo "The build failed; $log has the whole output." >&2
        return 1
    }
}
