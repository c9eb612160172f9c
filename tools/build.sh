# Shared by ./play and ./check. Everything said here goes to standard error.

root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

# Installs the packages of the lists that are missing, by name.
install_packages() {
    command -v dpkg-query >/dev/null || return 0
    local missing=() package sudo=()
    for package in $(cat "$@"); do
        dpkg-query -W -f '${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
    done
    ((${#missing[@]})) || return 0
    if ((EUID)); then
        if ! command -v sudo >/dev/null; then
            echo "Please install as root: apt-get install ${missing[*]}" >&2
            exit 1
        fi
        sudo=(sudo)
    fi
    echo "Installing ${missing[*]}" >&2
    export DEBIAN_FRONTEND=noninteractive
    if ! { "${sudo[@]}" apt-get update -qq &&
        "${sudo[@]}" apt-get install -y -qq --no-install-recommends "${missing[@]}"; } </dev/null >&2; then
        echo "These packages could not be installed: ${missing[*]}" >&2
        exit 1
    fi
}

# build FOLDER TARGET [CMAKE OPTION…]
build() {
    local folder=$root/build/$1 target=$2
    shift 2
    {
        cmake -S "$root" -B "$folder" -G Ninja "$@" --log-level=WARNING &&
            cmake --build "$folder" --target "$target"
    } </dev/null >&2 || exit 1
}
