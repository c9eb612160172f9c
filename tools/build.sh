# Shared by ./play and ./check. Everything said here goes to standard error.

root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

# Installs the packages of the lists that are missing, by name. Those with "?" only make building faster: they
# come where the system has them.
install_packages() {
    command -v dpkg-query >/dev/null || return 0
    local missing=() faster=() package sudo=()
    for package in $(cat "$@"); do
        dpkg-query -W -f '${Status}' "${package%\?}" 2>/dev/null | grep -q 'ok installed' && continue
        if [[ $package == *\? ]]; then faster+=("${package%\?}"); else missing+=("$package"); fi
    done
    ((${#missing[@]} + ${#faster[@]})) || return 0
    if ((EUID)); then
        if ! command -v sudo >/dev/null; then
            ((${#missing[@]})) || return 0
            echo "Please install as root: apt-get install ${missing[*]}" >&2
            exit 1
        fi
        sudo=(sudo)
    fi
    export DEBIAN_FRONTEND=noninteractive
    if ((${#missing[@]})); then
        echo "Installing ${missing[*]}" >&2
        if ! { "${sudo[@]}" apt-get update -qq &&
            "${sudo[@]}" apt-get install -y -qq --no-install-recommends "${missing[@]}"; } </dev/null >&2; then
            echo "These packages could not be installed: ${missing[*]}" >&2
            exit 1
        fi
    fi
    for package in "${faster[@]}"; do
        if apt-cache show "$package" >/dev/null 2>&1; then
            "${sudo[@]}" apt-get install -y -qq --no-install-recommends "$package" </dev/null >&2 || true
        fi
    done
}

# build FOLDER TARGET [CMAKE OPTION…]
build() {
    local folder=$root/build/$1 target=$2
    shift 2
    mkdir -p "$root/build"
    {
        flock -n 9 || { echo "Waiting for another build" && flock 9; }
        # A folder that was moved or copied brought a configuration for the old place along.
        if [[ -f $folder/CMakeCache.txt ]] && ! grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$folder/CMakeCache.txt"; then
            rm -rf "$folder"
        fi
        cmake -S "$root" -B "$folder" -G Ninja "$@" --log-level=WARNING &&
            cmake --build "$folder" --target "$target"
    } </dev/null >&2 9>"$folder.lock" || exit 1
}
